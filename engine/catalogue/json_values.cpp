/*
 * Looks up members and converts values without throwing on an unexpected type, so one odd value
 * does not stop a whole document from loading.
 */
#include "engine/catalogue/json_values.h"

#include <cmath>

#include "engine/base/number_text.h"

namespace kavel {

const Json* FindMember(const Json& object, std::string_view name) {
  if (!object.is_object()) return nullptr;
  const auto found = object.find(name);
  return found == object.end() ? nullptr : &*found;
}

double JsonToDouble(const Json* value, double missing) {
  if (value == nullptr || value->is_null()) return missing;
  if (value->is_number()) return value->get<double>();
  if (value->is_boolean()) return value->get<bool>() ? 1 : 0;
  if (value->is_string()) return ReadNumberPrefix(value->get_ref<const std::string&>()).value;
  return 0;
}

std::string JsonToText(const Json* value, const std::string& missing) {
  if (value == nullptr) return missing;
  if (value->is_string()) return value->get<std::string>();
  if (value->is_number_integer()) return std::to_string(value->get<std::int64_t>());
  if (!value->is_number_float()) return missing;
  const double number = value->get<double>();
  // The negated comparison also catches NaN. Within this bound the cast below is defined; outside
  // it the behaviour would be undefined.
  if (!(std::abs(number) < 0x1p63)) return missing;
  return std::to_string(static_cast<std::int64_t>(number));
}

std::int32_t WholeInt32(double value) {
  const double whole = std::trunc(value);
  // The upper bound is exclusive because 2^31 itself does not fit. Truncating first lets
  // -2147483648.9 through as -2147483648, and NaN fails both comparisons and gives 0.
  return whole >= -0x1p31 && whole < 0x1p31 ? static_cast<std::int32_t>(whole) : 0;
}

}  // namespace kavel
