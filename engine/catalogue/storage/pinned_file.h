// A catalogue file that stays readable after an update has put another one at its path, so that a
// loaded catalogue never mixes its rows with the models and textures of a later one. Thread-safe.
#pragma once

#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

#include "engine/base/file_descriptor.h"
#include "engine/catalogue/storage/catalogue_file.h"

namespace kavel {

class PinnedFile {
 public:
  // Pins the file that is at `path` now. If there is none, Connect opens whatever is there later.
  explicit PinnedFile(std::filesystem::path path);

  // Like OpenDatabaseHandle. Once the file has been replaced, it is read into memory.
  DatabaseHandle Connect(std::string* error = nullptr);

 private:
  using Image = std::shared_ptr<const std::string>;

  bool WasReplaced() const;
  Image ReadPinned() const;
  Image KeptImage();
  void Keep(Image image);

  std::filesystem::path path_;
  FileDescriptor file_;
  std::mutex mutex_;
  Image image_;  // the plain contents of an encrypted or replaced file
};

}  // namespace kavel
