// The icons of commands, tools and objects, and that of the application. Main thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

#include "host/pictures/bitmap.h"

namespace kavel {

enum class CommandIcon : std::int32_t {
  kCatalog = 0,
  kSearch = 1,
  kDatabaseUpdate = 2,
  kConfigure = 4,
  kManager = 5,
  kViewportSetup = 6,
  kReport = 7,
  kGenerator = 8,
  kStack = 9,
  kSonde = 10,
  kLuxMeter = 11,
  kTestPattern = 12,
  kDatabaseTexture = 13,
};

// Beside the module, or in the source tree that it was built from; empty when neither exists.
std::filesystem::path IconsDirectory();

// From its file, or drawn when there is no file that can be read. Null for an icon without either.
std::unique_ptr<host::BaseBitmap> LoadCommandIcon(CommandIcon icon);

// For a dark or a light background, in the size nearest to the wanted one. Null without its file;
// each is loaded at most once.
const host::BaseBitmap* LoadAppIcon(bool dark, int wanted_size);

}  // namespace kavel
