/*
 * Keeps the module's folder in one string and derives the font folder from it.
 */
#include "plugin/base/root_path.h"

#include <utility>

#include "engine/base/build_folders.h"

namespace kavel {
namespace {

std::string root_path;

}  // namespace

const std::string& GetPluginRootPath() {
  return root_path;
}
void SetPluginRootPath(std::string path) {
  root_path = std::move(path);
}

std::filesystem::path FontFolder() {
  const std::filesystem::path root = GetPluginRootPath();
  std::error_code unknown;
  // With an error code the test does not throw: a folder that cannot be examined counts as
  // missing.
  if (!root.empty() && std::filesystem::is_directory(root / "res/fonts", unknown)) {
    return root / "res/fonts";
  }
  return BuildFolder() / "plugins/kavel/res/fonts";
}

}  // namespace kavel
