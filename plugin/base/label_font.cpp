#include "plugin/base/label_font.h"

#include <filesystem>

#include "engine/base/build_folders.h"
#include "engine/base/read_file.h"
#include "plugin/base/root_path.h"

namespace kavel {
namespace {

// Beside the module, or else where the build put it.
std::filesystem::path FontFolder() {
  const std::filesystem::path root = GetPluginRootPath();
  std::error_code unknown;
  if (!root.empty() && std::filesystem::is_directory(root / "res/fonts", unknown)) {
    return root / "res/fonts";
  }
  return BuildFolder() / "plugins/kavel/res/fonts";
}

}  // namespace

std::string LoadLabelFont() {
  return ReadFile(FontFolder() / "DejaVuSans.ttf").value_or("");
}

}  // namespace kavel
