// The source tree and the build folder that this program was built from. Thread-safe.
//
// Only build_folders.cpp has the paths compiled in, so that every other file compiles alike in
// every checkout and can be shared through the compiler cache.
#pragma once

#include <filesystem>

namespace kavel {

std::filesystem::path SourceFolder();
std::filesystem::path BuildFolder();

}  // namespace kavel
