// The icons of commands, tools and objects, and the application icon. Main thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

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

// The icon folder next to the module, or else the one in the source tree that it was built from.
// Empty if neither exists.
std::filesystem::path IconsDirectory();

// Loads a file from the icon folder, or else from "modules/icons" beside it. Null if neither has
// it.
std::unique_ptr<host::BaseBitmap> LoadPluginIcon(const std::string& name);

// Loads the icon's file, or draws a fallback if the file cannot be read. Returns null if there is
// neither.
std::unique_ptr<host::BaseBitmap> LoadCommandIcon(CommandIcon icon);

// Returns the variant for a dark or light background in the nearest available size, or null if its
// file is missing. Each variant is loaded at most once.
const host::BaseBitmap* LoadAppIcon(bool dark, int wanted_size);
// Call before the host shuts down.
void ReleaseAppIcons();

}  // namespace kavel
