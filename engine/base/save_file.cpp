#include "engine/base/save_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <string>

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

// A new file is readable as any other; one that is replaced keeps its rights.
mode_t ModeFor(const std::filesystem::path& path) {
  struct stat old;
  if (stat(path.c_str(), &old) == 0) return old.st_mode & 07777;
  const mode_t mask = umask(0);
  umask(mask);
  return 0666 & ~mask;
}

}  // namespace

bool SaveFile(const std::filesystem::path& path, std::string_view bytes) {
  std::string temporary = path.string() + ".XXXXXX";
  const int file = mkstemp(temporary.data());
  if (file < 0) return false;
  const bool written =
      WriteAll(file, bytes) && fchmod(file, ModeFor(path)) == 0 && fsync(file) == 0;
  const bool saved =
      close(file) == 0 && written && rename(temporary.c_str(), path.c_str()) == 0;
  if (!saved) unlink(temporary.c_str());
  return saved;
}

}  // namespace kavel
