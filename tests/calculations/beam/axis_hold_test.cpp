/*
 * Checks how a projector's pose is kept when its build changes. The first tests cover the inputs:
 * the key that describes a build, the tolerance for calling two keys different, and the flags that
 * choose between moving the body, sliding the lens anchor and doing nothing. The others run the
 * two solvers on Change(), a pose whose builds before and after are equal, and mostly alter a copy
 * of it, so that the expected move follows from the alteration.
 */
#include "calculations/beam/axis_hold.h"

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

// A direction is brought to length 1, so {0, 0, 3} gives {0, 0, 1}. None, or one as short as
// 1e-11, falls back to {0, -1, 0}. The optional second argument is added to the pivot.
TEST(AxisHold, BuildKeyHasAUnitDirection) {
  const struct {
    std::optional<Vector3D> given;
    Vector3D key;
  } cases[] = {{std::nullopt, {0, -1, 0}}, {{{0, 0, 3}}, {0, 0, 1}}, {{{1e-11, 0, 0}}, {0, -1, 0}}};
  for (const auto& [given, key] : cases) {
    EXPECT_EQ(MakeAxisHoldBuildKey({1, 2, 3}, {}, given), (AxisHoldBuildKey{{1, 2, 3}, key}));
  }
  EXPECT_EQ(MakeAxisHoldBuildKey({1, 2, 3}, Vector3D{0, 0, 0.5}, {}).base_pivot,
            (Vector3D{1, 2, 3.5}));
}

TEST(AxisHold, BuildChangesWithThePivotOrTheDirection) {
  const AxisHoldBuildKey before;
  // The values on either side pin the tolerances between 0.0009 and 0.0011 for the pivot and
  // between 0.9e-5 and 1.1e-5 for the direction.
  EXPECT_FALSE(BuildKeyChanged(before, {.base_pivot = {0.0009, 0, 0}}));
  EXPECT_TRUE(BuildKeyChanged(before, {.base_pivot = {0.0011, 0, 0}}));
  EXPECT_FALSE(BuildKeyChanged(before, {.proj_dir = {0.9e-5, -1, 0}}));
  EXPECT_TRUE(BuildKeyChanged(before, {.proj_dir = {1.1e-5, -1, 0}}));
}

TEST(AxisHold, GuardsChooseThePath) {
  const AxisHoldGuards all = {true, true, true, true, true, true, true, true, true};
  const auto path = [&all](std::initializer_list<bool AxisHoldGuards::*> off) {
    AxisHoldGuards guards = all;
    for (const auto flag : off) guards.*flag = false;
    return std::string(AxisHoldPathName(ChooseAxisHold(guards)));
  };
  using G = AxisHoldGuards;
  // With every flag on, nothing is held. Sliding needs free_from_target off and a changed build;
  // moving the body needs target_handle_armed off and works without a change.
  EXPECT_EQ(path({}), "NoHold");
  EXPECT_EQ(path({&G::free_from_target}), "SlideLensAnchor");
  EXPECT_EQ(path({&G::free_from_target, &G::build_changed}), "NoHold");
  EXPECT_EQ(path({&G::free_from_target, &G::base_pivot_valid}), "NoHold");
  EXPECT_EQ(path({&G::target_handle_armed}), "MoveBody");
  EXPECT_EQ(path({&G::target_handle_armed, &G::build_changed}), "MoveBody");
  EXPECT_EQ(path({&G::target_handle_armed, &G::from_database}), "NoHold");
  EXPECT_EQ(path({&G::target_handle_armed, &G::previous_base_placed}), "NoHold");
  for (const auto needed : {&G::automatic_switch, &G::proj_base_mode, &G::previous_build}) {
    EXPECT_EQ(path({&G::target_handle_armed, needed}), "NoHold");
    EXPECT_EQ(path({&G::free_from_target, needed}), "NoHold");
  }
}

// A projector at (1, 2, 5), with its base 0.4 above and 0.3 behind the lens, aimed along +X.
AxisHoldChange Change() {
  // The build direction -y is aimed at world +X, so the pivot {0, 0.3, 0.4} becomes {-0.3, 0, 0.4}
  // in the world. The base minus that is the lens: {0.7 + 0.3, 2, 5.4 - 0.4} = {1, 2, 5}.
  const AxisHoldBuildKey build = {.base_pivot = {0, 0.3, 0.4}, .proj_dir = {0, -1, 0}};
  return {.aim = MakeBeamFrame({1, 0, 0}, {0, 0, 1}, 0),
          .before = build,
          .after = build,
          .base_world = {0.7, 2, 5.4}};
}

