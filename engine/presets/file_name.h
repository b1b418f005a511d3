// File names made from the names that users give. Safe on any thread.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// `text` without characters that a file system refuses; may be empty. UTF-8 stays as it is.
std::string SanitizeFileName(std::string_view text);

}  // namespace kavel
