/*
 * Rewrites stored lens lengths, throw ratio and shift so that they fit the projector, working only
 * on the container. ApplyProjectorRecord converts old shift travel first and then branches: a
 * custom projector is held to its own parameters, a catalogue one to its record, provided that the
 * record has a relation. Both branches end in HoldShiftWithinLens, which can also run alone.
 */
#include "plugin/projector/optics/model_rules.h"

#include <algorithm>

#include "engine/geometry/lens_placement.h"
#include "engine/optics/input_floors.h"
#include "engine/placement/shift_limits.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {
namespace {

constexpr double kWidthWhenUnset = 5;  // cm

// Fits in metres and reads the results back from both structs, since the lens offsets belong to
// the body.
void FitCustomLens(host::BaseContainer& data) {
  ProceduralBody body{.width = MetresOf(data, CUSTOM_BODY_WIDTH),
                      .height = MetresOf(data, CUSTOM_BODY_HEIGHT),
                      .offsetX = MetresOf(data, CUSTOM_LENS_OFFSET_X),
                      .offsetY = MetresOf(data, CUSTOM_LENS_OFFSET_Y)};
  ProceduralLensGeometry lens{.type = LensShape{Get(data, CUSTOM_LENS_TYPE)},
                              .diameter = MetresOf(data, CUSTOM_LENS_DIAMETER),
                              .l1 = MetresOf(data, CUSTOM_LENS_L1),
                              .l2 = MetresOf(data, CUSTOM_LENS_L2)};
  FitLensToBody(body, lens);

  // A length that fits is not written, so that it picks up no rounding from the conversion.
  const auto store = [&](const Param<double>& length, double fitted) {
    if (fitted != MetresOf(data, length)) Set(data, length, fitted * kHostUnitsPerMetre);
  };
  store(CUSTOM_LENS_DIAMETER, lens.diameter);
  store(CUSTOM_LENS_OFFSET_X, body.offsetX);
  store(CUSTOM_LENS_OFFSET_Y, body.offsetY);
  // Each bend stores just its own length; whatever the fitting made of the other stays out of the
  // container.
  if (lens.type == kLensBent90) store(CUSTOM_LENS_L1, lens.l1);
  if (lens.type == kLensBent180) store(CUSTOM_LENS_L2, lens.l2);
}

void ApplyCustomRules(host::BaseContainer& data) {
  NormalizeCustomThrowRangeParams(data);
  FitCustomLens(data);
  HoldShiftWithinLens(data, nullptr);
}

// Leaves the ratio of an unlocked lens alone. The range is looked up at the stored width because
// its ends may depend on it.
void ApplyCatalogueRules(host::BaseContainer& data, const ProjectorSettings& record) {
  if (Get(data, PROJECTOR_LENS_LOCKED)) {
    const double width = Get(data, PROJECTOR_WIDTH);
    const ThrowRatioRange range =
        ResolveOpticsRange(data, &record, width > 0 ? width : kWidthWhenUnset);
    Set(data, PROJECTOR_THROW_RATIO,
        ClampWithDefault(Get(data, PROJECTOR_THROW_RATIO), range.tr_min, range.tr_max));
  }
  HoldShiftWithinLens(data, &record);
}

}  // namespace

// The migration has to come first, since the custom shift zone is read from the travel that it
// converts. `used` keeps the record alive until its branch ends.
void ApplyProjectorRecord(host::BaseContainer& data, const ProjectorSettings* record) {
  MigrateLegacyShiftTravel(data);
  if (IsCustom(data)) {
    ApplyCustomRules(data);
  } else if (const auto used = RecordInUse(data, record); used != nullptr && used->HasRelation) {
    ApplyCatalogueRules(data, *used);
  }
}

void HoldShiftWithinLens(host::BaseContainer& data, const ProjectorSettings* record) {
  const Point2 shift = StoredShift(data);
  if (IsCustom(data)) {
    StoreShift(data, HoldCustomShiftInZone(ReadCustomShiftTravel(data), shift));
    return;
  }
  if (record == nullptr || !record->HasRelation) return;
  const ShiftRegion region = SlidePolygonForObject(data, record);
  // With limits of -0.5 and 0.5, a shift of 0.8 becomes 0.5. If the limits were reversed, the
  // lower one would win.
  const auto held = [&](ShiftAxis axis, double value, double low, double high) {
    // Another lens may have left a shift here, for which the other axis would give way.
    return CanShiftAlong(region, axis) ? std::max(std::min(value, high), low) : 0;
  };
  StoreShift(data, {held(ShiftAxis::kHorizontal, shift.x, record->ShiftHMin, record->ShiftHMax),
                    held(ShiftAxis::kVertical, shift.y, record->ShiftVMin, record->ShiftVMax)});
}

// Removing both old entries at the end marks the work as done; another pass would double the
// travel again. A stored 50 becomes 2 * 0.5 = 1, a stored 0.5 also becomes 1, and a negative one
// 0.
void MigrateLegacyShiftTravel(host::BaseContainer& data) {
  if (!Has(data, LEGACY_SHIFT_H) && !Has(data, LEGACY_SHIFT_V)) return;
  // The travel was in whole pictures, or above 2 in percent of one; now it is in half pictures.
  for (const Param<double>& travel :
       {CUSTOM_SHIFT_UP, CUSTOM_SHIFT_DOWN, CUSTOM_SHIFT_LEFT, CUSTOM_SHIFT_RIGHT}) {
    const double stored = std::max(Get(data, travel), 0.0);
    Set(data, travel, 2 * (stored > 2 ? stored / 100 : stored));
  }
  // The vertical shift was in picture heights.
  if (Get(data, PROJECTOR_KIND) == ProjectorKind::kCustom) {
    Set(data, PROJECTOR_SHIFT_V, Get(data, PROJECTOR_SHIFT_V) * ReadCustomShiftTravel(data).aspect);
  }
  Remove(data, LEGACY_SHIFT_H);
  Remove(data, LEGACY_SHIFT_V);
}

bool ResetChoicesAfterModelChange(host::BaseContainer& data, bool clear_choices) {
  // Held in a local so that the catalogue outlives the call that gets the raw pointer.
  const auto database = IsCustom(data) ? nullptr : GetProjectorDatabase();
  return ResetChoicesForLens(data, database.get(), clear_choices);
}

}  // namespace kavel
