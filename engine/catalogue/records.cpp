#include "engine/catalogue/records.h"

#include <cstdio>
#include <limits>

namespace kavel {

SchemaVersion ParseSchemaVersion(std::string_view text) {
  SchemaVersion version;
  const std::string ended(text);
  if (std::sscanf(ended.c_str(), "%d.%d", &version.major, &version.minor) < 2 ||
      version.major <= 0 || version.minor < 0) {
    return {};
  }
  return version;
}

std::string FormatSchemaVersion(SchemaVersion version) {
  return std::to_string(version.major) + "." + std::to_string(version.minor);
}

std::int32_t SpecParseId(std::string_view text) {
  std::int64_t value = 0;
  for (const char c : text) {
    if (c < '0' || c > '9') return 0;
    value = value * 10 + (c - '0');
    if (value > std::numeric_limits<std::int32_t>::max()) return 0;
  }
  return static_cast<std::int32_t>(value);
}

}  // namespace kavel
