/*
 * Checks how a stack of machines is described before any lens is considered: which catalogue item
 * a choice id means, how many machines a grid holds and where they stand, which source sets the
 * pitch, and what the rig adds up to. One catalogue model with distinct values serves as the
 * starting point for the pitch cases, so a wrong source shows up as a wrong number. Missing, zero
 * and NaN inputs are expected to fall back instead of failing.
 */
#include "engine/placement/stack_rig.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/placement/box_size.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

constexpr std::int32_t kHuge = std::numeric_limits<std::int32_t>::max();

void ExpectPoint(Point2 got, Point2 expected) {
  EXPECT_NEAR(got.x, expected.x, 1e-12);
  EXPECT_NEAR(got.y, expected.y, 1e-12);
}

TEST(ChoiceIds, OnlyCatalogueItemsSelectAnId) {
  // Catalogue items start above 1000: choice 1007 means id 7. Values up to 1000 select no item.
  for (const std::int32_t fixed : {-1007, 0, 1, 1000}) EXPECT_EQ(DatabaseIdFromChoiceId(fixed), 0);
  EXPECT_EQ(DatabaseIdFromChoiceId(ChoiceIdFromDatabaseId(1)), 1);
  // Adding the 1000 to kHuge would overflow, so such an id ends up as no selection.
  EXPECT_EQ(DatabaseIdFromChoiceId(ChoiceIdFromDatabaseId(kHuge)), 0);
  EXPECT_TRUE(ChoiceSelectsDatabaseId(1007, 7));
  EXPECT_FALSE(ChoiceSelectsDatabaseId(1007, 0));
  // 1000 less 1000 is 0, but 0 means no item and must not match itself.
  EXPECT_FALSE(ChoiceSelectsDatabaseId(1000, 0));
}

TEST(StackGrid, CountsOriginsAndAnchors) {
  struct Case {
    StackGrid grid;
    std::int32_t machines;
    Point2 origin, bottom, middle, top;
  };
  // The origin is half the stack's height: (4 - 1) * 2 / 2 = 3. With four rows the middle anchor
  // takes the upper of the two central machines, at height 4. With four columns no machine stands
  // on the centre line, hence the x of 1.5, half a cross pitch. A product of counts too large for
  // the type stops at kHuge.
  const Case cases[] = {
      {{true, 1, 1, 2, 3}, 1, {}, {}, {}, {}},
      {{false, 3, 2, 2, 3}, 1, {}, {}, {}, {}},
      {{true, 3, 1, 2, 3}, 3, {0, 2}, {0, 0}, {0, 2}, {0, 4}},
      {{true, 4, 4, 2, 3}, 16, {0, 3}, {1.5, 0}, {1.5, 4}, {1.5, 6}},
      {{true, 1, 3, 2, 3}, 3, {0, 0}, {0, 0}, {0, 0}, {0, 0}},
      {{true, kHuge, kHuge, 0, 0}, kHuge, {}, {}, {}, {}},
  };
  for (const Case& c : cases) {
    // The long long factor keeps kHuge * 100 from overflowing.
    SCOPED_TRACE(c.grid.units * 100ll + c.grid.units_cross);
    EXPECT_EQ(StackUnitCount(c.grid), c.machines);
    EXPECT_EQ(TilingEnabled(c.grid), c.machines > 1);
    ExpectPoint(StackOriginFromAnchor(c.grid), c.origin);
    ExpectPoint(StackAnchorOffset(c.grid, kAnchorBottom), c.bottom);
    ExpectPoint(StackAnchorOffset(c.grid, kAnchorMiddle), c.middle);
    ExpectPoint(StackAnchorOffset(c.grid, kAnchorTop), c.top);
  }
  // The switch is not looked at here, and a count of 0 is taken as 1.
  EXPECT_EQ(GridUnitCount({false, 0, 3, 2, 3}), 3);
  // Row 0 is the lowest, half a pitch below the centre; column 1 of two is half a pitch to the
  // right.
  ExpectPoint(TileOffset({true, 2, 1, 100, 0}, 0, 0), {0, -50});
  ExpectPoint(TileOffset({true, 1, 2, 0, 100}, 0, 1), {50, 0});
}

