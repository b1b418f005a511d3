// Replays every table in tests/cases against the level that it is named after. The tables in
// "refused" hold cases that the level must reject, with the expected messages.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <map>
#include <semaphore>
#include <string>
#include <vector>

#include "calculations/harness.h"
#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

const std::filesystem::path kCases = SourceFolder() / "tests/cases";

std::vector<std::filesystem::path> TablesIn(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> tables;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() == ".json") tables.push_back(entry.path());
  }
  return tables;
}

Json Replay(const std::filesystem::path& table) {
  const Json result = ReplayCases(table.stem(), table);
  EXPECT_FALSE(result.contains("error")) << table << ": " << result["error"];
  EXPECT_FALSE(result.value("cases", Json::array()).empty()) << table;
  return result;
}

// Levels need the classes that the module registers, and must free what they make of them.
class CaseFiles : public ::testing::Test {
 protected:
  CaseFiles() {
    EXPECT_EQ(session_.LinkModule({PluginStart, PluginEnd, PluginMessage},
                                  BuildFolder() / "plugins/kavel"),
              "");
  }
  ~CaseFiles() override { EXPECT_EQ(session_.End(), (std::map<std::string, int>{})); }

  host::Session session_;
};

TEST_F(CaseFiles, HoldForTheirLevel) {
  for (const auto& table : TablesIn(kCases)) {
    for (const Json& entry : Replay(table).value("cases", Json::array())) {
      EXPECT_EQ(entry.value("ok", Json()), true) << table << ": " << entry.dump(2);
    }
  }
}

TEST_F(CaseFiles, ReportWhyACaseIsRefused) {
  for (const auto& table : TablesIn(kCases / "refused")) {
    const Json result = Replay(table);
    std::ifstream file(table);
    const Json tests = Json::parse(file)["cases"];
    for (std::size_t i = 0; i < tests.size(); ++i) {
      const Json& entry = result["cases"][i];
      EXPECT_EQ(entry.value("error", Json()), tests[i]["error"]) << table << ": " << entry;
    }
  }
}

// Returns the text of the result file.
std::string ReplayInHost(const std::filesystem::path& table) {
  // Bounds the memory that the hosts take together.
  static std::counting_semaphore<> free_slots(4);
  const ScratchFolder folder;
  const std::string result = folder.Path() / "result.json";
  const std::string command = "'" + BuildFolder().string() + "/kavel-host' -bc_calc_parity " +
                              table.stem().string() + " '" + table.string() + "' " + result;
  free_slots.acquire();
  EXPECT_EQ(std::system((command + " >/dev/null").c_str()), 0) << command;
  free_slots.release();
  return ReadWholeFile(result);
}

// A host takes longer to start than to replay a table, so the hosts run side by side.
TEST_F(CaseFiles, GiveTheSameInTheHost) {
  std::map<std::filesystem::path, std::future<std::string>> results;
  for (const auto& table : TablesIn(kCases)) {
    results[table] = std::async(std::launch::async, ReplayInHost, table);
  }
  for (auto& [table, result] : results) {
    const Json expected = Replay(table);
    EXPECT_EQ(Json::parse(result.get()), expected) << table;
  }
}

}  // namespace
}  // namespace kavel
