// Saves a file atomically. Thread-safe.
#pragma once

#include <filesystem>
#include <string_view>

namespace kavel {

// Writes `bytes` to a temporary file beside the file that `path` names, itself or through symbolic
// links, and renames it into place. Returns false if the file is write-protected or any step fails;
// it is then unchanged and the temporary file is removed. Devices, pipes and "/dev/stdout" are
// written to directly.
[[nodiscard]] bool SaveFile(const std::filesystem::path& path, std::string_view bytes);

// Waits until a file's contents, or a folder's entries, are on the disk.
bool SyncToDisk(const std::filesystem::path& path);

}  // namespace kavel
