// Compares lists of numbers and vectors with a small tolerance.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

// Returns an assertion result, so a failing EXPECT_TRUE prints both lists in full.
inline testing::AssertionResult NearAll(const std::vector<double>& got,
                                        const std::vector<double>& expected,
                                        double tolerance = 1e-9) {
  // Unequal lengths must fail before the loop, which indexes both lists by the length of the
  // first.
  bool same = got.size() == expected.size();
  for (std::size_t i = 0; same && i < got.size(); ++i) {
    // A NaN on either side fails, as its comparison is false. Two equal infinities fail too,
    // because their difference is NaN.
    same = std::fabs(got[i] - expected[i]) <= tolerance;
  }
  if (same) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "got " << testing::PrintToString(got) << ", expected "
                                     << testing::PrintToString(expected);
}

inline testing::AssertionResult Near(const Vector3D& got, const Vector3D& expected,
                                     double tolerance = 1e-9) {
  return NearAll(std::vector{got.x, got.y, got.z}, {expected.x, expected.y, expected.z}, tolerance);
}

}  // namespace kavel