// Three by two machines with a usable datasheet, a catalogue frame and custom frame sizes. No
// frame is chosen yet, so the datasheet wins until a case changes something.
StackRigInputs CatalogueModel() {
  StackRigInputs inputs;
  inputs.enabled = true;
  inputs.units = 3;
  inputs.units_cross = 2;
  inputs.has_database = true;
  inputs.datasheet_pitch_m = 0.45;
  inputs.datasheet_max = 4;
  inputs.body_h_m = 0.3;
  inputs.body_w_m = 0.5;
  inputs.extra_gap_cross_m = 0.1;
  inputs.db_frame_accessory_id = 7;
  inputs.db_frame_pitch_m = 0.55;
  inputs.db_frame_has_mesh = true;
  inputs.db_frame_w_m = 0.7;
  inputs.db_frame_h_m = 0.6;
  inputs.db_frame_max_table = 3;
  inputs.db_frame_max_ceiling = 2;
  inputs.custom_frame_w_m = 0.8;
  inputs.custom_frame_h_m = 0.65;
  return inputs;
}

struct PitchCase {
  const char* name;
  // A plain function pointer, so the lambdas cannot capture; each one edits a fresh copy of the
  // inputs.
  void (*change)(StackRigInputs&);
  const char* source;
  double pitch;
  double cross_pitch;
  std::int32_t model_max;
  std::int32_t frame_max_table;
};

TEST(StackRig, PitchComesFromTheFirstThatKnowsIt) {
  using In = StackRigInputs;
  // The cross pitch is the width of the chosen frame, or else of the body, plus the gap of 0.1:
  // 0.5 + 0.1 = 0.6, 0.7 + 0.1 = 0.8, 0.8 + 0.1 = 0.9. Choosing the model's own frame or a custom
  // one clears the datasheet's maximum, while frame 1008 does not belong to the model and changes
  // nothing.
  const PitchCase cases[] = {
      {"datasheet", [](In&) {}, "DATASHEET", 0.45, 0.6, 4, -1},
      {"own catalogue frame", [](In& in) { in.frame_choice_id = 1007; }, "FRAME", 0.55, 0.8, 0, 3},
      {"foreign catalogue frame", [](In& in) { in.frame_choice_id = 1008; }, "DATASHEET", 0.45, 0.6,
       4, -1},
      {"custom frame", [](In& in) { in.frame_choice_id = 1; }, "CUSTOM_FRAME", 0.65, 0.9, 0, -1},
      {"custom frame below the floor",
       [](In& in) {
         in.frame_choice_id = 1;
         // Too small to set the pitch, which falls back to the datasheet, but the frame still sets
         // the cross pitch and clears the maximum.
         in.custom_frame_h_m = 0.008;
       },
       "DATASHEET", 0.45, 0.9, 0, -1},
      {"custom frame at the floor",
       [](In& in) {
         in.frame_choice_id = 1;
         // The floor itself is a valid pitch, so the comparison has to include it.
         in.custom_frame_h_m = 0.01;
       },
       "CUSTOM_FRAME", 0.01, 0.9, 0, -1},
      {"typed at the floor", [](In& in) { in.is_custom = true, in.typed_pitch_m = 0.01; }, "TYPED",
       0.01, 0.6, 0, -1},
      {"typed", [](In& in) { in.is_custom = true, in.typed_pitch_m = 0.4; }, "TYPED", 0.4, 0.6, 0,
       -1},
      {"typed below the floor",
       [](In& in) { in.is_custom = true, in.typed_pitch_m = 0.005, in.body_h_m = 0; },
       "BODY_HEIGHT", 0.01, 0.6, 0, -1},
      {"frame model higher than the body",
       [](In& in) { in.datasheet_pitch_m = in.db_frame_pitch_m = -1, in.frame_choice_id = 1007; },
       "BODY_HEIGHT", 0.6, 0.8, 0, 3},
      {"nothing is a number",
       [](In& in) {
         // With no usable number left, both pitches come out at the floor.
         in.datasheet_pitch_m = in.typed_pitch_m = in.body_h_m = in.body_w_m =
             in.extra_gap_cross_m = std::numeric_limits<double>::quiet_NaN();
       },
       "BODY_HEIGHT", 0.01, 0.01, 4, -1},
  };
  for (const PitchCase& c : cases) {
    SCOPED_TRACE(c.name);
    StackRigInputs inputs = CatalogueModel();
    c.change(inputs);
    const StackRig rig = ResolveStackPitch(inputs, 0.01);
    EXPECT_STREQ(PitchSourceName(rig.pitch_source), c.source);
    EXPECT_NEAR(rig.pitch, c.pitch, 1e-12);
    EXPECT_NEAR(rig.cross_pitch, c.cross_pitch, 1e-12);
    EXPECT_EQ(rig.model_max, c.model_max);
    EXPECT_EQ(rig.frame_max_table, c.frame_max_table);
    // Three by two machines in every case; the source of the pitch has no say in the light.
    EXPECT_EQ(rig.lumens_factor, 6);
  }
}

