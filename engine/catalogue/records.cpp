/*
 * Converts version and id texts to numbers, answering malformed input with a default value instead
 * of an error.
 */
#include "engine/catalogue/records.h"

#include <limits>

#include "engine/base/number_text.h"

namespace kavel {

SchemaVersion ParseSchemaVersion(std::string_view text) {
  const std::optional<std::int32_t> major = TakeWholeNumber(text);
  if (!major || !text.starts_with('.')) return {};
  text.remove_prefix(1);
  const std::optional<std::int32_t> minor = TakeWholeNumber(text);
  if (!minor || *major <= 0 || *minor < 0) return {};
  return {*major, *minor};
}

std::string FormatSchemaVersion(SchemaVersion version) {
  return std::to_string(version.major) + "." + std::to_string(version.minor);
}

std::int32_t SpecParseId(std::string_view text) {
  std::int64_t value = 0;
  for (const char c : text) {
    if (c < '0' || c > '9') return 0;
    value = value * 10 + (c - '0');
    // Checking after every digit keeps the 64-bit value from overflowing, however long the text
    // is. "2147483647" is accepted and "2147483648" gives 0.
    if (value > std::numeric_limits<std::int32_t>::max()) return 0;
  }
  return static_cast<std::int32_t>(value);
}

}  // namespace kavel
