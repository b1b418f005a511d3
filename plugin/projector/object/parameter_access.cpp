#include "plugin/projector/object/parameter_access.h"

#include <cmath>
#include <utility>

#include "engine/placement/shift_limits.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/object/card_parameters.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/description_ids.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

// The precision at which a shift is shown: 0.01 % of half a picture.
constexpr double kShownShiftStep = 1e-4;

// Figures that are measured in the scene, and the steps to which they are rounded. Equal projectors
// differ in their last digits, and in the throw ratio at the end of a lens by a millionth, which
// the host would show as different values.
constexpr std::pair<Param<double>, double> kMeasured[] = {
    {PROJECTOR_THROW_RATIO, 1e-5},
    {PROJECTOR_IMAGE_HEIGHT, kParamTolerance},
    {PROJECTOR_MIN_DISTANCE, kParamTolerance},
    {PROJECTOR_MAX_DISTANCE, kParamTolerance}};

std::optional<ShiftAxis> ShiftAxisOf(std::int32_t id) {
  if (id == PROJECTOR_SHIFT_H.id || id == LEGACY_SHIFT_H.id) return ShiftAxis::kHorizontal;
  if (id == PROJECTOR_SHIFT_V.id || id == LEGACY_SHIFT_V.id) return ShiftAxis::kVertical;
  return std::nullopt;
}

const Param<double>& ShiftParam(ShiftAxis axis) {
  return axis == ShiftAxis::kHorizontal ? PROJECTOR_SHIFT_H : PROJECTOR_SHIFT_V;
}

double ShownPerStoredShift(const host::BaseContainer& data, ShiftAxis axis) {
  const bool custom = IsCustom(data);
  return ShiftHalfHeightFactor(axis,
                               Get(data, custom ? CUSTOM_MATRIX_WIDTH : COMPUTED_MATRIX_WIDTH),
                               Get(data, custom ? CUSTOM_MATRIX_HEIGHT : COMPUTED_MATRIX_HEIGHT));
}

void SetShownShift(host::BaseContainer& data, RecordCache& cache, ShiftAxis axis, double shown) {
  if (!std::isfinite(shown)) return;
  MigrateLegacyShiftTravel(data);
  ProjectorRecordForObject(cache, data);
  // Otherwise the other axis would give way for nothing.
  if (!CanShiftAlong(cache.shift_region, axis)) return;
  RefreshStackTileOffsets(cache, data);

  const double factor = ShownPerStoredShift(data, axis);
  double shift = factor > 1e-9 ? shown / factor : shown;
  if (IsCustom(data)) shift = ClampShiftComponent(ReadCustomShiftTravel(data), axis, shift);
  if (cache.tile_offsets.empty()) {
    Set(data, ShiftParam(axis), shift);
  } else {
    StoreShift(data, ClampShiftAxisFollow(cache, axis, StoredShift(data), shift));
  }
}

// A mode tab changes only the mode. The input that comes with it was not typed, and may be older
// than the figures.
void SetCalcBlock(const Placement& placement, RecordCache& cache, const CalcBlockData& block) {
  if (SetIfChanged(placement.data, PROJECTOR_CALC_MODE, block.mode)) {
    DropUnmetRequest(placement.data);
    // Updates of a held projector leave this one as it was.
    Set(placement.data, COMPUTED_WIDTH_REQUEST, Get(placement.data, PROJECTOR_WIDTH));
    placement.object.SetDirty(host::DIRTYFLAGS_DESCRIPTION | host::DIRTYFLAGS_DATA);
  } else if (ApplyCalcBlockEdit(placement, cache, block)) {
    placement.object.SetDirty(host::DIRTYFLAGS_DATA);
  }
}

