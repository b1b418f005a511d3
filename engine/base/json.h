// The JSON types of the product and the value forms that every calculation shares.
#pragma once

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

}  // namespace kavel
