#include "plugin/projector/optics/missing_model.h"

#include <array>

#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// Without the model, the update takes its resolution and light from the hidden custom projector,
// and knows neither the size of a machine nor how far its lens shifts. Without the lens, it does
// not know how much light that takes, how far it shifts and where its centre is.
constexpr std::int32_t kFiguresOfModel[] = {
    PROJECTOR_PIXEL_SIZE.id,  PROJECTOR_LUX.id,          SUMMARY_PIXEL_SIZE.id,    SUMMARY_LUX.id,
    COMPUTED_MATRIX_WIDTH.id, COMPUTED_MATRIX_HEIGHT.id, PROJECTOR_IMAGE_HEIGHT.id};
constexpr std::int32_t kPlaceOfPicture[] = {PROJECTOR_SHIFT_H.id,      PROJECTOR_SHIFT_V.id,
                                            COMPUTED_CENTER_LENS_X.id, COMPUTED_CENTER_LENS_Y.id,
                                            STACK_SHIFT_WIDTH.id,      STACK_GAP.id,
                                            STACK_GAP_HELD.id,         STACK_FITS.id};
// What HoldPicture changes.
constexpr std::int32_t kHeldPicture[] = {CUSTOM_THROW_RATIO_MIN.id, CUSTOM_THROW_RATIO_MAX.id,
                                         PROJECTOR_FREE_FROM_TARGET.id, PROJECTOR_LENS_LOCKED.id,
                                         COMPUTED_SCENE_DISTANCE.id};

// Leaves the solver no choice: a measured distance, and an unlisted lens that gives just one ratio.
void HoldPicture(host::BaseContainer& data) {
  const bool by_distance = CalcModeIndexOf(data) == kModeDistance;
  double distance = Get(data, COMPUTED_SCENE_DISTANCE);
  if (Get(data, PROJECTOR_FREE_FROM_TARGET) || !(distance > kOpticsFloor)) {
    distance = by_distance ? Get(data, PROJECTOR_DISTANCE) : NominalDistance(data);
  }
  const double ratio = by_distance ? FlooredThrowRatio(data) : distance / FlooredWidth(data);
  Set(data, CUSTOM_THROW_RATIO_MIN, ratio);
  Set(data, CUSTOM_THROW_RATIO_MAX, ratio);
  Set(data, PROJECTOR_FREE_FROM_TARGET, false);
  Set(data, PROJECTOR_LENS_LOCKED, true);
  Set(data, COMPUTED_SCENE_DISTANCE, distance);
}

// Whether the catalogue lacks the model, or does not list its lens for it.
bool IsMissing(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (IsCustom(data) || Get(data, PROJECTOR_MODEL) < 1) return false;
  return LoadedRecord(record) == nullptr || !record->HasRelation;
}

// The block's results become the inputs of another mode.
void KeepLastResults(host::BaseContainer& data, const host::BaseContainer& before) {
  const CalcBlockData* last = Get(before, PROJECTOR_CALC_BLOCK);
  if (last == nullptr) return;
  CalcBlockData block = *Get(data, PROJECTOR_CALC_BLOCK);
  block.pixel_mm = last->pixel_mm;
  block.lux = last->lux;
  Set(data, PROJECTOR_CALC_BLOCK, block);
}

}  // namespace

LensFit UpdateOpticsOfObject(host::BaseObject& object, const ProjectorSettings* record,
                             bool dragging) {
  host::BaseContainer& data = *object.GetDataInstance();
  if (!IsMissing(data, record)) return BuildOpticsSummary(object, record, dragging);

  const host::BaseContainer before = data;
  HoldPicture(data);
  const LensFit fit = BuildOpticsSummary(object, record, dragging);
  Set(data, SUMMARY_STATUS, "Unknown");
  if (LoadedRecord(record) == nullptr) {
    CopyParameters(kFiguresOfModel, before, data);
    KeepLastResults(data, before);
  }
  CopyParameters(kPlaceOfPicture, before, data);
  CopyParameters(kHeldPicture, before, data);
  ScaleRigShift(data, FlooredWidth(data));
  if (CalcModeIndexOf(data) != kModeDistance) {
    CopyParameters(std::array{COMPUTED_WIDTH_REQUEST.id}, before, data);
  }
  return fit;
}

bool ApplyWidthOfObject(host::BaseContainer& data, const ProjectorSettings* record, double width,
                        double scene_distance) {
  if (!IsMissing(data, record)) {
    return ApplyScreenWidthInput(data, record, width, scene_distance);
  }
  const host::BaseContainer before = data;
  Set(data, CUSTOM_THROW_RATIO_MIN, 0.01);
  Set(data, CUSTOM_THROW_RATIO_MAX, 1000);
  const bool applied = ApplyScreenWidthInput(data, record, width, scene_distance);
  CopyParameters(std::array{CUSTOM_THROW_RATIO_MIN.id, CUSTOM_THROW_RATIO_MAX.id}, before, data);
  return applied;
}

}  // namespace kavel
