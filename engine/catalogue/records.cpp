#include "engine/catalogue/records.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace kavel {
namespace {

// Takes a number with its leading white space from the start of `text`.
bool ReadWhole(std::string_view& text, std::int32_t& value) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
  if (text.starts_with('+')) text.remove_prefix(1);
  const char* const end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, value);
  text = {read.ptr, static_cast<std::size_t>(end - read.ptr)};
  return read.ec == std::errc();
}

}  // namespace

SchemaVersion ParseSchemaVersion(std::string_view text) {
  SchemaVersion version;
  if (!ReadWhole(text, version.major) || !text.starts_with('.')) return {};
  text.remove_prefix(1);
  if (!ReadWhole(text, version.minor) || version.major <= 0 || version.minor < 0) return {};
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
