// Saves a file atomically. Thread-safe.
#pragma once

#include <filesystem>
#include <string_view>

namespace kavel {

// Writes `bytes` to a temporary file beside `path` and renames it into place. Returns false if any
// step fails; `path` is then unchanged and the temporary file is removed.
[[nodiscard]] bool SaveFile(const std::filesystem::path& path, std::string_view bytes);

// Waits until a file's contents, or a folder's entries, are on the disk.
bool SyncToDisk(const std::filesystem::path& path);

}  // namespace kavel
