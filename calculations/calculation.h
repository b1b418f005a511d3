// What a level of calculations is made of: a table from names to small functions. Each reads its
// input, asks the product and writes the answer. Failures are exceptions, whose texts reach the
// developer who asked.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kavel {

struct Calculation {
  std::string_view name;
  Json (*answer)(const Json& input);
};

// The answer of the calculation of exactly that name. Throws `refusal` and the name when the table
// has none.
Json Calculate(std::span<const Calculation> calculations, const std::string& refusal,
               const std::string& name, const Json& input);

// Members that the input must have. A missing one, or one of another kind, fails with the text of
// the JSON library.
double JsonNumberAt(const Json& input, const char* key);
bool JsonFlagAt(const Json& input, const char* key);
std::string JsonTextAt(const Json& input, const char* key);
// What follows the decimal point is dropped.
std::int32_t JsonIntegerAt(const Json& input, const char* key);

}  // namespace kavel
