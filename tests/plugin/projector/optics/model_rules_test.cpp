/*
 * Checks the rules that bring a projector's container into range, on catalogue models and on a
 * custom projector built by a helper. Each test writes values, applies the record or the migration
 * to the container in place, and reads the same container back.
 */
#include "plugin/projector/optics/model_rules.h"

#include "plugin/projector/parameters/custom_fields.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

using ModelRules = SmallCatalogue;

// Its body is 80 x 40.
host::BaseContainer CustomProjector() {
  host::BaseContainer data;
  Set(data, PROJECTOR_KIND, ProjectorKind::kCustom);
  WriteCustomFields(data, CustomProjectorFields(), true);
  Set(data, PROJECTOR_THROW_RATIO, 1);
  StoreShift(data, {});
  return data;
}

TEST_F(ModelRules, FitACustomLensOnItsBody) {
  host::BaseContainer data = CustomProjector();
  Set(data, CUSTOM_LENS_TYPE, kLensBent180);
  Set(data, CUSTOM_LENS_DIAMETER, 60);
  Set(data, CUSTOM_LENS_L2, 40);
  Set(data, CUSTOM_LENS_OFFSET_X, -35);
  Set(data, CUSTOM_LENS_OFFSET_Y, 5);
  Set(data, CUSTOM_SHIFT_RIGHT, 0.5);
  StoreShift(data, {3, 0});
  ApplyProjectorRecord(data, nullptr);
  // The lens may be no larger than the body's shorter side, so 60 becomes 40. That leaves (80 -
  // 40) / 2 = 20 sideways and nothing upwards for the offsets.
  EXPECT_DOUBLE_EQ(Get(data, CUSTOM_LENS_DIAMETER), 40);
  EXPECT_DOUBLE_EQ(Get(data, CUSTOM_LENS_OFFSET_X), -20);
  EXPECT_DOUBLE_EQ(Get(data, CUSTOM_LENS_OFFSET_Y), 0);
  EXPECT_DOUBLE_EQ(Get(data, CUSTOM_LENS_L2), 40.1);
  // A travel of 0.5 to the right allows a stored shift of half that, 0.25.
  EXPECT_EQ(StoredShift(data), (Point2{0.25, 0}));
}

TEST_F(ModelRules, LeaveWhatFitsWithoutRounding) {
  host::BaseContainer data = CustomProjector();
  Set(data, CUSTOM_LENS_DIAMETER, 7);  // 7 / 100 * 100 is not 7
  const host::BaseContainer before = data;
  ApplyProjectorRecord(data, nullptr);
  EXPECT_EQ(data, before);
}

TEST_F(ModelRules, HoldTheRatioOfALockedLensAndTheShiftOfAKnownOne) {
  const struct {
    std::int32_t model;
    bool locked;
    double ratio, held_ratio, held_shift;
  } cases[] = {{kModel, true, 0, 2, 1},
               {kModel, true, 9, 3, 1},
               {kModel, false, 9, 9, 1},
               {kModelWithoutLenses, true, 9, 9, 4},
               {99, true, 9, 9, 4}};
  for (const auto& c : cases) {
    host::BaseContainer data;
    Set(data, PROJECTOR_MODEL, c.model);
    Set(data, PROJECTOR_LENS_LOCKED, c.locked);
    Set(data, PROJECTOR_THROW_RATIO, c.ratio);
    StoreShift(data, {4, -4});
    ApplyProjectorRecord(data, nullptr);
    EXPECT_EQ(Get(data, PROJECTOR_THROW_RATIO), c.held_ratio) << &c - cases;
    EXPECT_EQ(StoredShift(data), (Point2{c.held_shift, -c.held_shift})) << &c - cases;
  }
}

TEST_F(ModelRules, ConvertTheShiftOfOlderDocumentsOnce) {
  host::BaseContainer data = CustomProjector();
  Set(data, LEGACY_SHIFT_H, 0);
  Set(data, CUSTOM_SHIFT_UP, 50);
  Set(data, CUSTOM_SHIFT_DOWN, -1);
  Set(data, CUSTOM_SHIFT_LEFT, 0.25);
  StoreShift(data, {0.1, 0.4});
  // The travel is doubled and held between 0 and 1, and the vertical shift becomes 0.4 * 0.5625 =
  // 0.225. Converting again in the second pass would turn 0.25, now 0.5, into 1.
  for (int pass = 0; pass < 2; ++pass) {
    MigrateLegacyShiftTravel(data);
    EXPECT_EQ(Get(data, CUSTOM_SHIFT_UP), 1);
    EXPECT_EQ(Get(data, CUSTOM_SHIFT_DOWN), 0);
    EXPECT_EQ(Get(data, CUSTOM_SHIFT_LEFT), 0.5);
    EXPECT_EQ(StoredShift(data), (Point2{0.1, 0.4 * 0.5625}));
  }
}

}  // namespace
}  // namespace kavel
