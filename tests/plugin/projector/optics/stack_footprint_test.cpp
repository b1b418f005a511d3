/*
 * Checks how a stack's common picture is split into a lens shift for each machine, and how
 * pictures are turned into corners in the host's axes.
 */
#include "plugin/projector/optics/stack_footprint.h"

#include <gtest/gtest.h>

#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

TEST(StackFootprint, GivesEachMachineTheShiftThatItCanReach) {
  const ProjectorSettings record{
      .FromDatabase = true,
      .ImageCirclePoints = {{-1, -0.75}, {1, -0.75}, {1, 0.75}, {-1, 0.75}},
      .Aspect = 0.5};
  host::BaseContainer data;
  StoreShift(data, {0, 0.4});
  RigSettings rig{.tiled = true, .rows = 2, .vertical_pitch = 100};

  const auto units = FitStackFootprint(data, &record, rig, false, 200);
  ASSERT_EQ(units.size(), 2u);
  // The lower machine sits 50 below the centre, which is 50 / 200 = 0.25 widths, so it needs 0.4 +
  // 0.25 = 0.65. The region reaches 0.75 and half the picture takes 0.25, which allows 0.5 and
  // leaves 0.15. The upper one needs 0.4 - 0.25 = 0.15.
  EXPECT_EQ(units[0].offset, host::Vector(0, -50, 0));
  EXPECT_NEAR(units[0].shift.y, 0.5, 1e-5);
  EXPECT_NEAR(units[0].residual.y, 0.15, 1e-5);
  EXPECT_EQ(units[1].row, 1);
  EXPECT_NEAR(units[1].shift.y, 0.15, 1e-12);
  EXPECT_EQ(units[1].residual, Point2());

  rig.rows = 1;
  EXPECT_TRUE(FitStackFootprint(data, &record, rig, true, 200).empty());
}

TEST(StackFootprint, MirrorsPicturesIntoTheHostsAxes) {
  const HostCorners shared = HostRectCorners({1, 0, 2, 1, 5});
  EXPECT_EQ(shared, (HostCorners{{{-3, 1, -5}, {1, 1, -5}, {1, -1, -5}, {-3, -1, -5}}}));

  // Shifted right by a quarter of its width of 4, which is towards -x here.
  const ProjectionParams params{.throw_ratio = 1.25, .aspect = 0.5, .shift_h = 0.25};
  EXPECT_EQ(StackUnitCone({10, 0, 0}, shared, false, params, 5), shared);
  // Its own picture is 5 / 1.25 = 4 wide and centred on 10 - 1 = 9.
  EXPECT_EQ(StackUnitCone({10, 0, 0}, shared, true, params, 5),
            (HostCorners{{{11, 1, -5}, {7, 1, -5}, {7, -1, -5}, {11, -1, -5}}}));
}

}  // namespace
}  // namespace kavel
