// Compares a calculation's JSON result with the expected JSON. Any thread.
#pragma once

#include <string>
#include <vector>

#include "engine/base/json.h"

namespace kavel {

// A number may differ by up to `absolute` + `relative` * |expected|.
struct Tolerance {
  double absolute = 1e-6;
  double relative = 0;
};

struct Comparison {
  double max_error = 0;  // largest numeric difference, whether or not it passed
  std::vector<std::string> differences;
};

// Ignores members that only `actual` has.
Comparison CompareJsonWithTolerance(const Json& actual, const Json& expected,
                                    const Tolerance& tolerance);

}  // namespace kavel
