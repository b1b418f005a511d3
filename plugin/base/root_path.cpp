#include "plugin/base/root_path.h"

#include <utility>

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

}  // namespace kavel
