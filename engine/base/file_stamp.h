// Telling a changed file from the one that was read. Safe on any thread.
#pragma once

#include <cstdint>
#include <filesystem>

namespace kavel {

// Equal stamps mean the same contents.
struct FileStamp {
  std::uintmax_t size = UINTMAX_MAX;  // as it stands here: no file, or none that can be looked at
  std::filesystem::file_time_type modified = {};

  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};

FileStamp StampOfFile(const std::filesystem::path& path);

}  // namespace kavel
