/*
 * Holds one process-wide path behind a getter and a setter; the returned reference sees later
 * changes, without locking.
 */
#include "host/system/startup_folder.h"

#include <utility>

namespace host {
namespace {

std::filesystem::path& Folder() {
  static std::filesystem::path folder;
  return folder;
}

}  // namespace

const std::filesystem::path& GetStartupWriteFolder() {
  return Folder();
}

void SetStartupWriteFolder(std::filesystem::path folder) {
  Folder() = std::move(folder);
}

}  // namespace host
