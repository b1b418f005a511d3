// Detects that a file has changed since it was read. Thread-safe.
#pragma once

#include <cstdint>
#include <filesystem>

namespace kavel {

// A file whose stamp is the same counts as unchanged. The default stamp means "no file".
struct FileStamp {
  std::uint64_t size = UINT64_MAX;
  std::int64_t modified_ns = 0;
  std::uint64_t file_number = 0;  // changes when the file is replaced by a new one

  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};

// Returns the default stamp if `path` does not exist or is not a regular file.
FileStamp StampOfFile(const std::filesystem::path& path);

}  // namespace kavel
