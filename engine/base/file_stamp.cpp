/*
 * Builds the stamp from a single stat call, which follows symbolic links, so a link has the stamp
 * of its target.
 */
#include "engine/base/file_stamp.h"

#include <sys/stat.h>

namespace kavel {

FileStamp StampOfFile(const std::filesystem::path& path) {
  struct stat found;
  if (stat(path.c_str(), &found) != 0 || !S_ISREG(found.st_mode)) return {};
  return {static_cast<std::uint64_t>(found.st_size),
          std::int64_t{found.st_mtim.tv_sec} * 1000000000 + found.st_mtim.tv_nsec, found.st_ino};
}

}  // namespace kavel
