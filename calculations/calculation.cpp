/*
 * Looks up a calculation by name in a table and runs it, and provides the readers with which the
 * calculations take typed values from their JSON input. Required keys throw when they are missing.
 */
#include "calculations/calculation.h"

#include <algorithm>
#include <stdexcept>

#include "plugin/base/frame_conversions.h"

namespace kavel {

Json Calculate(std::span<const Calculation> calculations, const std::string& refusal,
               const std::string& name, const Json& input) {
  // The search is linear and the first match wins, so names should be unique within a table.
  const auto found = std::ranges::find(calculations, name, &Calculation::name);
  if (found == calculations.end()) throw std::runtime_error(refusal + name);
  return found->answer(input);
}

double JsonNumberAt(const Json& input, const char* key) {
  return input.at(key).get<double>();
}

bool JsonFlagAt(const Json& input, const char* key) {
  return input.at(key).get<bool>();
}

std::string JsonTextAt(const Json& input, const char* key) {
  return input.at(key).get<std::string>();
}

std::int32_t JsonIntegerAt(const Json& input, const char* key) {
  return JsonInteger(input.at(key));
}

std::int32_t JsonIntegerOr(const Json& input, const char* key, std::int32_t fallback) {
  // Only a missing key takes the fallback; a null that is present goes to JsonInteger like any
  // other value.
  return JsonInteger(input.value(key, Json(fallback)));
}

std::size_t ListSize(std::int32_t count) {
  // Must come before the cast, which would turn -1 into a huge size. The exception is of the type
  // that std::vector throws for an excessive length.
  if (count < 0) throw std::length_error("cannot create std::vector larger than max_size()");
  return static_cast<std::size_t>(count);
}

// Treats null like a missing key. The pointer refers into `input` and is valid only while that
// lives unchanged.
const Json* OptionalMember(const Json& input, const char* key) {
  const auto found = input.find(key);
  return found == input.end() || found->is_null() ? nullptr : &*found;
}

double InputMetresAsCentimetres(const Json& input, const char* key) {
  return JsonNumberAt(input, key) * kHostUnitsPerMetre;
}

// A missing key counts as 0, but unlike in OptionalMember a null value throws.
double OptionalMetresAsCentimetres(const Json& input, const char* key) {
  return input.value(key, 0.0) * kHostUnitsPerMetre;
}

}  // namespace kavel
