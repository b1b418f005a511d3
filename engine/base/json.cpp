#include "engine/base/json.h"

#include <stdexcept>

namespace kavel {

std::string CompactText(const Json& value) {
  // Text that is not UTF-8 must not turn one error into another.
  return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

double ParseNumberJson(const Json& value) {
  if (!value.is_number()) throw std::runtime_error("number expected, got " + CompactText(value));
  return value.get<double>();
}

}  // namespace kavel
