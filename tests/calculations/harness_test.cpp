/*
 * Tests the replay of calculation cases from a JSON file, both by calling ReplayCases and through
 * the -bc_calc_parity switch. A switch seen before the host has started is kept until
 * RunCalcParity; after that call, scanning the arguments replays at once. That state belongs to
 * the process, so the tests that need the later behaviour call RunCalcParity first, and the one
 * about the start gets a new process. Results are checked in the written file, in the console and
 * in the command line's failures.
 */
#include "calculations/harness.h"

#include <gtest/gtest.h>

#include "host/system/command_line.h"
#include "host/system/console.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// One case for each outcome. CountLensesCovering gives -1 without windows, 0.05 away from -1.05.
// The file's tolerance of 0.1 accepts that; the second case replaces it with 1 % of 1.05, about
// 0.01, and fails. The unknown function counts as a failure as well, and the case without an
// expected value is just recorded.
constexpr char kCases[] = R"({"tolerance": 0.1, "cases": [
  {"name": "passes", "function": "CountLensesCovering", "input": {"windows": [], "tr": 1},
   "expected": -1.05},
  {"name": "fails", "function": "CountLensesCovering", "input": {"windows": [], "tr": 1},
   "expected": -1.05, "tolerance": 0, "rel_tolerance": 0.01},
  {"name": "breaks", "function": "Nothing", "expected": 1},
  {"function": "ThrowRatioEnvelope", "input": {"windows": []}}]})";

// Empties the console too, so the next call returns only what was written in between.
std::vector<std::string> ConsoleTexts() {
  std::vector<std::string> texts;
  for (const host::ConsoleLine& line : host::ConsoleLines()) texts.push_back(line.text);
  host::ClearConsole();
  return texts;
}

// Scans the arguments like the host's command line; entries may be null.
bool Scan(std::vector<const char*> arguments) {
  return ScanCalcParityArguments(static_cast<std::int32_t>(arguments.size()), arguments.data());
}

class Harness : public testing::Test {
 protected:
  Harness() { host::ClearConsole(); }

  ScratchFolder folder_;
  // Initialised from folder_, which therefore has to be declared before it.
  const std::string cases_ = folder_.Write("cases.json", kCases);
  const std::string result_ = folder_.Path() / "result.json";
};

// Runs in the child process of the test below. As a function of its own it destroys its locals on
// return, which std::exit would not do.
void RequestBeforeAndAfterTheStart() {
  const ScratchFolder folder;
  const std::string cases = folder.Write("cases.json", kCases);
  const std::string result = folder.Path() / "result.json";
  const char* const kSwitch = "-bc_calc_parity";
  // A request needs a level, a cases file and a result file. A missing or null value means there
  // is none.
  EXPECT_FALSE(Scan({"host", kSwitch, "L1", cases.c_str()}));
  EXPECT_FALSE(Scan({"host", kSwitch, "L1", nullptr, result.c_str()}));
  // The null entry is skipped and the first of the two requests wins, as the "L1" in the result
  // shows.
  EXPECT_TRUE(
      Scan({nullptr, kSwitch, "L1", cases.c_str(), result.c_str(), kSwitch, "L3", "a", "b"}));
  // The request is accepted but has to wait for the start.
  EXPECT_FALSE(std::filesystem::exists(result));

  EXPECT_TRUE(RunCalcParity());
  EXPECT_EQ(Json::parse(ReadWholeFile(result))["lot"], "L1");
  EXPECT_EQ(ConsoleTexts(), std::vector<std::string>{"bc_calc_parity L1: 1 passed, 2 failed, 1 "
                                                     "recorded -> " +
                                                     result});
  // The request was used up by the first run.
  EXPECT_FALSE(RunCalcParity());

  // The host counts as started now, so the result is there without another RunCalcParity.
  EXPECT_TRUE(Scan({kSwitch, "L9", cases.c_str(), result.c_str()}));
  EXPECT_EQ(Json::parse(ReadWholeFile(result))["error"], "unknown lot: L9");
  EXPECT_EQ(ConsoleTexts(), std::vector<std::string>{"bc_calc_parity L9: 0 passed, 0 failed, 0 "
                                                     "recorded -- unknown lot: L9 -> " +
                                                     result});
}

// Other tests start the host, so this one runs in a process of its own.
TEST(HarnessRequest, RunsOnceAndOnlyAfterTheHostHasStarted) {
  // This style starts the test program again for the child. The "fast" one would fork and inherit
  // a host that earlier tests have started.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto request = [] {
    RequestBeforeAndAfterTheStart();
    // Failed expectations in the child do not reach the parent, so the exit code has to carry
    // them.
    std::exit(testing::Test::HasFailure() ? 1 : 0);
  };
  EXPECT_EXIT(request(), testing::ExitedWithCode(0), "");
}

TEST_F(Harness, KeepsTheOldResultWhenTheNewOneCannotBeWritten) {
  // Marks the host as started, so that the scans below replay at once.
  RunCalcParity();
  const std::string blocked = folder_.Path() / "old";
  std::filesystem::create_directory(blocked);
  const std::string lost = folder_.Path() / "no folder" / "result.json";
  // A folder stands in the way of the first path, and the second lies in a folder that does not
  // exist.
  for (const std::string& path : {blocked, lost}) {
    EXPECT_TRUE(Scan({"-bc_calc_parity", "L1", cases_.c_str(), path.c_str()}));
    EXPECT_EQ(ConsoleTexts(), (std::vector<std::string>{
                                  "bc_calc_parity L1: 1 passed, 2 failed, 1 recorded -> " + path,
                                  "bc_calc_parity: cannot write " + path}));
  }
  EXPECT_TRUE(std::filesystem::is_directory(blocked));
  // What remains is cases.json and "old", so a failed write leaves no partial file behind.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder_.Path()), {}), 2);
}

