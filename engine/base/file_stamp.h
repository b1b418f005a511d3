// Detects that a file has changed since it was read. Thread-safe.
#pragma once

#include <cstdint>
#include <filesystem>

namespace kavel {

// Equal stamps imply equal contents. A default-constructed stamp means "no file".
struct FileStamp {
  std::uint64_t size = UINT64_MAX;
  std::int64_t modified_ns = 0;
  std::uint64_t file_number = 0;  // changes when the file is replaced by a new one

  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};

// Returns the default stamp if `path` does not exist or is a folder.
FileStamp StampOfFile(const std::filesystem::path& path);

}  // namespace kavel
