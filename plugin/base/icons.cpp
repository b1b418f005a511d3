/*
 * Finds icon files and loads them as bitmaps, with fallbacks for what is missing. The folders are
 * resolved anew at each load. A command icon maps to a file name and falls back to a drawing,
 * while the application icon is picked by darkness and size and stays cached in app_icons until
 * ReleaseAppIcons.
 */
#include "plugin/base/icons.h"

#include <array>
#include <cstdlib>
#include <string>

#include "engine/base/build_folders.h"
#include "plugin/base/drawn_icons.h"
#include "plugin/base/root_path.h"

namespace kavel {
namespace {

// Ascending order is what makes NearestSize settle a tie on the smaller size. Each value also
// becomes part of a file name.
constexpr std::array kAppIconSizes = {16, 24, 32, 48, 64};

const char* FileNameOf(CommandIcon icon) {
  switch (icon) {
    case CommandIcon::kCatalog:
      return "ic_catalog.png";
    case CommandIcon::kSearch:
      return "ic_search.png";
    case CommandIcon::kDatabaseUpdate:
      return "ic_db_update.png";
    case CommandIcon::kConfigure:
      return "ic_configure.png";
    case CommandIcon::kManager:
      return "ic_manager.png";
    case CommandIcon::kViewportSetup:
      return "ic_viewport_setup.png";
    case CommandIcon::kReport:
      return "ic_report.png";
    case CommandIcon::kGenerator:
      return "ic_generator.png";
    case CommandIcon::kStack:
      return "ic_stack.png";
    case CommandIcon::kSonde:
      return "ic_sonde.png";
    case CommandIcon::kLuxMeter:
      return "ic_lux_meter.png";
    case CommandIcon::kTestPattern:
      return "ic_test_pattern.png";
    case CommandIcon::kDatabaseTexture:
      return "ic_db_texture.png";
  }
  // Every enumerator has a case above, so this is reached only by a number cast to CommandIcon
  // that matches none, such as 3.
  return nullptr;
}

// The folder next to the module, or else in the source tree. Empty if neither exists.
std::filesystem::path InstalledOrSourceFolder(const char* relative) {
  // With an error_code, is_directory returns false for a path that it cannot examine instead of
  // throwing.
  std::error_code error;
  if (!GetPluginRootPath().empty()) {
    const std::filesystem::path beside = std::filesystem::path(GetPluginRootPath()) / relative;
    if (std::filesystem::is_directory(beside, error)) return beside;
  }
  const std::filesystem::path source = SourceFolder() / relative;
  return std::filesystem::is_directory(source, error) ? source : std::filesystem::path();
}

std::unique_ptr<host::BaseBitmap> LoadFromFolder(const std::filesystem::path& folder,
                                                 const std::string& name) {
  // An empty folder would make the name relative to the working directory, so nothing is loaded
  // then.
  return folder.empty() ? nullptr : host::BaseBitmap::Load(folder / name);
}

std::unique_ptr<host::BaseBitmap> LoadIconFile(const std::string& name) {
  return LoadFromFolder(IconsDirectory(), name);
}

// Returns the index of the nearest size in kAppIconSizes; a tie picks the smaller size.
std::size_t NearestSize(int wanted) {
  std::size_t nearest = 0;
  for (std::size_t i = 1; i < kAppIconSizes.size(); ++i) {
    // The strict comparison keeps the earlier index on a tie: 20 is 4 away from both 16 and 24 and
    // gives 16. Sizes beyond the list go to its end, so 100 gives 64.
    if (std::abs(wanted - kAppIconSizes[i]) < std::abs(wanted - kAppIconSizes[nearest])) {
      nearest = i;
    }
  }
  return nearest;
}

// `tried` tells "not loaded yet" from "failed to load", so a missing file is not looked for again
// at each call.
struct AppIconSlot {
  bool tried = false;
  std::unique_ptr<host::BaseBitmap> icon;
};
// By darkness and size.
std::array<std::array<AppIconSlot, kAppIconSizes.size()>, 2> app_icons;

}  // namespace

std::filesystem::path IconsDirectory() {
  return InstalledOrSourceFolder("res/icons");
}

std::unique_ptr<host::BaseBitmap> LoadPluginIcon(const std::string& name) {
  std::unique_ptr<host::BaseBitmap> icon = LoadIconFile(name);
  if (icon != nullptr) return icon;
  // This folder is resolved separately, so it may come from the source tree even when the icon
  // folder was found next to the module.
  return LoadFromFolder(InstalledOrSourceFolder("modules/icons"), name);
}

std::unique_ptr<host::BaseBitmap> LoadCommandIcon(CommandIcon icon) {
  const char* name = FileNameOf(icon);
  if (name == nullptr) return nullptr;
  std::unique_ptr<host::BaseBitmap> loaded = LoadIconFile(name);
  return loaded != nullptr ? std::move(loaded) : DrawCommandIcon(icon);
}

const host::BaseBitmap* LoadAppIcon(bool dark, int wanted_size) {
  const std::size_t size = NearestSize(wanted_size);
  // The bool is the outer index: 0 for the light variant, 1 for the dark one.
  AppIconSlot& slot = app_icons[dark][size];
  if (!slot.tried) {
    slot.tried = true;
    slot.icon = LoadIconFile(std::string("kavel-icone-") + (dark ? "sombre" : "clair") + "-" +
                             std::to_string(kAppIconSizes[size]) + ".png");
  }
  // The array keeps ownership, so the pointer is valid only until ReleaseAppIcons.
  return slot.icon.get();
}

void ReleaseAppIcons() {
  // Destroys the bitmaps and also resets `tried`, so a later LoadAppIcon would read the files
  // again.
  app_icons = {};
}

}  // namespace kavel
