#include "engine/base/file_stamp.h"

namespace kavel {

FileStamp StampOfFile(const std::filesystem::path& path) {
  std::error_code failed;
  FileStamp stamp;
  stamp.size = std::filesystem::file_size(path, failed);
  if (!failed) stamp.modified = std::filesystem::last_write_time(path, failed);
  return failed ? FileStamp() : stamp;
}

}  // namespace kavel
