/*
 * Replays recorded cases against one calculation level and reports how the results compare. The
 * scan parks the first complete request in a static; RunCalcParity takes it once the host runs,
 * has ReplayCases build the result, saves it and prints one summary line. An exception thrown by a
 * calculation fails its own case, whereas a problem with the case file or the level replaces the
 * whole result by an error. A case without an expected value is recorded, not judged.
 */
#include "calculations/harness.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "calculations/comparison.h"
#include "calculations/levels.h"
#include "engine/base/read_file.h"
#include "engine/base/save_file.h"
#include "host/system/system.h"

namespace kavel {
namespace {

constexpr std::string_view kSwitch = "-bc_calc_parity";

struct ParityLaunchRequest {
  std::string level;  // empty if no request is pending
  std::string case_path;
  std::string result_path;
};

ParityLaunchRequest request;
// Set by the first RunCalcParity call and not cleared, so that a later scan runs its request at
// once.
bool host_started = false;

// Null both for an unknown name and for a table entry without a handler; ReplayCases reports the
// two alike.
ParityLevelHandler FindLevel(const std::string& name) {
  const auto levels = ParityLevelTable();
  const auto found = std::ranges::find(levels, name, &ParityLevel::name);
  return found == levels.end() ? nullptr : found->handler;
}

// Stops descending at the limit, so the check cannot overflow the stack itself. With a limit of 1,
// [1] passes and [[]] does not: the inner array is reached with 0 levels left.
bool NestsDeeperThan(const Json& value, int levels) {
  if (!value.is_structured()) return false;
  return levels == 0 || std::any_of(value.begin(), value.end(), [levels](const Json& member) {
           return NestsDeeperThan(member, levels - 1);
         });
}

// Limits the nesting depth: copying, comparing and writing JSON are recursive and could overflow
// the stack. Parsing and destroying are not. A parser callback could check the depth too, but with
// one the library takes quadratic time over an array of objects.
Json ParseCases(const std::string& text) {
  Json file = Json::parse(text);
  if (NestsDeeperThan(file, 200)) throw std::runtime_error("nested more than 200 levels deep");
  return file;
}

// A case's own tolerances override those of its file.
Tolerance CaseTolerance(const Json& test, Tolerance tolerance) {
  // Each is overridden separately: a case that gives only "tolerance" keeps the file's relative
  // one.
  if (test.contains("tolerance")) tolerance.absolute = ParseNumberJson(test["tolerance"]);
  if (test.contains("rel_tolerance")) tolerance.relative = ParseNumberJson(test["rel_tolerance"]);
  return tolerance;
}

Json ReplayCase(ParityLevelHandler handler, const Json& test, const Tolerance& file_tolerance) {
  const std::string name = test.value("name", "");
  const std::string function = test.value("function", "");
  Json entry = {{"name", name}, {"function", function}};
  try {
    Json output = handler(function, test.contains("input") ? test["input"] : Json::object());
    entry["output"] = std::move(output);
  } catch (const std::exception& error) {
    entry["error"] = error.what();
    entry["ok"] = false;
    return entry;
  }
  // Without "expected" the entry gets no "ok", by which ReplayAll tells a recorded case from a
  // judged one.
  if (test.contains("expected")) {
    const Json& expected = test["expected"];
    const Comparison comparison =
        CompareJsonWithTolerance(entry["output"], expected, CaseTolerance(test, file_tolerance));
    entry["expected"] = expected;
    entry["max_error"] = comparison.max_error;
    entry["ok"] = comparison.differences.empty();
    if (!comparison.differences.empty()) entry["diffs"] = comparison.differences;
  }
  return entry;
}

// Adds the cases and their counts to `result`.
void ReplayAll(ParityLevelHandler handler, const Json& file, Json& result) {
  const Tolerance tolerance = {file.value("tolerance", Tolerance{}.absolute),
                               file.value("rel_tolerance", Tolerance{}.relative)};
  Json cases = Json::array();
  int passed = 0;
  int failed = 0;
  if (file.contains("cases")) {
    for (const Json& test : file["cases"]) {
      const Json& entry = cases.emplace_back(ReplayCase(handler, test, tolerance));
      if (entry.contains("ok")) ++(entry["ok"] == true ? passed : failed);
    }
  }
  result["passed"] = passed;
  result["failed"] = failed;
  // Whatever neither passed nor failed: 5 cases with 3 passed and 1 failed leave 1 recorded.
  result["recorded"] = static_cast<int>(cases.size()) - passed - failed;
  result["cases"] = std::move(cases);
}

std::string Summary(const ParityLaunchRequest& run, const Json& result) {
  const auto count = [&result](const char* key) { return std::to_string(result.value(key, 0)); };
  return "bc_calc_parity " + run.level + ": " + count("passed") + " passed, " + count("failed") +
         " failed, " + count("recorded") + " recorded" +
         (result.contains("error") ? " -- " + result["error"].get<std::string>() : "") + " -> " +
         run.result_path;
}

}  // namespace

bool ScanCalcParityArguments(std::int32_t argc, const char* const* argv) {
  bool asked = false;
  for (std::int32_t i = 0; i < argc; ++i) {
    if (argv[i] == nullptr || argv[i] != kSwitch) continue;
    asked = true;
    if (i + 3 >= argc) continue;
    if (std::any_of(argv + i + 1, argv + i + 4, [](const char* value) { return !value; })) continue;
    request = {argv[i + 1], argv[i + 2], argv[i + 3]};
    break;
  }
  // Read before RunCalcParity empties the request. A level given as an empty string counts as no
  // request, so that command line is refused like an incomplete one.
  const bool waits = !request.level.empty();
  if (asked && !waits) {
    host::FailCommandLine("Calculations are replayed with -bc_calc_parity LEVEL CASES RESULT.");
  }
  if (waits && host_started) RunCalcParity();
  return waits;
}

bool RunCalcParity() {
  host_started = true;
  // Emptied before the replay, so that a second call finds nothing to run.
  const ParityLaunchRequest run = std::exchange(request, {});
  if (run.level.empty()) return false;

  const Json result = ReplayCases(run.level, run.case_path);
  // Replaces bytes that are not valid UTF-8, for instance from a path; dump() would otherwise
  // throw on them.
  const std::string text = result.dump(2, ' ', false, Json::error_handler_t::replace) + "\n";
  const bool saved = SaveFile(run.result_path, text);
  host::ConsolePrint(Summary(run, result));
  if (!saved) host::ConsoleWarn("bc_calc_parity: cannot write " + run.result_path);
  // The order matters: an error result has no "failed", and operator[] on a const object needs the
  // key to exist.
  if (!saved || result.contains("error") || result["failed"] > 0) {
    host::FailCommandLine("The replay of " + run.case_path + " failed.");
  }
  return saved;
}

Json ReplayCases(const std::string& level, const std::string& case_path) {
  const Json head = {{"format", 1}, {"lot", level}, {"in", case_path}};
  Json result = head;
  try {
    const auto text = ReadFile(case_path);
    if (!text) throw std::runtime_error("cannot read " + case_path);
    const Json file = ParseCases(*text);
    const ParityLevelHandler handler = FindLevel(level);
    if (handler == nullptr) throw std::runtime_error("unknown lot: " + level);
    ReplayAll(handler, file, result);
  } catch (const std::exception& error) {
    result = head;
    result["error"] = error.what();
  }
  return result;
}

}  // namespace kavel
