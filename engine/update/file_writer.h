// Writes a large file piece by piece. It syncs as it goes, because a sync cannot be interrupted:
// one for the whole file would hold up a stop for seconds. One thread at a time.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string_view>

namespace kavel {

class FileWriter {
 public:
  // Creates or empties the file. A failure shows in the next operation.
  explicit FileWriter(const std::filesystem::path& path)
      : path_(path), out_(path, std::ios::binary) {}

  // Both throw UpdateError. Closing does not sync the last part.
  void Write(std::string_view bytes);
  void Close();

 private:
  void Check(bool done) const;

  std::filesystem::path path_;
  std::ofstream out_;
  std::uint64_t unsynced_bytes_ = 0;
};

}  // namespace kavel
