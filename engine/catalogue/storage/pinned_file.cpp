/*
 * Hands out database connections that keep showing the file pinned at construction. Connect
 * prefers a kept in-memory image; without one it opens the path, then compares device and inode
 * with those of the open descriptor. If they differ, that connection is dropped, the old file is
 * read through the descriptor, and its image serves this and later calls. The mutex guards only
 * the image pointer, so threads may read the file at the same time; the first image kept stays.
 */
#include "engine/catalogue/storage/pinned_file.h"

#include <sys/stat.h>

#include <utility>

#include "engine/base/fail.h"

namespace kavel {

PinnedFile::PinnedFile(std::filesystem::path path)
    : path_(std::move(path)), file_(path_, O_RDONLY) {}

DatabaseHandle PinnedFile::Connect(std::string* error) {
  Image image = KeptImage();
  if (image == nullptr) {
    // Checked after opening, so that a replacement in between is noticed too.
    DatabaseHandle handle = OpenDatabaseHandle(path_, error);
    if (!WasReplaced()) {
      if (handle && handle.get_deleter().image != nullptr) Keep(handle.get_deleter().image);
      return handle;
    }
    image = ReadPinned();
    Keep(image);
  }
  DatabaseHandle handle = image != nullptr ? ConnectToImage(std::move(image)) : DatabaseHandle();
  if (!handle) Fail(error, "unable to open database file");
  return handle;
}

bool PinnedFile::WasReplaced() const {
  struct stat pinned;
  struct stat current;
  if (fstat(file_.Number(), &pinned) != 0) return false;
  // The open descriptor keeps the old inode in use, so a new file on the same device cannot get
  // its number. A missing path counts as replaced.
  return stat(path_.c_str(), &current) != 0 || current.st_dev != pinned.st_dev ||
         current.st_ino != pinned.st_ino;
}

PinnedFile::Image PinnedFile::ReadPinned() const {
  struct stat pinned;
  if (fstat(file_.Number(), &pinned) != 0) return nullptr;
  std::string bytes(static_cast<std::size_t>(pinned.st_size), '\0');
  // Reads may come back short, hence the loop. pread leaves the shared file offset alone, so
  // concurrent calls do not disturb each other.
  for (std::size_t done = 0; done < bytes.size();) {
    const ssize_t count =
        pread(file_.Number(), &bytes[done], bytes.size() - done, static_cast<off_t>(done));
    if (count <= 0) return nullptr;
    done += static_cast<std::size_t>(count);
  }
  return std::make_shared<const std::string>(std::move(bytes));
}

PinnedFile::Image PinnedFile::KeptImage() {
  const std::lock_guard lock(mutex_);
  return image_;
}

void PinnedFile::Keep(Image image) {
  const std::lock_guard lock(mutex_);
  if (image_ == nullptr) image_ = std::move(image);
}

}  // namespace kavel
