/*
 * Checks the conversion between angles and matrices in both directions, and inverses, including
 * input that has none.
 */
#include "host/values/matrix.h"

#include <gtest/gtest.h>

#include <numbers>

namespace host {
namespace {

constexpr double kPi = std::numbers::pi;

void ExpectNear(const Matrix& a, const Matrix& b) {
  for (const auto& [u, v] : {std::pair(a.off, b.off), {a.v1, b.v1}, {a.v2, b.v2}, {a.v3, b.v3}}) {
    for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(u[axis], v[axis], 1e-9);
  }
}

TEST(MatrixTest, TurnsByHeadingPitchAndBank) {
  const double f = 0.3;
  ExpectNear(HPBToMatrix({0, kPi, 0}), {{}, {1, 0, 0}, {0, -1, 0}, {0, 0, -1}});
  ExpectNear(HPBToMatrix({0, kPi, -f}),
             {{}, {std::cos(f), -std::sin(f), 0}, {-std::sin(f), -std::cos(f), 0}, {0, 0, -1}});
  ExpectNear(HPBToMatrix({0, -kPi / 2, 0}), {{}, {1, 0, 0}, {0, 0, 1}, {0, -1, 0}});
}

TEST(MatrixTest, FindsAnglesThatGiveTheMatrixBack) {
  const Vector cases[] = {{0, 0, 0},      {0.5, -0.2, 1.1}, {3, 1.2, -2.5},
                          {0, kPi, -0.3}, {1, kPi / 2, 2},  {-2, -kPi / 2, 0.7}};
  for (const Vector& hpb : cases) {
    const Matrix turned = HPBToMatrix(hpb);
    Matrix scaled = turned;
    // A longer axis must not change the angles found.
    scaled.v1 = scaled.v1 * 3;
    // Matrices are compared, not angles, because at a pitch of ±kPi / 2 several angles give the
    // same one: {1, kPi / 2, 2} comes back with bank 0.
    ExpectNear(HPBToMatrix(MatrixToHPB(scaled)), turned);
  }
  EXPECT_EQ(MatrixToHPB(HPBToMatrix({1, kPi / 2, 2})).z, 0) << "upright there is no bank";
}

TEST(MatrixTest, Inverts) {
  // The determinant of the axes is -2 * 1 * 4 = -8; the minus makes it a mirroring.
  const Matrix mirrored = {{1, 2, 3}, {-2, 0, 0}, {0.5, 1, 0}, {0, 0, 4}};
  ExpectNear(mirrored * Inverse(mirrored), Matrix());
  ExpectNear(Inverse(mirrored) * mirrored, Matrix());
  // The first two axes are parallel, so no inverse exists and the identity comes back.
  EXPECT_EQ(Inverse({{1, 2, 3}, {1, 0, 0}, {2, 0, 0}, {0, 0, 1}}), Matrix());
  EXPECT_EQ(Normalized(Vector()), Vector());
}

}  // namespace
}  // namespace host