TEST(StackRig, SwitchedOffItKeepsThePitchAlone) {
  StackRigInputs inputs = CatalogueModel();
  inputs.enabled = false;
  const StackRig rig = ResolveStackPitch(inputs, 0.01);
  EXPECT_EQ(rig.pitch, 0.45);
  EXPECT_EQ(rig.pitch_source, kPitchFromDatasheet);
  // GridUnitCount ignores the switch, so the resolved rig must itself carry counts of one.
  EXPECT_EQ(GridUnitCount(rig), 1);
  EXPECT_EQ(rig.cross_pitch, 0);
  EXPECT_EQ(rig.lumens_factor, 1);
}

TEST(StackRig, Totals) {
  // A loss above 100 percent is held at 100, so no light arrives, while the rig's own output stays
  // 3 * 5000.
  const RigLoadTotals dark = StackRigTotals(3, {.lumens = 5000, .loss_percent = 150});
  EXPECT_EQ(dark.loss_percent, 100);
  EXPECT_EQ(dark.on_screen_lumens, 0);
  EXPECT_EQ(dark.rig_lumens, 15000);
  EXPECT_FALSE(dark.load_published);

  const RigLoadTotals heavy =
      StackRigTotals(3, {.lumens = 5000, .weight_kg = 20, .power_w = -1, .loss_percent = -5});
  EXPECT_EQ(heavy.loss_percent, 0);
  EXPECT_EQ(heavy.on_screen_lumens, 15000);
  EXPECT_EQ(heavy.weight_kg, 60);
  EXPECT_TRUE(heavy.load_published);
  EXPECT_FALSE(heavy.has_power);
  EXPECT_EQ(heavy.power_w, 0);
  // Zero machines are counted as one.
  EXPECT_EQ(StackRigTotals(0, {}).machines, 1);
}

TEST(BoxSize, AFrameGrowsWithItsBody) {
  // The third box scales by the ratio of the second to the first: 96 * 100 / 80 = 120.
  EXPECT_EQ(GrowBoxToMinimum({80, 40, 110}, {100, 40, 110}, {96, 48, 132}, 1),
            (Vector3D{120, 48, 132}));
  // A side of 0 has nothing to scale and becomes 1.2 * 0.4 = 0.48. In y, 0.5 * 0.001 / 0.4 falls
  // below the floor of 0.01. In z the first box is 0, so there is no ratio and 7 stays.
  const Vector3D grown = GrowBoxToMinimum({0.8, 0.4, 0}, {0.4, 0.001, 5}, {0, 0.5, 7}, 0.01);
  EXPECT_NEAR(grown.x, 0.48, 1e-12);
  EXPECT_EQ(grown.y, 0.01);
  EXPECT_EQ(grown.z, 7);
}

}  // namespace
}  // namespace kavel
