/*
 * Returns two paths that are fixed at compile time by macros.
 */
#include "engine/base/build_folders.h"

namespace kavel {

std::filesystem::path SourceFolder() {
  return KAVEL_SOURCE_DIR;
}

std::filesystem::path BuildFolder() {
  return KAVEL_BUILD_DIR;
}

}  // namespace kavel
