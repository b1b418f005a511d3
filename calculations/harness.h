// A developer mode that replays a file of cases against one calculation level, compares the results
// and writes them to a file. It is started from the host's command line:
//
// -bc_calc_parity LEVEL CASES.json RESULT.json
//
// Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/json.h"

namespace kavel {

// Stores the first complete request found in the arguments, which may be null, and runs it
// immediately if the host has already started. Returns true if a level was requested.
bool ScanCalcParityArguments(std::int32_t argc, const char* const* argv);

// Call once the host has started. Runs the pending request, once. Returns false if there is none,
// or if the result cannot be written; an existing result file is then left unchanged.
bool RunCalcParity();

// Returns the contents of the result file: "cases" and the counts "passed", "failed" and
// "recorded", or only "error" if the case file cannot be used.
Json ReplayCases(const std::string& level, const std::string& case_path);

}  // namespace kavel
