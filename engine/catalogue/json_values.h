// Lenient conversions for catalogue documents: any JSON value to a number or a string, without
// failing. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kavel {

// Returns the named member, or null if it is missing or `object` is not an object.
const Json* FindMember(const Json& object, std::string_view name);

// Converts numbers, booleans and strings (their longest numeric prefix) to a double. Returns 0 for
// other strings, objects and arrays, and `missing` for a null pointer or a JSON null.
double JsonToDouble(const Json* value, double missing);

// Returns strings unchanged, numbers truncated to decimal integers, and `missing` for anything
// else.
std::string JsonToText(const Json* value, const std::string& missing);

// Truncates `value`. Returns 0, which is never a row id, if the result does not fit an int32.
std::int32_t WholeInt32(double value);

}  // namespace kavel
