#include "engine/base/json.h"

#include <stdexcept>

namespace kavel {

std::string CompactText(const Json& value) {
  // Replace invalid UTF-8, so that quoting a value in an error message cannot itself throw.
  return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

double ParseNumberJson(const Json& value) {
  if (!value.is_number()) throw std::runtime_error("number expected, got " + CompactText(value));
  return value.get<double>();
}

std::int32_t JsonInteger(const Json& value) {
  // Read a double: the library's integer conversion would also accept booleans.
  const double number = value.get<double>();
  if (!(number > -2147483649.0 && number < 2147483648.0)) {
    throw std::runtime_error("32-bit integer expected, got " + CompactText(value));
  }
  return static_cast<std::int32_t>(number);
}

}  // namespace kavel
