/*
 * Checks what the parameters of a custom projector mean outside the object. Shifts become parts of
 * the image width, lengths go from centimetres in the object to metres in fields and presets and
 * back, and the frame can be switched on by a choice or by a legacy switch. The tests fill a
 * container, convert it one way and compare the result with exact numbers.
 */
#include "plugin/projector/parameters/custom_fields.h"

#include <gtest/gtest.h>

#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

TEST(CustomShiftTravel, IsMeasuredInImageWidths) {
  const struct {
    std::int32_t width, height;
    double up, down, left, right;
    ShiftTravel travel;
  } cases[] = {
      {1920, 1080, 50, 50, 50, 50, {0.140625, 0.140625, 0.25, 0.25, 0.5625}},
      {0, -3, 10, 10.5, 0.25, -3, {5, 0.0525, 0.125, 0, 1}},
  };
  // In the first row, 50 counts as a percentage and is halved to 0.25, and the vertical travel is
  // scaled by the aspect: 0.25 * 1080 / 1920 = 0.140625. In the second row, 10 still counts as a
  // factor and gives 5, while 10.5 is a percentage and gives 0.0525. A negative shift becomes 0,
  // and an unusable matrix gets the aspect 1.
  for (const auto& c : cases) {
    host::BaseContainer parameters;
    Set(parameters, CUSTOM_MATRIX_WIDTH, c.width);
    Set(parameters, CUSTOM_MATRIX_HEIGHT, c.height);
    Set(parameters, CUSTOM_SHIFT_UP, c.up);
    Set(parameters, CUSTOM_SHIFT_DOWN, c.down);
    Set(parameters, CUSTOM_SHIFT_LEFT, c.left);
    Set(parameters, CUSTOM_SHIFT_RIGHT, c.right);
    const ShiftTravel travel = ReadCustomShiftTravel(parameters);
    EXPECT_DOUBLE_EQ(travel.up, c.travel.up);
    EXPECT_DOUBLE_EQ(travel.down, c.travel.down);
    EXPECT_DOUBLE_EQ(travel.left, c.travel.left);
    EXPECT_DOUBLE_EQ(travel.right, c.travel.right);
    EXPECT_DOUBLE_EQ(travel.aspect, c.travel.aspect);
  }
}

TEST(CustomFields, AreCentimetresInTheObject) {
  host::BaseContainer parameters;
  CustomProjectorFields fields;
  fields.LensL1 = 1.1;  // 110.00000000000001 when multiplied
  WriteCustomFields(parameters, fields, true);
  // With true, the product is tidied to exactly 110. With false, further down, it stays the raw
  // result of 1.1 * 100.
  EXPECT_EQ(Get(parameters, CUSTOM_LENS_L1), 110);
  EXPECT_EQ(Get(parameters, CUSTOM_SHIFT_UP), 1);
  EXPECT_FALSE(Has(parameters, PROJECTOR_FRAME_CHOICE));
  // No lens shape has this number, so 0 is written instead.
  fields.LensType = 5;
  WriteCustomFields(parameters, fields, false);
  EXPECT_EQ(Get(parameters, CUSTOM_LENS_L1), 1.1 * 100);
  EXPECT_EQ(Get(parameters, CUSTOM_LENS_TYPE), 0);
}

TEST(CustomFields, GiveAndTakePresets) {
  host::BaseContainer parameters;
  WriteCustomFields(parameters, {}, true);
  Set(parameters, CUSTOM_BODY_WIDTH, 0.0);
  Set(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME, true);
  const CustomProjectorPreset preset = CustomProjectorPresetFromObject(parameters, "Stage");
  EXPECT_EQ(preset.Name, "Stage");
  // A width of 0 is unusable, so the preset gets 0.8 metres. The size vector below gets the
  // matching 80 centimetres.
  EXPECT_EQ(preset.BodyWidth, 0.8);
  EXPECT_EQ(preset.ShiftUp, 0.5);
  EXPECT_EQ(preset.ShiftLeft, 0.25);
  EXPECT_TRUE(preset.FrameEnabled);
  SyncCustomBodySize(parameters);
  EXPECT_EQ(Get(parameters, CUSTOM_BODY_SIZE), host::Vector(80, 40, 110));

  // The legacy switch must not bring the frame back.
  for (const bool framed : {false, true}) {
    ApplyCustomProjectorPreset(parameters, {.BodyWidth = 0.5, .FrameEnabled = framed});
    EXPECT_EQ(ReadCustomProjectorFields(parameters).FrameEnabled, framed);
    EXPECT_FALSE(Get(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME));
    EXPECT_EQ(Get(parameters, CUSTOM_BODY_SIZE).x, 50);
  }
  // The last round left the frame on. A choice other than the custom frame must switch it off.
  Set(parameters, PROJECTOR_FRAME_CHOICE, 1005);
  EXPECT_FALSE(ReadCustomProjectorFields(parameters).FrameEnabled);
}

}  // namespace
}  // namespace kavel
