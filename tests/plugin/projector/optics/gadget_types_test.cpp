/*
 * Checks which fields of the gadget records last and which count. Records are saved and loaded
 * through the host's custom values, where a helper can replace the stored level, and pairs of
 * values that differ in one field are compared.
 */
#include "plugin/projector/parameters/gadget_types.h"

#include "tests/support/projector_scene.h"

namespace kavel {
namespace {

using GadgetTypes = ProjectorScene;

template <class Record>
Record SavedAndLoaded(const GadgetParam<Record>& param, const Record& record,
                      std::optional<std::int32_t> level = {}) {
  host::CustomValue::Stored stored;
  EXPECT_TRUE(host::CustomValue::CopyOf(param.type.id, &record)->Save(stored));
  // The level can be replaced between saving and loading. At level 0 the third number of the info
  // sheet comes back as 0, and at -1 the whole record falls back to its defaults.
  stored.level = level.value_or(stored.level);
  const host::GeData loaded(host::CustomValue::Load(stored));
  return *host::GetCustomData(loaded, param.type);
}

TEST_F(GadgetTypes, StoreOnlyWhatTheOpticsUpdateDoesNotRestore) {
  EXPECT_EQ(SavedAndLoaded(PROJECTOR_INFO_SHEET, {1, 2, 3}), (InfoSheetData{1, 2, 3}));
  EXPECT_EQ(SavedAndLoaded(PROJECTOR_INFO_SHEET, {1, 2, 3}, 0), (InfoSheetData{1, 2, 0}));
  EXPECT_EQ(SavedAndLoaded(PROJECTOR_INFO_SHEET, {1, 2, 3}, -1), InfoSheetData());
  // Of the nine numbers after the mode, the first four come back and the others take their
  // defaults.
  EXPECT_EQ(SavedAndLoaded(PROJECTOR_CALC_BLOCK, {CalcMode::kLux, 1, 2, 3, 4, 5, 6, 7, 8, 9}),
            (CalcBlockData{CalcMode::kLux, 1, 2, 3, 4}));
  EXPECT_EQ(SavedAndLoaded(PROJECTOR_TR_SCALE, {.tr = 3, .axis_max = 9, .lens_name = "L"}),
            TrScaleData{.tr = 3});
}

TEST_F(GadgetTypes, CompareEveryFieldInUse) {
  const auto block = [](double height) {
    return host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, {.sh_cm = height});
  };
  EXPECT_TRUE(block(1) == block(1));
  EXPECT_FALSE(block(1) == block(2));

  // The inputs of the other modes are shown nowhere, and may be those of an earlier build.
  const auto asked = [](CalcMode mode, double pixel) {
    return host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, {.mode = mode, .pixel_in_mm = pixel});
  };
  EXPECT_FALSE(asked(CalcMode::kPixel, 1) == asked(CalcMode::kPixel, 2));
  EXPECT_TRUE(asked(CalcMode::kWidth, 1) == asked(CalcMode::kWidth, 2));

  const auto scale = [](std::int32_t count, bool second_active) {
    TrScaleData record{.count = count};
    // The second band lies beyond a count of 1 and is ignored there. With the larger count the
    // same difference must be noticed.
    record.bands[1].active = second_active;
    return host::MakeCustomData(PROJECTOR_TR_SCALE.type, record);
  };
  EXPECT_TRUE(scale(1, true) == scale(1, false));
  EXPECT_FALSE(scale(1000, true) == scale(1000, false));
}

}  // namespace
}  // namespace kavel