TEST(SolveHoldAxisPose, SameBuildStaysWhereItIs) {
  const HoldAxisPose pose = SolveHoldAxisPose(Change());
  EXPECT_TRUE(Near(pose.lens_world, {1, 2, 5}));
  EXPECT_TRUE(Near(pose.base_world, {0.7, 2, 5.4}));
  EXPECT_TRUE(Near(pose.axis_dir, {1, 0, 0}));
  EXPECT_TRUE(Near(pose.body_rotation.TransformVector({0, -1, 0}), {1, 0, 0}));
  EXPECT_TRUE(pose.converged);
}

TEST(SolveHoldAxisPose, NewBuildKeepsItsLensOnTheAxis) {
  AxisHoldChange change = Change();
  change.after = {.base_pivot = {0.1, 0.5, 0.6}, .proj_dir = {0, 0, 1}};
  const HoldAxisPose pose = SolveHoldAxisPose(change);
  // x is left out, since the lens may slide along its axis but not leave it.
  EXPECT_TRUE(NearAll({pose.lens_world.y, pose.lens_world.z}, {2, 5}));
  EXPECT_TRUE(Near(pose.body_rotation.TransformVector({0, 0, 1}), {1, 0, 0}));
  // The base moves only across the axis.
  EXPECT_NEAR(pose.base_world.x, 0.7, 1e-9);
  EXPECT_TRUE(Near(pose.base_world - pose.lens_world,
                   pose.body_rotation.TransformVector(change.after.base_pivot)));
}

TEST(SolveHoldAxisPose, AimsAtItsTargetAgain) {
  AxisHoldChange change = Change();
  change.after = {.base_pivot = {0.1, 0.5, 0.6}, .proj_dir = {0, 0, 1}};
  change.target = Vector3D{9, 2.5, 4};
  // With 0 as the second argument the old aim stays and the target is not met.
  const HoldAxisPose unturned = SolveHoldAxisPose(change, 0);
  EXPECT_FALSE(unturned.converged);
  EXPECT_TRUE(Near(unturned.body_rotation.TransformVector({0, 0, 1}), {1, 0, 0}));

  const HoldAxisPose pose = SolveHoldAxisPose(change);
  EXPECT_TRUE(pose.converged);
  EXPECT_TRUE(NearAll({pose.lens_world.y, pose.lens_world.z}, {2, 5}));
  EXPECT_TRUE(Near(pose.body_rotation.TransformVector({0, 0, 1}),
                   Vector3D::Normalized(*change.target - pose.lens_world), 1e-4));

  change.after = change.before;
  // The target is 0.9e-5 from the lens, too near to give a direction, so the old aim stays and
  // counts as converged.
  change.target = Vector3D{1, 2, 5 + 0.9e-5};
  const HoldAxisPose there = SolveHoldAxisPose(change);
  EXPECT_TRUE(there.converged);
  EXPECT_TRUE(Near(there.body_rotation.TransformVector({0, -1, 0}), {1, 0, 0}));
}

TEST(SolveHoldAxisPose, DirectionsWithoutALengthAreSurvived) {
  AxisHoldChange change = Change();
  change.before.proj_dir = change.after.proj_dir = {};
  change.target = Vector3D{9, 2, 5};
  EXPECT_TRUE(Near(SolveHoldAxisPose(change).axis_dir, {0, 1, 0}));
  change.aim = {{}, {}, {}};
  EXPECT_FALSE(SolveHoldAxisPose(change, 0).converged);
}

TEST(ProjectOntoOpticalAxis, SlidesByTheBasesMoveAlongTheAxis) {
  const AxisHoldChange change = Change();
  const LensAnchorSlide same =
      ProjectOntoOpticalAxis(change.aim, change.before, change.after, {1, 2, 5});
  EXPECT_TRUE(same.slid);
  EXPECT_EQ(same.lens_world, (Vector3D{1, 2, 5}));
  EXPECT_TRUE(NearAll({same.along, same.across_left_to_body}, {0, 0}));

  // 0.2 farther behind the lens and 0.1 higher: the lens goes 0.2 forward.
  AxisHoldBuildKey after = change.after;
  after.base_pivot = {0, 0.5, 0.5};
  const LensAnchorSlide moved = ProjectOntoOpticalAxis(change.aim, change.before, after, {1, 2, 5});
  EXPECT_TRUE(Near(moved.lens_world, {1.2, 2, 5}));
  EXPECT_TRUE(Near(moved.axis_dir, {1, 0, 0}));
  // The 0.1 across the axis is reported and not applied: the lens above keeps z = 5.
  EXPECT_TRUE(NearAll({moved.along, moved.across_left_to_body}, {0.2, 0.1}));

  after.proj_dir = {};
  const LensAnchorSlide none = ProjectOntoOpticalAxis(change.aim, change.before, after, {1, 2, 5});
  EXPECT_FALSE(none.slid);
  EXPECT_EQ(none.lens_world, (Vector3D{1, 2, 5}));
}

}  // namespace
}  // namespace kavel