TEST_F(Harness, FailsTheCommandLineUnlessEveryCasePassesAndIsSaved) {
  RunCalcParity();
  const std::string sound = folder_.Write("sound.json", R"({"cases": [
    {"function": "CountLensesCovering", "input": {"windows": [], "tr": 1}, "expected": -1}]})");
  // The sound cases pass, yet an unknown level or a result that cannot be saved still fails the
  // command line. With a value missing nothing is replayed and the usage is reported instead.
  const struct {
    std::vector<const char*> values;
    std::vector<std::string> failures;
  } cases[] = {
      {{"L1", sound.c_str(), result_.c_str()}, {}},
      {{"L1", cases_.c_str(), result_.c_str()}, {"The replay of " + cases_ + " failed."}},
      {{"L9", sound.c_str(), result_.c_str()}, {"The replay of " + sound + " failed."}},
      {{"L1", sound.c_str(), "no folder/result.json"}, {"The replay of " + sound + " failed."}},
      {{"L1", sound.c_str()},
       {"Calculations are replayed with -bc_calc_parity LEVEL CASES RESULT."}},
  };
  for (const auto& [values, failures] : cases) {
    // Failures add up in the host, so those of the previous round have to go first.
    host::ForgetCommandLineFailures();
    std::vector<const char*> arguments = {"-bc_calc_parity"};
    arguments.insert(arguments.end(), values.begin(), values.end());
    Scan(arguments);
    EXPECT_EQ(host::CommandLineFailures(), failures);
  }
}

TEST_F(Harness, RecordsEachCase) {
  // The path is pasted into JSON text unescaped, so it must not hold quotes or backslashes. The
  // recorded case has no "ok", and a case without a name gets an empty one.
  EXPECT_EQ(ReplayCases("L1", cases_), Json::parse(R"({
    "format": 1, "lot": "L1", "in": ")" + cases_ + R"(", "passed": 1, "failed": 2, "recorded": 1,
    "cases": [
      {"name": "passes", "function": "CountLensesCovering", "output": -1, "expected": -1.05,
       "max_error": 0.050000000000000044, "ok": true},
      {"name": "fails", "function": "CountLensesCovering", "output": -1, "expected": -1.05,
       "max_error": 0.050000000000000044, "ok": false, "diffs": [": -1 instead of -1.05"]},
      {"name": "breaks", "function": "Nothing", "error": "unknown function: Nothing", "ok": false},
      {"name": "", "function": "ThrowRatioEnvelope", "output": null}]})"));
}

TEST_F(Harness, SaysWhyAFileCannotBeUsed) {
  const std::string type_error = "[json.exception.type_error.";
  const struct {
    const char *level, *file;
    std::string error;
  } cases[] = {
      {"L9", "{}", "unknown lot: L9"},
      {"l1", "[]", "unknown lot: l1"},
      {"L9", "{",
       "[json.exception.parse_error.101] parse error at line 1, column 2: syntax error "
       "while parsing object key - unexpected end of input; expected string literal"},
      {"L1", "// no comments\n{}",
       "[json.exception.parse_error.101] parse error at line 1, column 1: syntax error while "
       "parsing value - invalid literal; last read: '/'"},
      {"L1", "[]", type_error + "306] cannot use value() with array"},
      {"L1", R"({"tolerance": "1"})", type_error + "302] type must be number, but is string"},
      {"L1", R"({"rel_tolerance": null})", type_error + "302] type must be number, but is null"},
      {"L1", R"({"cases": [1]})", type_error + "306] cannot use value() with number"},
      {"L1", R"({"cases": [{"name": 1, "function": true}]})",
       type_error + "302] type must be string, but is number"},
      {"L1", R"({"cases": [{"function": "ThrowRatioEnvelope", "input": {"windows": []}},
                           {"function": "ThrowRatioEnvelope", "input": {"windows": []},
                            "expected": null, "tolerance": "wide"}]})",
       R"(number expected, got "wide")"},
  };
  for (const auto& c : cases) {
    const std::string path = folder_.Write("cases.json", c.file);
    // These errors concern the file as a whole, so there are no counts or cases, not even for the
    // valid first case of the last table entry. An unknown function, in contrast, fails just its
    // own case.
    const Json expected = {{"format", 1}, {"lot", c.level}, {"in", path}, {"error", c.error}};
    EXPECT_EQ(ReplayCases(c.level, path), expected) << c.file;
  }
  // Nesting this deep must end in an error message and not exhaust the stack.
  const std::string deep =
      folder_.Write("deep.json", std::string(200'000, '[') + std::string(200'000, ']'));
  EXPECT_EQ(ReplayCases("L1", deep)["error"], "nested more than 200 levels deep");
  EXPECT_EQ(ReplayCases("L1", "no/file.json")["error"], "cannot read no/file.json");
  EXPECT_EQ(ReplayCases("L1", folder_.Path())["error"], "cannot read " + folder_.Path().string());
}

TEST_F(Harness, AFileWithoutCasesPasses) {
  // A null list counts as an absent one.
  for (const char* file : {"{}", R"({"cases": null})"}) {
    const std::string path = folder_.Write("cases.json", file);
    const Json expected = {{"format", 1},           {"lot", "L1"}, {"in", path},
                           {"passed", 0},           {"failed", 0}, {"recorded", 0},
                           {"cases", Json::array()}};
    EXPECT_EQ(ReplayCases("L1", path), expected) << file;
  }
}

}  // namespace
}  // namespace kavel
