// A developer's mode of the product: it replays a file of cases against one level of calculations,
// compares the answers and writes them to a file. The host's command line asks for it:
//   -bc_calc_parity LEVEL CASES.json RESULT.json
// Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/json.h"

namespace kavel {

// Remembers the first complete request among the arguments, which may be null, and runs it at once
// when the host has started. True when a level was asked for.
bool ScanCalcParityArguments(std::int32_t argc, const char* const* argv);

// To be called when the host has started. Runs a request that waits, once. False without one, and
// when the result cannot be written; an older result then stays as it was.
bool RunCalcParity();

// What the result file holds: "cases", and how many "passed", "failed" and were only "recorded";
// only "error" when the file of cases cannot be used.
Json ReplayCases(const std::string& level, const std::string& case_path);

}  // namespace kavel
