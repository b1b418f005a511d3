/*
 * Fills the container of a projector with a complete starting state. Modes, custom fields and the
 * value tables are written first and replace whatever is stored; the texts that describe the
 * projector are refreshed after that. The display switches come last and are written only where
 * absent, so a choice already stored survives.
 */
#include "plugin/projector/object/initial_values.h"

#include <utility>

#include "plugin/projector/object/display_switches.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

// Ties the value to the type of its parameter, so that a table cannot mix types.
template <class T>
using InitialValue = std::pair<Param<T>, T>;

// Stacking starts switched off, but the rows are set to 2 so that switching it on gives a stack of
// two machines at once.
constexpr InitialValue<std::int32_t> kIntegers[] = {{PROJECTOR_FRAME_CHOICE, 0},
                                                    {PROJECTOR_ACCESSORY_CHOICE, 0},
                                                    {STACK_ROWS, 2},
                                                    {STACK_COLUMNS, 1}};

// The calculation starts in distance mode, so the distance is the input and the width of 500 is a
// result that a solve may replace: at a throw ratio of 0.8, a distance of 500 gives a width of
// 625.
constexpr InitialValue<double> kReals[] = {
    {PROJECTOR_THROW_RATIO, 0.8},  {PROJECTOR_WIDTH, 500},    {COMPUTED_WIDTH_REQUEST, 500},
    {PROJECTOR_DISTANCE, 500},     {PROJECTOR_PIXEL_SIZE, 0}, {PROJECTOR_LUX, 0},
    {PROJECTOR_SHIFT_H, 0},        {PROJECTOR_SHIFT_V, 0},    {PROJECTOR_BANK, 0},
    {PROJECTOR_SLIDE_STRENGTH, 1}, {STACK_TYPED_PITCH, 0},    {STACK_GAP, 0}};

constexpr InitialValue<bool> kSwitches[] = {{STACK_ENABLED, false},
                                            {STACK_SHOW_OUTLINE, true},
                                            {PROJECTOR_LENS_LOCKED, false},
                                            {PROJECTOR_FORMULA_RANGE, true},
                                            {PROJECTOR_QUAD_PIXEL, false},
                                            {PROJECTOR_FREE_FROM_TARGET, false},
                                            {PROJECTOR_LEGACY_CUSTOM_FRAME, false}};

constexpr Param<host::String> kSummaryTexts[] = {
    SUMMARY_MATRIX, SUMMARY_LUMENS,   SUMMARY_RATIO_RANGE, SUMMARY_LENS_RANGE,
    SUMMARY_WIDTH,  SUMMARY_DISTANCE, SUMMARY_PIXEL_SIZE,  SUMMARY_LUX};

// What the attribute manager shows is the user's choice: a stored one stays.
constexpr InitialValue<bool> kShownWhenAbsent[] = {
    {SHOW_SPEC_SHEET, true},     {SHOW_LENS_L2, false},       {SHOW_LENS_L3, false},
    {SHOW_LENS_ROTATION, false}, {SHOW_CENTER_LENS_X, false}, {SHOW_CENTER_LENS_Y, false}};
// The display group, and none of the custom fields.
constexpr std::int32_t kInitialFieldsMask = 7;

}  // namespace

void WriteInitialValues(host::BaseObject& object) {
  host::BaseContainer& data = *object.GetDataInstance();
  Set(data, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(data, PROJECTOR_PLACEMENT_MODE, PlacementMode::kBase);
  Set(data, PROJECTOR_CALC_MODE, CalcMode::kDistance);
  Set(data, PROJECTOR_LENS_COUNT, "0");
  // Written before the tables, whose values would win for a parameter that is in both.
  WriteCustomFields(data, CustomProjectorFields(), /*round=*/true);
  for (const auto& [param, value] : kIntegers) Set(data, param, value);
  for (const auto& [param, value] : kReals) Set(data, param, value);
  for (const auto& [param, value] : kSwitches) Set(data, param, value);
  // A dash stands in for each summary until there is a result to show.
  for (const Param<host::String>& text : kSummaryTexts) Set(data, text, "-");
  WriteInitialDisplay(data);

  // These two come after the tables, so that they find the initial values in the object.
  UpdateSpecSheet(object);
  DescribeStackingRig(object);

  for (const auto& [param, value] : kShownWhenAbsent) {
    // Tests for presence, not for the value: a stored false must stay, or a spec sheet that the
    // user has hidden would open again.
    if (!Has(data, param)) Set(data, param, value);
  }
  // A stored mask of 0 is a choice as well and is kept.
  if (!Has(data, SHOW_FIELDS_MASK)) Set(data, SHOW_FIELDS_MASK, kInitialFieldsMask);
  object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
}

}  // namespace kavel
