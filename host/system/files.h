// Files read and written as a whole. Any thread.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace host {

// Nothing when it cannot be read to its end.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Writes a new file and puts it in the place of the old one. False when a step fails; the old file
// is then as it was, and nothing is left beside it.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes);

}  // namespace host
