/*
 * Checks how a beam's direction, up reference and bank become a frame of forward, right and up
 * vectors, and how a body is rotated onto that frame. The second half covers ResolveAimUp, which
 * picks the up vector for an aim and keeps its memory in an AimState that the caller passes again
 * with each new aim. The order of aims therefore matters there: a fresh state, a prepared one and
 * a long continuous movement are tested separately.
 */
#include "engine/beam/aim.h"

#include <limits>
#include <numbers>

#include "engine/beam/beam_frame.h"
#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

constexpr double kPi = std::numbers::pi;
constexpr double kNan = std::numeric_limits<double>::quiet_NaN();

// Directions in all orientations, including vertical and near-vertical ones.
std::vector<Vector3D> AllAround() {
  // The last two lie on either side of the limit below which BeamUpReference treats a direction as
  // vertical.
  std::vector<Vector3D> directions = {{0, 0, 2}, {0, 0, -2}, {1e-7, 0, 1}, {1e-5, 0, 1}};
  // Nine headings with seven tilts each give 63 more directions. They have length 3, so the code
  // under test must normalize them.
  for (double turn = 0; turn < 6; turn += 0.7) {
    for (double tilt = -1.5; tilt < 1.6; tilt += 0.5) {
      directions.push_back({3 * std::cos(turn) * std::cos(tilt),
                            3 * std::sin(turn) * std::cos(tilt), 3 * std::sin(tilt)});
    }
  }
  return directions;
}

TEST(BeamFrame, WorkedFrames) {
  const struct {
    Vector3D direction, up_reference;
    double bank;
    Vector3D right, up;
  } cases[] = {
      {{0, -1, 0}, {0, 0, 1}, 0, {-1, 0, 0}, {0, 0, 1}},
      {{0, -1, 0}, {0, 0, 1}, kPi / 2, {0, 0, -1}, {-1, 0, 0}},
      {{0, 0, 1}, {0, 0, 1}, 0, {0, 1, 0}, {1, 0, 0}},
      {{1, 0, 0}, {1, 0, 0}, 0, {0, -1, 0}, {0, 0, 1}},
      {{0, -1, 0}, {0, 0, kNan}, 0, {0, 0, 1}, {1, 0, 0}},
  };
  // In each row up equals right cross forward. A quarter turn of bank moves up to where right was,
  // here (-1, 0, 0). The last three rows have a reference that is parallel to the direction or not
  // a number, so a substitute has to be found.
  for (const auto& [direction, up_reference, bank, right, up] : cases) {
    const BeamFrame frame = MakeBeamFrame(direction, up_reference, bank);
    EXPECT_TRUE(Near(frame.forward, direction));
    EXPECT_TRUE(Near(frame.right, right));
    EXPECT_TRUE(Near(frame.up, up));
  }
  // A direction that is too short, whose square overflows, or that is not a number gives the
  // default frame.
  for (const double x : {1e-11, 1e200, kNan}) {
    EXPECT_EQ(MakeBeamFrame({x, 0, 0}, {0, 0, 1}, 1), BeamFrame()) << x;
  }
}

TEST(BeamFrame, UpReferenceTurnsOnlyForTheVertical) {
  EXPECT_EQ(BeamUpReference({0, 0, -2}), (Vector3D{0, -1, 0}));
  EXPECT_EQ(BeamUpReference({1e-7, 0, 1}), (Vector3D{0, 1, 0}));
  EXPECT_EQ(BeamUpReference({1e-5, 0, 1}), (Vector3D{0, 0, 1}));
  EXPECT_EQ(BeamUpReference({}), (Vector3D{0, 1, 0}));
}

TEST(BeamFrame, BankComesBackFromTheFrame) {
  for (const Vector3D& direction : AllAround()) {
    // The bank is measured from this reference, so making the frame and reading it back must use
    // the same one.
    const Vector3D level = BeamUpReference(direction);
    for (const double bank : {-3.0, -0.5, 0.0, 1.0, 3.0}) {
      EXPECT_NEAR(BankAngleFromFrame(MakeBeamFrame(direction, level, bank), level), bank, 1e-9);
    }
    // Angles come back within half a turn of zero: 3.5 returns as about -2.783.
    EXPECT_NEAR(BankAngleFromFrame(MakeBeamFrame(direction, level, 3.5), level), 3.5 - 2 * kPi,
                1e-9);
  }
}

TEST(BeamFrame, BodyTurnsOntoTheBeam) {
  const BeamFrame target = MakeBeamFrame({1, 2, -0.5}, {0, 0, 1}, 0.4);
  for (const Vector3D& body : AllAround()) {
    const Matrix4x4 rotation = AimBodyRotation({1, 2, -0.5}, {0, 0, 1}, body, 0.4);
    // The body's own forward, right and up must each land on the matching target vector. Checking
    // forward alone would leave the roll about the beam open.
    const BeamFrame own = BodyBeamFrame(body);
    EXPECT_TRUE(Near(rotation.TransformVector(Vector3D::Normalized(body)), target.forward));
    EXPECT_TRUE(Near(rotation.TransformVector(own.right), target.right));
    EXPECT_TRUE(Near(rotation.TransformVector(own.up), target.up));
    EXPECT_EQ(rotation.Translation(), Vector3D());
  }
}

