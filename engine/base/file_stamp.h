// Telling a changed file from the one that was read. Safe on any thread.
#pragma once

#include <cstdint>
#include <filesystem>

namespace kavel {

// Equal stamps mean the same contents. A stamp as it starts stands for no file.
struct FileStamp {
  std::uint64_t size = UINT64_MAX;
  std::int64_t modified_ns = 0;
  std::uint64_t file_number = 0;  // another one when a new file took the place of the old

  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};

// The stamp of no file when there is none at `path`, or a folder.
FileStamp StampOfFile(const std::filesystem::path& path);

}  // namespace kavel
