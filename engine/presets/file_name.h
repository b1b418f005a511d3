// Derives file names from user-supplied names. Thread-safe.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// Replaces characters that are invalid in file names with '_', and trims spaces and trailing dots.
// UTF-8 is kept intact. The result may be empty.
std::string SanitizeFileName(std::string_view text);

}  // namespace kavel