void SetTrScale(const Placement& placement, const TrScaleData& edited) {
  const TrScaleData* stored = Get(placement.data, PROJECTOR_TR_SCALE);
  if (!(stored != nullptr ? *stored : edited).editable) return;
  const double ratio = std::fmax(edited.tr, kOpticsFloor);
  if (std::abs(ratio - Get(placement.data, PROJECTOR_THROW_RATIO)) <= 1e-9) return;
  Set(placement.data, PROJECTOR_THROW_RATIO, ratio);
  placement.object.SetDirty(host::DIRTYFLAGS_DATA);
}

}  // namespace

std::optional<host::GeData> GetProjectorParameter(const host::BaseObject& object, std::int32_t id) {
  const host::BaseContainer& data = object.Data();
  if (IsCardParameter(id)) return GetCardParameter(object, id);
  if (id == DISPLAY_SLIDE.id) return std::int32_t{Get(data, DISPLAY_SLIDE)};
  if (id == PROJECTOR_SLIDE_STRENGTH.id) return SlideStrength(data);
  if (const std::optional<ShiftAxis> axis = ShiftAxisOf(id)) {
    return SnapToMultiple(Get(data, ShiftParam(*axis)) * ShownPerStoredShift(data, *axis),
                          kShownShiftStep);
  }
  for (const auto& [figure, step] : kMeasured) {
    if (figure.id != id || !Has(data, figure)) continue;
    // Figures that end half-way between two steps are common, so those are no boundary.
    return std::floor(Get(data, figure) / step + 0.6) * step;
  }
  return std::nullopt;
}

bool SetProjectorParameter(const Placement& placement, RecordCache& cache, std::int32_t id,
                           const host::GeData& value) {
  if (id == host::ID_BASELIST_NAME) {
    placement.object.SetName(value.GetString());
    UpdateSlideMaterial(placement.object, cache);
  } else if (id == PROJECTOR_CALC_BLOCK.id) {
    const CalcBlockData* block = host::GetCustomData(value, PROJECTOR_CALC_BLOCK.type);
    if (block != nullptr) SetCalcBlock(placement, cache, CalcBlockData(*block));
  } else if (id == PROJECTOR_TR_SCALE.id) {
    const TrScaleData* scale = host::GetCustomData(value, PROJECTOR_TR_SCALE.type);
    if (scale != nullptr) SetTrScale(placement, *scale);
  } else if (const std::optional<ShiftAxis> axis = ShiftAxisOf(id)) {
    SetShownShift(placement.data, cache, *axis, value.GetFloat());
  } else if (IsCardParameter(id)) {
    SetCardParameter(placement.object, cache, id, value);
  } else if (IsCatalogueMenu(id)) {
    // With several projectors selected, the menu is the first one's. Ignores what this model lacks.
    return !ModelOffers(placement.data, GetProjectorDatabase().get(), id, value.GetInt32());
  } else {
    return false;
  }
  return true;
}

bool IsProjectorParameterEnabled(const host::BaseContainer& data, std::int32_t id) {
  switch (id) {
    case GROUP_TEST_CARD:
    case GROUP_CARD_OVERLAYS:
      return true;
    case PROJECTOR_SLIDE_IMAGE.id:
      return Get(data, DISPLAY_SLIDE);
    case STACK_ROWS.id:
    case STACK_COLUMNS.id:
    case STACK_TYPED_PITCH.id:
    case STACK_GAP.id:
    case STACK_SHOW_OUTLINE.id:
      return Get(data, STACK_ENABLED);
    case PROJECTOR_LENS.id:
      return Get(data, PROJECTOR_MODEL) >= 1;
    case DISPLAY_BANK_DIAL.id:
      return !Get(data, PROJECTOR_FREE_FROM_TARGET);
    case PROJECTOR_THROW_RATIO.id:
      return CalcModeIndexOf(data) == kModeDistance;
    default:
      return !IsCardParameter(id) ||
             (Get(data, DISPLAY_SLIDE) && Get(data, PROJECTOR_SLIDE_IMAGE).empty());
  }
}

}  // namespace kavel
