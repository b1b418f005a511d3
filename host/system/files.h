// Files read and written as a whole. Any thread.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace host {

// Returns nullopt if the file cannot be read completely.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Replaces the file atomically; of a symbolic link, the file that it leads to. Returns false on
// failure, also for a write-protected file, leaving the old file unchanged and no temporary file
// behind. Devices, pipes and "/dev/stdout" are written to directly.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes);

}  // namespace host
