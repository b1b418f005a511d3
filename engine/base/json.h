// JSON type aliases and the value parsers shared by all calculations.
#pragma once

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>

namespace kavel {

using Json = nlohmann::json;
// Keeps members in insertion order; used for files that people read.
using OrderedJson = nlohmann::ordered_json;

// Returns the value as one line of text, for error messages.
std::string CompactText(const Json& value);

// Returns `value` as a double. Throws std::runtime_error if it is not a number.
double ParseNumberJson(const Json& value);

// Returns `value` truncated to an integer. A non-number, including a boolean, throws with the JSON
// library's message; a number outside the int32 range throws std::runtime_error.
std::int32_t JsonInteger(const Json& value);

}  // namespace kavel
