// Saving a file whole or not at all. Safe on any thread.
#pragma once

#include <filesystem>
#include <string_view>

namespace kavel {

// Writes `bytes` into a new file beside `path` and renames it over the old one. False when any
// step fails; then `path` is as it was and nothing is left beside it.
bool SaveFile(const std::filesystem::path& path, std::string_view bytes);

}  // namespace kavel
