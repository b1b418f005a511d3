#include "plugin/projector/optics/missing_model.h"

#include <array>

#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// Without the model, the update knows neither the size of a machine nor how far its lens shifts.
// Without the lens, it does not know how much light that takes, how far it shifts and where its
// centre is.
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

// The update takes the resolution and light of a missing model from the hidden custom projector,
// and says so in its texts. The figures need those that the model had at the last update.
OpticsState StateOfMissingModel(const host::BaseContainer& data) {
  OpticsState state = ReadOpticsState(data, nullptr, ReadRigSettings(data, nullptr).unit_count);
  const MatrixSize matrix = MatrixSizeOf(data, nullptr);
  state.matrix_h = matrix.width;
  state.matrix_v = matrix.height;
  const CalcBlockData* last = Get(data, PROJECTOR_CALC_BLOCK);
  if (last != nullptr && last->lux > 0) {
    state.lumens = last->lux / LuxAtWidth(state, 1, last->sw_cm);
  }
  return state;
}

}  // namespace

LensFit UpdateOpticsOfObject(host::BaseObject& object, const ProjectorSettings* record,
                             bool dragging) {
  host::BaseContainer& data = *object.GetDataInstance();
  if (!IsMissing(data, record)) return BuildOpticsSummary(object, record, dragging);

  const host::BaseContainer before = data;
  HoldPicture(data);
  // Before the update, because that replaces the last figures.
  const OpticsSolution solution =
      SolveOptics(StateOfMissingModel(data), ReadOpticsInputs(data, dragging));
  const LensFit fit = BuildOpticsSummary(object, record, dragging);
  if (LoadedRecord(record) == nullptr) WriteSolution(data, solution);
  Set(data, SUMMARY_STATUS, "Unknown");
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

double ClampWidthOfObject(const host::BaseContainer& data, const ProjectorSettings* record,
                          double width, double distance) {
  return IsMissing(data, record) ? width : ClampScreenWidthToThrow(data, record, width, distance);
}

}  // namespace kavel
