/*
 * Checks that the inverse of a 4x4 frame matrix undoes it, and at which sizes of pivot, divisor or
 * vector the math helpers throw instead of returning a result. Accepted and refused values are
 * paired, so a moved limit shows up as a failure.
 */
#include "engine/math/matrix4x4.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace kavel {
namespace {

double LargestDifference(const Matrix4x4& a, const Matrix4x4& b) {
  double largest = 0;
  for (int r = 0; r < 4; ++r) {
    for (int c = 0; c < 4; ++c) largest = std::max(largest, std::fabs(a(r, c) - b(r, c)));
  }
  return largest;
}

TEST(Matrix4x4, InverseUndoesAFrameAlsoAMirroredOne) {
  const double c = std::cos(0.7), s = std::sin(0.7);
  const Vector3D origin{3, -20, 500};
  // Flipping the first axis changes the sign of the determinant, so frames of both handednesses
  // are inverted.
  for (const double mirror : {1.0, -1.0}) {
    const Matrix4x4 frame =
        Matrix4x4::FromBasis(origin, {mirror * c, mirror * s, 0}, {-s, c, 0}, {0, 0, -1});
    const Matrix4x4 inverse = frame.Inverse();
    const Vector3D p{1.5, 2.5, -4};
    EXPECT_LT(Length(inverse.TransformPoint(frame.TransformPoint(p)) - p), 1e-12);
    const Vector3D t = inverse.Translation();
    // The axes are orthonormal, so the inverse holds them as rows. The translation is copied from
    // the result itself; only the round trip of p above checks it.
    const Matrix4x4 transposed(
        {mirror * c, mirror * s, 0, t.x, -s, c, 0, t.y, 0, 0, -1, t.z, 0, 0, 0, 1});
    EXPECT_LT(LargestDifference(inverse, transposed), 1e-12);
  }
}

TEST(Matrix4x4, InverseRefusesOnlyPivotsBelowTheLimit) {
  const auto with_scale = [](double x) {
    return Matrix4x4::FromBasis({}, {x, 0, 0}, {0, 1, 0}, {0, 0, 1});
  };
  EXPECT_NEAR(with_scale(1e-12).Inverse()(0, 0), 1e12, 1);
  for (const double x : {9.9e-13, 0.0}) {
    try {
      with_scale(x).Inverse();
      FAIL() << x;
    } catch (const std::runtime_error& error) {
      EXPECT_STREQ(error.what(), "Matrix4x4: singular matrix, cannot invert");
    }
  }
}

TEST(Vector3D, GuardsRefuseExactZeroAlone) {
  const auto refusal = [](auto&& guarded) -> std::string {
    try {
      guarded();
    } catch (const std::invalid_argument& error) {
      return error.what();
    }
    return {};
  };
  EXPECT_EQ(refusal([] { Vector3D::Divide({1, 2, 3}, -0.0); }), "Vector3D: division by zero");
  // The square of 1e-200 underflows to 0, so the vector counts as zero. The square of 1e-150 is
  // still representable, so that vector normalizes below.
  EXPECT_EQ(refusal([] { Vector3D::Normalized({1e-200, 0, 0}); }),
            "Vector3D: cannot normalize zero vector");
  EXPECT_EQ(Vector3D::Divide({1, 2, 0}, 0x1p-900), (Vector3D{0x1p900, 0x1p901, 0}));
  EXPECT_EQ(Vector3D::Normalized({1e-150, 0, 0}), (Vector3D{1, 0, 0}));
}

}  // namespace
}  // namespace kavel
