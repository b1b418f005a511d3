// The rules for includes between folders that the compiler cannot enforce.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/build_folders.h"

namespace kavel {
namespace {

// The subfolders of `parent`. Each may include itself and those listed before it.
struct FolderOrder {
  // Ends with a slash, so that it matches whole folder names and the rest of a path starts with
  // the subfolder.
  std::string parent;
  std::vector<std::string> folders;
};

// The position in a list is the permission: a new folder goes after everything it includes and
// before everything that includes it. Files of plugin/projector/ are checked against two lists, as
// one folder of plugin/ and by their own subfolder.
const FolderOrder kOrders[] = {
    {"engine/",
     {"base", "math", "pictures", "placement", "presets", "geometry", "catalogue", "settings",
      "optics", "beam", "display", "card", "luma", "search", "update", "report"}},
    {"plugin/",
     {"base", "interface", "shaders", "materials", "objects", "projector", "illuminance",
      "interaction", "configuration", "search", "manager", "update", "preferences", "report"}},
    {"plugin/projector/",
     {"parameters", "optics", "placement", "rules", "scene", "upkeep", "view", "object"}},
};

// Other features and the module include only these. The calculations may look inside.
constexpr std::string_view kPublicHeaders[] = {
    "plugin/shaders/shaders.h",
    "plugin/materials/materials.h",
    "plugin/objects/objects.h",
    "plugin/projector/projector.h",
    "plugin/illuminance/illuminance.h",
    "plugin/interaction/interaction.h",
    "plugin/configuration/configuration.h",
    "plugin/search/search.h",
    "plugin/manager/manager.h",
    "plugin/update/update.h",
    "plugin/preferences/preferences.h",
    "plugin/report/report.h",
};

// The parts of the stand-in that the real application does not have.
constexpr std::string_view kTestOnly[] = {
    "host/attributes/",      "host/dialogs/menu_answers.h", "host/driver/",
    "host/loop/loop.h",      "host/plugins/commands.h",     "host/plugins/tools.h",
    "host/system/answers.h", "host/system/console.h",       "host/system/faults.h",
    "host/system/pointer.h"};

// The position of the subfolder that holds `path`, or the list's size for an unlisted one. Returns
// nullopt when `path` is in no subfolder of the parent.
std::optional<std::size_t> Rank(const FolderOrder& order, std::string_view path) {
  if (!path.starts_with(order.parent)) return std::nullopt;
  path.remove_prefix(order.parent.size());
  const std::size_t slash = path.find('/');
  // A file directly in the parent has no subfolder and therefore no rank.
  if (slash == std::string_view::npos) return std::nullopt;
  // Only the first folder below the parent counts: "engine/catalogue/storage/b.h" ranks as
  // "catalogue", which is 6. An unlisted folder gives the end of the list, 16 for engine/.
  return std::ranges::find(order.folders, path.substr(0, slash)) - order.folders.begin();
}

bool BreaksOrder(std::string_view file, std::string_view included) {
  return std::ranges::any_of(kOrders, [&](const FolderOrder& order) {
    const std::optional<std::size_t> rank = Rank(order, file);
    // An empty optional compares as less than any number, so an include from outside the parent
    // passes. With engine/catalogue at 6 and engine/optics at 8, the first may not include the
    // second, but the second may include the first. An unlisted folder ranks after all listed
    // ones, so they may not include it.
    return rank && Rank(order, included) > rank;
  });
}

bool LooksInsideFeature(std::string_view file, std::string_view included) {
  if (file.starts_with("calculations/")) return false;
  return std::ranges::any_of(kPublicHeaders, [&](std::string_view header) {
    // The folder of the public header is the feature: "plugin/objects/objects.h" gives
    // "plugin/objects/". Files inside it may include each other freely, and folders without an
    // entry, such as plugin/base, are open to others as far as the order allows.
    const std::string_view feature = header.substr(0, header.rfind('/') + 1);
    return included.starts_with(feature) && included != header && !file.starts_with(feature);
  });
}

// Returns the rule that `file` breaks by including `included`, or an empty string.
std::string_view BrokenRule(std::string_view file, std::string_view included) {
  // Relative paths are refused first, because the checks below compare the starts of paths and
  // would not recognise "../optics/b.h". When several rules are broken, the first one in this
  // order is reported.
  if (included.find("..") != std::string_view::npos) return "relative path";
  if (BreaksOrder(file, included)) return "folder listed later";
  if (LooksInsideFeature(file, included)) return "not the public header";
  const auto is_included = [&](std::string_view part) { return included.starts_with(part); };
  if (std::ranges::any_of(kTestOnly, is_included)) return "for tests only";
  return {};
}

// The sources that the rules apply to, relative to the source folder.
std::vector<std::string> SourceFiles() {
  std::vector<std::string> files;
  for (const char* top : {"engine", "plugin", "calculations", "module"}) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder() / top)) {
      if (entry.path().extension() == ".h" || entry.path().extension() == ".cpp") {
        // The paths must start with the top folder, as in "engine/math/a.cpp", since every rule
        // compares such beginnings.
        files.push_back(entry.path().lexically_relative(SourceFolder()));
      }
    }
  }
  return files;
}

