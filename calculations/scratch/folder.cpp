/*
 * Makes a uniquely named temporary folder on the first request, returns the same path afterwards,
 * and deletes the folder during static destruction.
 */
#include "calculations/scratch/folder.h"

#include <cerrno>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <system_error>

namespace kavel {
namespace {

class PrivateFolder {
 public:
  PrivateFolder() {
    std::string name = std::filesystem::temp_directory_path() / "kavel_parity_XXXXXX";
    // mkdtemp overwrites the X characters in place, so `name` must be a writable string and holds
    // the real path only afterwards.
    if (mkdtemp(name.data()) == nullptr) {
      throw std::runtime_error("scratch folder: " + std::generic_category().message(errno));
    }
    path_ = name;
  }
  ~PrivateFolder() {
    // The overload with an error code keeps a failed removal from throwing out of the destructor.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
  }
  PrivateFolder(const PrivateFolder&) = delete;
  PrivateFolder& operator=(const PrivateFolder&) = delete;

  const std::filesystem::path& Path() const { return path_; }

 private:
  std::filesystem::path path_;
};

}  // namespace

const std::filesystem::path& ParityScratchFolder() {
  // If the constructor throws, the static stays unmade and the next call tries again.
  static const PrivateFolder folder;
  return folder.Path();
}

}  // namespace kavel
