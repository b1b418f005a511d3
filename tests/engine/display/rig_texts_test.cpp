/*
 * Checks the sentences that describe a group of stacked or tiled machines, from plain settings and
 * totals to the full wording. The stack-limit sentence begins with a space because the layout text
 * appends it to its first sentence. Light and load texts are fed by totals computed first, so
 * those tests cover the arithmetic as well as the wording.
 */
#include "engine/display/rig_texts.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(RigTexts, SayHowManyMachinesMayBeStacked) {
  // A frame in use replaces the model's own limit, and a custom frame replaces both. A limit of 0
  // counts as not published, so the third case has a sentence of its own, and a single known frame
  // limit is named alone.
  const std::pair<RigSettings, const char*> cases[] = {
      {{.model_stack_limit = 0}, " The datasheet gives no stack limit."},
      {{.model_stack_limit = 1}, " Model max 1 without frame."},
      {{.frame_in_use = true}, " The frame's stack limit is not published."},
      {{.frame_in_use = true, .frame_hung_limit = 2}, " The frame takes 2 hung."},
      {{.frame_in_use = true, .frame_table_limit = 3, .frame_hung_limit = 2},
       " The frame takes 3 on a table, 2 hung."},
      {{.frame_in_use = true, .custom_frame = true}, " A custom frame has no stack limit."}};
  for (const auto& [frame, text] : cases) EXPECT_EQ(StackLimitText(frame), text);
}

TEST(RigTexts, DescribeTheLayoutAndTheReachOfTheLenses) {
  // Without tiling the layout's failure to fit is ignored.
  EXPECT_EQ(RigLayoutText({}, {.fits = false}), "Stacking off -- one machine.");
  EXPECT_EQ(RigLayoutText({.tiled = true, .rows = 3, .vertical_pitch = 45}, {}),
            "3 machines piled up, 0.45 m apart (body height). The datasheet gives no stack limit. "
            "No image circle is published for this model, so the shifts below are what each slot "
            "DEMANDS -- how much of it the lens can actually reach is unknown.");
  // With an image circle known, the sentence about unknown reach drops out, and the failed fit
  // adds the warning. The pitch is given in centimetres: 80 reads as 0.80 m.
  EXPECT_EQ(RigLayoutText({.tiled = true, .columns = 2, .horizontal_pitch = 80},
                          {.fits = false, .has_image_circle = true, .gap_held = true}),
            "2 machines side by side, 0.80 m across. The datasheet gives no stack limit. LENS "
            "SHIFT CANNOT SPAN THIS FRAME -- the machines stay parallel, so their images do not "
            "land on the same rectangle.");
}

TEST(RigTexts, AddUpLightAndLoad) {
  // 3 x 1000 lm gives 3000, of which 80 % or 2400 remain, and 3 x 500 W gives 1500. The weight is
  // unset, so the load text leaves it out.
  const RigLoadTotals rig = StackRigTotals(3, {.lumens = 1000, .power_w = 500, .loss_percent = 20});
  EXPECT_EQ(RigLightText(rig, 1000, 1.5),
            "3 x 1000 lm = 3000 lm, less 20.0 % in the lens at TR 1.500 = 2400 lm on screen. Black "
            "level adds up too.");
  EXPECT_EQ(RigLoadText(rig), "1500 W at 220 V in the frame.");
  EXPECT_EQ(RigLightText(StackRigTotals(1, {.lumens = 1000}), 1000, 1),
            "1000 lm on screen (rated output).");
  EXPECT_EQ(RigLightText({}, 0, 1), "This model's output is not published.");
  EXPECT_EQ(RigLoadText({}), "Weight and power draw are not published for this model.");
}

TEST(RigTexts, ListEightMachinesAtMost) {
  RigSettings rig{.tiled = true, .columns = 8};
  const RigPicture picture{.width = 400, .matrix_width = 2000, .matrix_height = 1000};
  std::vector<StackUnitShift> units(8);
  // Shifts are fractions of the picture's width but print relative to half of each side. With a
  // height of 200, 0.1 x 400 = 40 is 20 % of 200 across and 40 % of 100 upwards. The miss is
  // hypot(0.03, 0.04) x 400 = 20 cm.
  units[7] = {.column = 7, .shift_h = -0.1, .shift_v = 0.1, .residual_h = 0.03, .residual_v = 0.04};
  EXPECT_EQ(RigUnitLines(rig, units, picture, 8).at(7),
            "col 8            H -20.00 %  V +40.00 %  lens runs out -- lands 20.0 cm off");
  rig.columns = 9;
  // The closing line uses up one of the eight, so seven machines are listed and 9 - 7 = 2 remain.
  EXPECT_EQ(RigUnitLines(rig, units, picture, 8).at(7),
            "... and 2 more machines -- see the report for the whole rig.");
}

}  // namespace
}  // namespace kavel
