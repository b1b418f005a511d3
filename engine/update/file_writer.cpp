/*
 * Appends pieces through a buffered stream and, whenever 32 MiB or more have gathered since the
 * last sync, flushes the buffer first, because a sync can only reach bytes the system already
 * holds.
 */
#include "engine/update/file_writer.h"

#include "engine/base/save_file.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

constexpr std::uint64_t kBytesPerSync = 32 << 20;

}  // namespace

void FileWriter::Write(std::string_view bytes) {
  Check((out_ << bytes).good());
  unsynced_bytes_ += bytes.size();
  if (unsynced_bytes_ < kBytesPerSync) return;
  Check(out_.flush() && SyncToDisk(path_));
  unsynced_bytes_ = 0;
}

void FileWriter::Close() {
  out_.close();
  Check(out_.good());
}

void FileWriter::Check(bool done) const {
  if (!done) throw UpdateError("The download could not be saved as " + path_.string() + ".");
}

}  // namespace kavel