std::vector<std::string> IncludesOf(const std::string& file) {
  constexpr std::string_view kStart = "#include \"";
  std::vector<std::string> includes;
  std::ifstream stream(SourceFolder() / file);
  for (std::string line; std::getline(stream, line);) {
    // System includes in angle brackets are skipped, and so is a directive that does not start in
    // the first column.
    if (!line.starts_with(kStart)) continue;
    // The start is 10 characters long, so for "host/loop/loop.h" the closing quote is at 26 and
    // the path has 26 - 10 = 16 characters.
    includes.push_back(line.substr(kStart.size(), line.find('"', kStart.size()) - kStart.size()));
  }
  return includes;
}

TEST(Folders, EveryFolderIsListed) {
  for (const std::string& file : SourceFiles()) {
    for (const FolderOrder& order : kOrders) {
      // A file outside the parent has an empty rank, which differs from the size and passes. Only
      // an unlisted subfolder gives the size itself.
      EXPECT_NE(Rank(order, file), order.folders.size()) << file;
    }
  }
}

TEST(Folders, EveryIncludeKeepsTheRules) {
  int checked = 0;
  for (const std::string& file : SourceFiles()) {
    for (const std::string& included : IncludesOf(file)) {
      EXPECT_EQ(BrokenRule(file, included), "") << file << " includes " << included;
      ++checked;
    }
  }
  // Without this, the test would also pass if no file or include were found.
  EXPECT_GT(checked, 0);
}

TEST(Folders, RulesCatchWrongIncludes) {
  // The files need not exist, as the rules look at the text of the paths alone. An empty rule
  // means that the include is allowed.
  const struct {
    std::string_view file, included, rule;
  } cases[] = {
      {"engine/optics/a.cpp", "engine/catalogue/storage/b.h", ""},
      {"engine/catalogue/storage/a.cpp", "engine/optics/b.h", "folder listed later"},
      {"engine/math/a.cpp", "../optics/b.h", "relative path"},
      {"plugin/base/a.cpp", "plugin/objects/objects.h", "folder listed later"},
      {"plugin/projector/rules/a.cpp", "plugin/projector/view/b.h", "folder listed later"},
      {"plugin/projector/view/a.cpp", "plugin/projector/rules/b.h", ""},
      {"plugin/projector/view/a.cpp", "plugin/objects/objects.h", ""},
      {"plugin/projector/view/a.cpp", "plugin/objects/b.h", "not the public header"},
      {"module/a.cpp", "plugin/objects/b.h", "not the public header"},
      {"calculations/a.cpp", "plugin/objects/b.h", ""},
      {"plugin/base/a.cpp", "host/driver/session.h", "for tests only"},
      {"plugin/base/a.cpp", "host/system/faults.h", "for tests only"},
  };
  for (const auto& [file, included, rule] : cases) {
    EXPECT_EQ(BrokenRule(file, included), rule) << file << " includes " << included;
  }
}

}  // namespace
}  // namespace kavel
