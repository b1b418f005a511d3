// Reading a file whole. Safe on any thread.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace kavel {

// The bytes of the file; nothing when it cannot be opened or not be read to its end.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

}  // namespace kavel
