/*
 * Stores files in memory, with one flat folder for each mounted root. Create picks a root, Init
 * enters it in the shared table, and the destructor removes it with its files; before Init, reads
 * and writes on the disk fail. File operations go through WithFolder, which splits an address into
 * root and name and works under one lock. Contents are immutable, so a write swaps the pointer and
 * a reader keeps the bytes it has already fetched.
 */
#include "host/system/ram_disk.h"

#include <atomic>
#include <map>
#include <mutex>

#include "host/system/faults.h"

namespace host {
namespace {

constexpr std::string_view kScheme = "ramdisk://";

// Shared, so that a large file is copied outside the lock.
using Bytes = std::shared_ptr<const std::string>;
using Folder = std::map<std::string, Bytes>;

struct Disks {
  std::mutex mutex;
  std::map<std::string, Folder> by_root;
};

// Never destroyed: modules hold disks in statics, which may outlive the host's.
Disks& TheDisks() {
  static Disks& disks = *new Disks;
  return disks;
}

// Calls `use` under the lock with the disk's folder and the file name, which is empty for a root.
// Returns a default value when no such disk is mounted.
template <class Use>
auto WithFolder(const std::string& url, const Use& use) {
  const std::size_t slash = url.find('/', kScheme.size());
  Disks& disks = TheDisks();
  std::lock_guard lock(disks.mutex);
  const auto found = disks.by_root.find(url.substr(0, slash));
  const std::string name = slash == std::string::npos ? "" : url.substr(slash + 1);
  using Value = decltype(use(found->second, name));
  // The mutex is not recursive, so `use` must not call WithFolder again.
  return found == disks.by_root.end() ? Value() : use(found->second, name);
}

bool IsPlainName(const std::string& name) {
  return !name.empty() && name.find('/') == std::string::npos;
}

}  // namespace

Result<Url> Url::Append(const String& name) const {
  // Only the text is checked: the disk need not be mounted, and no file is created.
  const bool is_root = !IsEmpty() && text_.Utf8().find('/', kScheme.size()) == std::string::npos;
  if (FailsNow(Fault::kUrlAppend) || !is_root || !IsPlainName(name.Utf8())) {
    return Error{"cannot append \"" + name + "\" to \"" + text_ + "\""};
  }
  return Url(text_ + "/" + name);
}

EntryKind Url::Detect() const {
  return WithFolder(text_.Utf8(), [](const Folder& folder, const std::string& name) {
    if (name.empty()) return EntryKind::kDirectory;
    return folder.contains(name) ? EntryKind::kFile : EntryKind::kMissing;
  });
}

bool Url::Delete() const {
  return WithFolder(text_.Utf8(),
                    [](Folder& folder, const std::string& name) { return folder.erase(name) > 0; });
}

Result<std::shared_ptr<RamDisk>> RamDisk::Create() {
  if (FailsNow(Fault::kRamDisk)) return Error{"out of memory"};
  static std::atomic<int> count = 0;
  // Numbers are not reused, so the address of a destroyed disk cannot reach a later one.
  return std::shared_ptr<RamDisk>(new RamDisk(std::string(kScheme) + std::to_string(++count)));
}

RamDisk::~RamDisk() {
  std::lock_guard lock(TheDisks().mutex);
  TheDisks().by_root.erase(root_);
}

Result<Url> RamDisk::Init() {
  if (FailsNow(Fault::kRamDiskInit)) return Error{"the disk cannot be mounted"};
  std::lock_guard lock(TheDisks().mutex);
  // A second call keeps the files that are already there.
  TheDisks().by_root.try_emplace(root_);
  return Url(root_);
}

bool IsOnRamDisk(const Filename& file) {
  return file.native().starts_with(kScheme);
}

std::optional<std::string> ReadRamDiskFile(const Filename& file) {
  const Bytes bytes = WithFolder(file.native(), [](const Folder& folder, const std::string& name) {
    const auto found = folder.find(name);
    return found == folder.end() ? Bytes() : found->second;
  });
  // Null means that the disk or the file is missing; an empty file gives an empty string.
  if (bytes == nullptr) return std::nullopt;
  return *bytes;
}

bool WriteRamDiskFile(const Filename& file, std::string_view bytes) {
  const Bytes stored = std::make_shared<const std::string>(bytes);
  return WithFolder(file.native(), [&stored](Folder& folder, const std::string& name) {
    // Rejects the root itself and names with a slash, since there are no subfolders.
    if (!IsPlainName(name)) return false;
    folder[name] = stored;
    return true;
  });
}

}  // namespace host
