// Comparing the JSON that a calculation gave with the JSON that was expected. Any thread.
#pragma once

#include <string>
#include <vector>

#include "engine/base/json.h"

namespace kavel {

// A number may be off by `absolute` and by `relative` times the expected number together.
struct Tolerance {
  double absolute = 1e-6;
  double relative = 0;
};

struct Comparison {
  double max_error = 0;  // the largest difference between two numbers, passed or not
  std::vector<std::string> differences;
};

// Members that only `actual` has do not count.
Comparison CompareJsonWithTolerance(const Json& actual, const Json& expected,
                                    const Tolerance& tolerance);

}  // namespace kavel
