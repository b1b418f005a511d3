// A calculation level is a table from names to small functions. Each reads its JSON input, calls
// the product and returns the result. Failures are exceptions, whose messages are shown to the
// developer. The helpers here run on any thread.
#pragma once

#include <cstddef>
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

// Returns the table's row with exactly that name, or null.
template <class Row, std::size_t size>
const Row* FindByName(const Row (&table)[size], std::string_view name) {
  for (const Row& row : table) {
    if (row.name == name) return &row;
  }
  return nullptr;
}

// Runs the calculation with exactly that name. If the table has none, throws with `refusal`
// followed by the name.
Json Calculate(std::span<const Calculation> calculations, const std::string& refusal,
               const std::string& name, const Json& input);

// Read required members. A missing or wrongly typed member throws the JSON library's error.
double JsonNumberAt(const Json& input, const char* key);
bool JsonFlagAt(const Json& input, const char* key);
std::string JsonTextAt(const Json& input, const char* key);
// Truncates the fractional part.
std::int32_t JsonIntegerAt(const Json& input, const char* key);
// The same for an optional member.
std::int32_t JsonIntegerOr(const Json& input, const char* key, std::int32_t fallback);

// Throws std::length_error for a negative count, with the text that std::vector has for it.
std::size_t ListSize(std::int32_t count);

// Returns null when the member is absent or null.
const Json* OptionalMember(const Json& input, const char* key);

// Lengths are metres in JSON and centimetres in the host. An absent optional length is 0.
double InputMetresAsCentimetres(const Json& input, const char* key);
double OptionalMetresAsCentimetres(const Json& input, const char* key);

}  // namespace kavel
