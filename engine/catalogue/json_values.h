// How catalogue documents are read: any JSON value as a number or as text, never failing.
// Safe on any thread.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kavel {

// The member of that name; null when `object` is no object or has none.
const Json* FindMember(const Json& object, std::string_view name);

// Numbers, booleans and numeric text (its longest numeric prefix) as a number; 0 for other text,
// objects and arrays; `missing` for a null pointer or a null value.
double JsonToDouble(const Json* value, double missing);

// Text as it is, numbers cut to whole ones in decimal; `missing` for everything else.
std::string JsonToText(const Json* value, const std::string& missing);

// The whole part of `value`; 0, which names no row, when an int32 cannot hold it.
std::int32_t WholeInt32(double value);

}  // namespace kavel
