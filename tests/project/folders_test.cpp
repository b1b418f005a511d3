// The tree keeps its own order: a folder of the engine includes only itself and those above it.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "engine/base/build_folders.h"

namespace {

const std::vector<std::string> kEngineOrder = {
    "base",   "math", "pictures", "placement", "presets", "geometry", "catalogue", "settings",
    "optics", "beam", "display",  "card",      "luma",    "search",   "update",    "report"};

std::size_t RankOf(const std::string& folder) {
  return std::find(kEngineOrder.begin(), kEngineOrder.end(), folder) - kEngineOrder.begin();
}

TEST(Folders, EngineIncludesOnlyWhatStandsAboveIt) {
  const std::string include = "#include \"engine/";
  const std::filesystem::path engine = kavel::SourceFolder() / "engine";
  for (const auto& entry : std::filesystem::recursive_directory_iterator(engine)) {
    if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
    const std::string folder = *entry.path().lexically_relative(engine).begin();
    ASSERT_LT(RankOf(folder), kEngineOrder.size()) << entry.path();
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);) {
      if (!line.starts_with(include)) continue;
      const std::string included =
          line.substr(include.size(), line.find('/', include.size()) - include.size());
      EXPECT_LE(RankOf(included), RankOf(folder)) << entry.path() << ": " << line;
    }
  }
}

}  // namespace
