/*
 * Passes text between host::String and std::string, reading the host's side as UTF-8.
 */
#include "plugin/base/host_values.h"

namespace kavel {

std::string ToStdString(const host::String& text) {
  return text.Utf8();
}

host::String ToC4DString(const std::string& text) {
  return host::String(text.c_str());
}

}  // namespace kavel
