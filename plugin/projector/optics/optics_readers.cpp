/*
 * Turns the container into the value structs that the engine's optics take, and writes nothing
 * back. OpticsState says what the projector is, OpticsInputs what is asked of it, and OpticsPoint
 * at which mode, width and distance a range is looked up. Lens relations come from the calling
 * thread's override if there is one, else from the process-wide catalogue, and then for most
 * readers only if it describes the plan. The window functions at the end judge throw ratios with a
 * small slack.
 */
#include "plugin/projector/optics/optics_readers.h"

#include <utility>

#include "engine/optics/input_floors.h"
#include "engine/optics/lens_gaps.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/optics/record_cache.h"

namespace kavel {
namespace {

// Not owned. Null means that the catalogue is used; only CalcRelationsOverride changes it.
thread_local const std::vector<RelationRow>* overriding_relations = nullptr;

// Null also while the catalogue does not describe the plan.
std::shared_ptr<const ProjectorDatabase> CatalogueOfPlan(const host::BaseContainer& data) {
  const std::int32_t model = Get(data, PROJECTOR_MODEL);
  const std::int32_t lens = Get(data, PROJECTOR_LENS);
  std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  // A chosen lens must be listed for this very model; with no lens chosen, the model needs a
  // default relation. A lens that is listed only for another model therefore yields null.
  const bool describes = database != nullptr && database->FindProjector(model) != nullptr &&
                         (lens > 0 ? database->FindRelation(model, lens)
                                   : database->DefaultRelationOf(model)) != nullptr;
  return describes ? database : nullptr;
}

}  // namespace

// Remembers the previous override, so that they can be nested. Only the address is kept.
CalcRelationsOverride::CalcRelationsOverride(const std::vector<RelationRow>& relations)
    : before_(std::exchange(overriding_relations, &relations)) {}

// Restores the outer override, which requires destruction in reverse order and on the thread that
// created it.
CalcRelationsOverride::~CalcRelationsOverride() {
  overriding_relations = before_;
}

// Returns copies, which stay valid after the catalogue is released. An override is returned whole,
// without a look at `model`.
std::vector<RelationRow> RelationsForModel(std::int32_t model) {
  if (overriding_relations != nullptr) return *overriding_relations;
  if (model < 1) return {};
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  if (database == nullptr) return {};
  return CopyRelationsOfProjector(*database, model);
}

OpticsState ReadOpticsState(const host::BaseContainer& data, const ProjectorSettings* record,
                            double unit_count) {
  OpticsState state{.id_projector = Get(data, PROJECTOR_MODEL),
                    .db_mode = !IsCustom(data),
                    .selected_lens_id = Get(data, PROJECTOR_LENS),
                    .lens_locked = Get(data, PROJECTOR_LENS_LOCKED),
                    .use_formula_range = Get(data, PROJECTOR_FORMULA_RANGE),
                    .lens_loss_preference = PrefsLensLoss(),
                    .unit_scale = kHostUnitsPerMetre};
  // Set for catalogue projectors too: without a loaded record these figures remain, otherwise the
  // record's replace them below. Two machines of 10000 lumens count as 20000.
  SetCustomOptics(state, {.matrix_h = Get(data, CUSTOM_MATRIX_WIDTH),
                          .matrix_v = Get(data, CUSTOM_MATRIX_HEIGHT),
                          .lumens = Get(data, CUSTOM_LUMENS) * unit_count});
  // As stored: an empty range must not count as one that was given.
  state.custom_tr_min = Get(data, CUSTOM_THROW_RATIO_MIN);
  state.custom_tr_max = Get(data, CUSTOM_THROW_RATIO_MAX);
  if (!state.db_mode) return state;
  // An override supplies lenses even where the catalogue does not describe the plan.
  if (overriding_relations != nullptr || CatalogueOfPlan(data) != nullptr) {
    state.relations = RelationsForModel(state.id_projector);
  }
  if (LoadedRecord(record) == nullptr) return state;
  state.has_db_data = true;
  state.built_lens_id = record->IdLens;
  state.matrix_h = record->MatrixH;
  state.matrix_v = record->MatrixV;
  state.pixel_scale = ProjectorPixelScale(data, record);
  state.lumens = unit_count * record->Lumens;
  return state;
}

OpticsState SnapshotOpticsState(const host::BaseContainer& data, const ProjectorSettings* record) {
  // The temporary that owns the record lives until the call returns, so the raw pointer stays
  // valid.
  return ReadOpticsState(data, RecordInUse(data, record).get(), 1);
}

// A request outside width mode, or a target distance while the projector is free, may be left over
// from earlier, so both are passed as 0.
OpticsInputs ReadOpticsInputs(const host::BaseContainer& data, bool dragging) {
  const bool by_width = Get(data, PROJECTOR_CALC_MODE) == CalcMode::kWidth;
  const bool aimed = !Get(data, PROJECTOR_FREE_FROM_TARGET);
  return {.mode = CalcModeIndexOf(data),
          .target_drag = dragging,
          .width = Get(data, PROJECTOR_WIDTH),
          .requested_width = by_width ? Get(data, COMPUTED_WIDTH_REQUEST) : 0,
          .distance = Get(data, PROJECTOR_DISTANCE),
          .pixel_mm = Get(data, PROJECTOR_PIXEL_SIZE),
          .lux = Get(data, PROJECTOR_LUX),
          .throw_ratio = Get(data, PROJECTOR_THROW_RATIO),
          .scene_distance = aimed ? Get(data, COMPUTED_SCENE_DISTANCE) : 0,
          .previous_lens_count = ReadPreviousLensCount(data)};
}

OpticsPoint OpticsPointAt(const host::BaseContainer& data, double width) {
  return {CalcModeIndexOf(data), width, Get(data, PROJECTOR_DISTANCE)};
}

// The windows are computed in metres, so 500 cm goes in as 5. An override replaces the catalogue
// but not the need for a model.
std::optional<std::vector<LensThrowWindow>> SelectLensCandidates(const host::BaseContainer& data,
                                                                 MatrixSize matrix, double width) {
  const std::int32_t model = Get(data, PROJECTOR_MODEL);
  if (model < 1) return std::nullopt;
  const ThrowSituation situation{.mode = CalcModeIndexOf(data),
                                 .matrix_h = matrix.width,
                                 .matrix_v = matrix.height,
                                 .sw_m = width / kHostUnitsPerMetre,
                                 .l_m = Get(data, PROJECTOR_DISTANCE) / kHostUnitsPerMetre};
  if (overriding_relations != nullptr) {
    return CollectLensThrowWindows(*overriding_relations, model, situation);
  }
  const std::shared_ptr<const ProjectorDatabase> database = CatalogueOfPlan(data);
  if (database == nullptr) return std::nullopt;
  return CollectProjectorLensWindows(*database, model, situation);
}

ThrowRatioRange ResolveOpticsRange(const host::BaseContainer& data, const ProjectorSettings* record,
                                   double width) {
  return ThrowRatioRangeAt(SnapshotOpticsState(data, record), OpticsPointAt(data, width));
}

// Compares with 0 instead of asking for a positive count, so that the answer for an empty list
// also passes as true. A ratio of 1.5 is tried at 1.4985 and 1.5015 as well.
bool LensesGiveRatio(const std::vector<LensThrowWindow>& windows, double throw_ratio) {
  return CountLensesCovering(windows, throw_ratio) != 0 ||
         CountLensesCovering(windows, throw_ratio * (1 - kSolvedRatioSlack)) != 0 ||
         CountLensesCovering(windows, throw_ratio * (1 + kSolvedRatioSlack)) != 0;
}

// A lens without a window fails here. Exactly one window is passed on, so the rule that an empty
// list passes cannot apply.
bool LensStillCovers(const std::vector<LensThrowWindow>& windows, std::int32_t lens,
                     double throw_ratio) {
  const LensThrowWindow* window = FindLensWindow(windows, lens);
  return window != nullptr && LensesGiveRatio({*window}, throw_ratio);
}

// The record is read only after the check that it is loaded; one without the drive passes that on
// to QuadPixelFactor.
std::int32_t ProjectorPixelScale(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (LoadedRecord(record) == nullptr) return 1;
  return QuadPixelFactor(!IsCustom(data), record->HasQuadPixelDrive,
                         Get(data, PROJECTOR_QUAD_PIXEL));
}

// Passes the loss figures together with both ends of the record's throw range, as the loss depends
// on the ratio.
double RecordLensLoss(const ProjectorSettings* record, double throw_ratio) {
  if (LoadedRecord(record) == nullptr || !PrefsLensLoss()) return 0;
  const LensLossFigures figures{record->LuminosityLossW, record->LuminosityLossT,
                                record->ThrowRatioMin, record->ThrowRatioMax};
  return LensLightLossPercent(figures, throw_ratio).percent;
}

}  // namespace kavel
