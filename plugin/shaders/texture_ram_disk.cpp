/*
 * Keeps at most one RAM disk for the process and hands out URLs of files on it. Writing a texture
 * goes through RamDiskTextureUrl, which mounts the disk if there is none, while the test for a
 * file and its deletion go through UrlIfMounted and find nothing without a disk. The mutex guards
 * the mounted state only: saving, detecting and deleting happen after it is released.
 */
#include "plugin/shaders/texture_ram_disk.h"

#include <atomic>
#include <memory>
#include <mutex>

#include "host/system/system.h"

namespace kavel {
namespace {

// The root comes from the Init of this disk, so the two are set and dropped together.
struct MountedDisk {
  std::shared_ptr<host::RamDisk> disk;
  host::Url root;
};

std::mutex mutex;
std::optional<MountedDisk> mounted;

void WarnOnce(const char* format, const host::String& detail) {
  // Both kinds of warning share this flag, and nothing clears it, not even a release of the disk.
  static std::atomic_flag warned;
  if (warned.test_and_set()) return;
  host::ConsoleWarn(host::FormatText(format, {detail.IsNull() ? "nullptr" : detail}));
}

// Nullopt for an empty name and without a disk.
std::optional<host::Url> UrlIfMounted(const host::String& name) {
  const std::lock_guard lock(mutex);
  if (!mounted || name.IsEmpty()) return std::nullopt;
  const host::Result<host::Url> url = mounted->root.Append(name);
  return url.IsOk() ? std::optional(url.GetValue()) : std::nullopt;
}

}  // namespace

host::Result<host::Url> RamDiskTextureUrl(const host::String& name) {
  const std::lock_guard lock(mutex);
  if (!mounted) {
    const host::Result<std::shared_ptr<host::RamDisk>> disk = host::RamDisk::Create();
    if (!disk.IsOk()) return disk.GetError();
    // A successful result can still hold a null disk, which counts as a failure.
    if (disk.GetValue() == nullptr) return host::Error();
    const host::Result<host::Url> root = disk.GetValue()->Init();
    if (!root.IsOk()) return root.GetError();
    // Assigned only after both steps have succeeded, so that a failure leaves nothing mounted and
    // the next call tries again.
    mounted = {disk.GetValue(), root.GetValue()};
  }
  return mounted->root.Append(name);
}

std::optional<host::String> WriteRamDiskTexture(const host::BaseBitmap* bitmap,
                                                const host::String& name,
                                                host::ImageFormat format) {
  if (bitmap == nullptr) return std::nullopt;
  const host::Result<host::Url> url = RamDiskTextureUrl(name);
  if (!url.IsOk()) {
    WarnOnce("[Projector] texture RAM disk unavailable: @", url.GetError().text);
    return std::nullopt;
  }
  if (!bitmap->Save(url.GetValue().ToFilename(), format, /*with_alpha=*/false)) {
    WarnOnce("[Projector] cannot write texture @", url.GetValue().GetText());
    return std::nullopt;
  }
  return url.GetValue().GetText();
}

bool RamDiskTextureExists(const host::String& name) {
  const std::optional<host::Url> url = UrlIfMounted(name);
  return url && url->Detect() == host::EntryKind::kFile;
}

void DeleteRamDiskTexture(const host::String& name) {
  if (const std::optional<host::Url> url = UrlIfMounted(name)) url->Delete();
}

void ReleaseTextureRamDisk() {
  const std::lock_guard lock(mutex);
  mounted.reset();
}

}  // namespace kavel
