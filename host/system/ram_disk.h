// Flat in-memory folders. A file on one is named "ramdisk://NUMBER/NAME", and that name works
// wherever the host reads or writes a whole file: bitmaps, texture paths. Any thread.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "host/system/live.h"
#include "host/values/container.h"
#include "host/values/result.h"

namespace host {

enum class EntryKind { kMissing, kFile, kDirectory };

// The root of a RAM disk, or a file on it.
class Url {
 public:
  Url() = default;

  bool IsEmpty() const { return text_.IsEmpty(); }
  // Fails unless this is a root and `name` is a plain, non-empty file name.
  Result<Url> Append(const String& name) const;
  const String& GetText() const { return text_; }
  Filename ToFilename() const { return text_.Utf8(); }

  // kMissing also after the disk was released.
  EntryKind Detect() const;
  // False when there is no such file.
  bool Delete() const;

  friend bool operator==(const Url&, const Url&) = default;

 private:
  friend class RamDisk;
  explicit Url(String text) : text_(std::move(text)) {}

  String text_;
};

// The files live as long as the disk does.
class RamDisk {
 public:
  static Result<std::shared_ptr<RamDisk>> Create();
  ~RamDisk();

  // Mounts the disk and returns its root.
  Result<Url> Init();

 private:
  explicit RamDisk(std::string root) : root_(std::move(root)) {}

  std::string root_;
  LiveCount live_{"RamDisk"};
};

// The RAM disks' side of host/system/files.h.
bool IsOnRamDisk(const Filename& file);
std::optional<std::string> ReadRamDiskFile(const Filename& file);
bool WriteRamDiskFile(const Filename& file, std::string_view bytes);

}  // namespace host
