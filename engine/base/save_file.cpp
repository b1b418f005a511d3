#include "engine/base/save_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <string>
#include <system_error>
#include <tuple>

#include "engine/base/file_descriptor.h"

namespace kavel {
namespace {

bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0) return false;
    bytes.remove_prefix(static_cast<std::size_t>(written));
  }
  return true;
}

// Creates a uniquely named file beside `path` with the default permissions, and stores its name in
// `name`. Returns the descriptor, or a negative value on failure.
int CreateBeside(const std::filesystem::path& path, std::string& name) {
  static std::atomic<unsigned> count = 0;
  int file = -1;
  do {
    name = path.string() + "." + std::to_string(getpid()) + "-" + std::to_string(++count);
    file = open(name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
  } while (file < 0 && errno == EEXIST);
  return file;
}

// Whether the path stands for an open descriptor of this process, as "/dev/fd/1" does.
bool IsDescriptor(const std::filesystem::path& path) {
  std::error_code none;
  return (std::filesystem::is_regular_file(path, none) || std::filesystem::is_other(path, none)) &&
         std::filesystem::equivalent(path.parent_path(), "/dev/fd", none);
}

// Follows symbolic links, also to a file that does not exist yet, but not beyond a descriptor.
std::filesystem::path TargetOf(std::filesystem::path path) {
  constexpr int kMostLinks = 40;
  std::error_code none;
  for (int i = 0; i < kMostLinks && std::filesystem::is_symlink(path, none); ++i) {
    if (IsDescriptor(path)) break;
    path = path.parent_path() / std::filesystem::read_symlink(path, none);
  }
  return path;
}

// Renaming would also replace a file that is write-protected. Root may write to any file, so its
// permissions count as well.
bool MayReplace(const std::filesystem::path& path) {
  struct stat old;
  if (stat(path.c_str(), &old) != 0) return errno == ENOENT;
  return (old.st_mode & 0222) != 0 && access(path.c_str(), W_OK) == 0;
}

// Gives `file` the group and the permissions of the file at `path`, if there is one, so that those
// who could write to it still can.
bool CopyPermissions(int file, const std::filesystem::path& path) {
  struct stat old;
  if (stat(path.c_str(), &old) != 0) return true;
  std::ignore = fchown(file, -1, old.st_gid);  // refused outside the user's own groups
  return fchmod(file, old.st_mode & 07777) == 0;
}

// Takes the descriptor over; a negative one fails.
bool WriteAndClose(int file, std::string_view bytes) {
  if (file < 0) return false;
  const bool written = WriteAll(file, bytes);
  return close(file) == 0 && written;
}

}  // namespace

bool SaveFile(const std::filesystem::path& name, std::string_view bytes) {
  const std::filesystem::path path = TargetOf(name);
  // Opened by its name, redirected output would be overwritten from its start.
  if (IsDescriptor(path)) return WriteAndClose(dup(std::stoi(path.filename())), bytes);
  if (!MayReplace(path)) return false;
  if (std::error_code none; std::filesystem::is_other(path, none)) {
    return WriteAndClose(open(path.c_str(), O_WRONLY | O_CLOEXEC), bytes);
  }
  std::string temporary;
  const int file = CreateBeside(path, temporary);
  if (file < 0) return false;
  const bool written = CopyPermissions(file, path) && WriteAll(file, bytes) && fsync(file) == 0;
  const bool saved = close(file) == 0 && written && rename(temporary.c_str(), path.c_str()) == 0;
  if (saved) {
    // Makes the rename survive a power cut. It cannot be undone, so a failure here is not reported.
    SyncToDisk(path.parent_path() / ".");
  } else {
    unlink(temporary.c_str());
  }
  return saved;
}

bool SyncToDisk(const std::filesystem::path& path) {
  const FileDescriptor file(path, O_RDONLY);
  return file.IsOpen() && fsync(file.Number()) == 0;
}

}  // namespace kavel
