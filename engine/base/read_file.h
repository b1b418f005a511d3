// Reads a whole file. Thread-safe.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace kavel {

// Returns the file's bytes, or nullopt if it cannot be opened or read completely.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

}  // namespace kavel
