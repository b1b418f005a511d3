// The JSON types of the product and the value forms that every calculation shares.
#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>

namespace kavel {

using Json = nlohmann::json;
// Keeps its members in the order in which they were added: for files that people read.
using OrderedJson = nlohmann::ordered_json;

// The one-line text of a value that error messages quote.
std::string CompactText(const Json& value);

// The number that `value` holds, whole or not. Throws std::runtime_error for anything else.
double ParseNumberJson(const Json& value);

// The same without what follows the decimal point. Anything but a number fails with the text of the
// JSON library, true and false included; throws std::runtime_error for a number that no 32-bit
// integer holds.
std::int32_t JsonInteger(const Json& value);

}  // namespace kavel