TEST(ResolveAimUp, FirstAimOfAState) {
  const struct {
    Vector3D aim;
    AimState before;
    Vector3D up, edge;
  } cases[] = {
      {{0, -1, 0}, {}, {0, 0, 1}, {-1, 0, 0}},
      {{0, -1, 0}, {.inverted = true}, {0, 0, -1}, {1, 0, 0}},
      {{0, 0, 1}, {}, {1, 0, 0}, {0, 1, 0}},
      {{0, 0, 0}, {}, {0, 0, 1}, {1, 0, 0}},
      {{0, kNan, 0}, {}, {0, 0, 1}, {1, 0, 0}},
  };
  // The state's edge is the right vector belonging to the returned up, and starting inverted flips
  // both. Even an aim of zero or NaN makes a fresh state valid, with up at +Z and edge at +X.
  for (const auto& [aim, before, up, edge] : cases) {
    AimState state = before;
    EXPECT_TRUE(Near(ResolveAimUp(aim, state), up));
    EXPECT_TRUE(Near(state.edge, edge));
    EXPECT_TRUE(state.valid);
  }
}

// Angles are in degrees. The right vector starts at +X and turns by a fraction of the sweep (the
// rotation of the level right vector), which continues past 180 degrees.
TEST(ResolveAimUp, RightVectorFollowsTheSweepAwayFromTheVertical) {
  const struct {
    double from_vertical, heading, sweep_before, sweep, turn;
    bool inverted;
  } cases[] = {
      {10, 60, 300, -30, 0, false},   {10, -60, 300, 30, 0, true}, {25, 180, 0, 90, 14.0625, false},
      {30, -80, 172, 190, 95, false}, {60, 90, 100, 0, 0, false},
  };
  constexpr double kDegree = kPi / 180;
  // The level right vector lies 90 degrees behind the heading. In the fourth row, heading -80
  // gives -170, which continues from 172 as 190; at 30 degrees from the vertical half of it
  // applies, so the turn is 95. In the second row, heading -60 gives -150, which is flipped to 30
  // and sets inverted. At 10 degrees from the vertical the right vector does not turn at all, and
  // the earlier sweep of 300 is not continued.
  for (const auto& c : cases) {
    const double tilt = c.from_vertical * kDegree, heading = c.heading * kDegree;
    const Vector3D aim = {std::sin(tilt) * std::cos(heading), std::sin(tilt) * std::sin(heading),
                          std::cos(tilt)};
    AimState state = {.edge = {1, 0, 0}, .sweep = c.sweep_before * kDegree, .valid = true};
    const Vector3D right = {std::cos(c.turn * kDegree), std::sin(c.turn * kDegree), 0};
    // The right vector is horizontal and need not be perpendicular to the aim, so the cross
    // product has to be normalized.
    EXPECT_TRUE(Near(ResolveAimUp(aim, state), Vector3D::Normalized(Cross(right, aim))));
    EXPECT_NEAR(state.sweep, c.sweep * kDegree, 1e-9) << c.from_vertical << ' ' << c.heading;
    EXPECT_EQ(state.inverted, c.inverted);
  }
}

// The aim tilts over the zenith or the nadir, passing exactly through it or close by.
TEST(ResolveAimUp, PictureDoesNotSpinOverTheVertical) {
  for (const double side : {1.0, -1.0}) {
    for (const double off : {0.0, 1e-10, 0.01, 0.2}) {
      // One state lives through the whole movement, since the smoothness comes from what it
      // remembers.
      AimState state;
      Vector3D last = {0, 0, 1};
      for (double tilt = 0; tilt <= kPi; tilt += 0.002) {
        const Vector3D aim = {off, -std::cos(tilt), side * std::sin(tilt)};
        const Vector3D up = ResolveAimUp(aim, state);
        EXPECT_NEAR(Length(up), 1, 1e-12);
        EXPECT_NEAR(Dot(up, aim), 0, 1e-9);
        // Each step tilts the aim by 0.002, so up may move at most 15 times as far. A sudden flip
        // would move it by up to 2.
        ASSERT_LT(Length(up - last), 0.03) << side << " " << off << " " << tilt;
        last = up;
      }
      // Past the vertical the picture stays upside down, with up near -Z, instead of turning
      // upright again.
      EXPECT_TRUE(state.inverted);
      EXPECT_LT(last.z, -0.9);
    }
  }
}

TEST(ResolveAimUp, AimWithoutALengthLeavesTheMemoryAlone) {
  AimState state;
  ResolveAimUp({0.1, 0.1, 1}, state);
  const AimState before = state;
  // The square of 1e-200 underflows to zero, so this aim counts as having no length, although it
  // is not zero.
  for (const Vector3D& aim : {Vector3D{}, Vector3D{1e-200, 0, 0}, Vector3D{kNan, 0, 1}}) {
    EXPECT_EQ(ResolveAimUp(aim, state), (Vector3D{0, 0, 1}));
    EXPECT_EQ(state, before);
  }
}

}  // namespace
}  // namespace kavel
