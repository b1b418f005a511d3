/*
 * Turns the parameters stored in a projector's container into a solved picture and writes the
 * outcome back into the same container. UpdateOptics runs the sequence: it picks the catalogue
 * record, reads rig and optics state, solves, stores figures and texts, holds shift and rig within
 * the lens, then fills the gadget data and the sheets. Later steps read back what earlier ones
 * stored, such as the throw ratio and the matrix size, so the order of the writes matters. The
 * public functions run this sequence with or without the restriction to the mounted lens, or
 * repeat single steps of it.
 */
#include "plugin/projector/optics/optics_update.h"

#include <memory>
#include <string>

#include "engine/base/number_text.h"
#include "engine/display/numbers.h"
#include "engine/display/tr_scale.h"
#include "engine/optics/lens_gaps.h"
#include "engine/optics/solver.h"
#include "engine/placement/choice_ids.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/spec_parameters.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/gadget_types.h"

namespace kavel {
namespace {

// Like RecordInUse, but a null `given` comes from the object's cache if it has one.
std::shared_ptr<const ProjectorSettings> RecordOfObject(const host::BaseObject& object,
                                                        const ProjectorSettings* given) {
  const host::BaseContainer& data = object.Data();
  // A custom projector also takes this way out, since RecordInUse answers null for it; its cache
  // is not touched here.
  if (given != nullptr || IsCustom(data)) return RecordInUse(data, given);
  ProjectorRecords* records = RecordsOf(&object);
  if (records == nullptr) return ReadModelSettings(data);
  // This call refreshes the cache, so it must come before cache.settings is read. The shared
  // pointer then keeps the record alive even if the cache moves on to another one.
  const bool loaded = LoadedRecord(ProjectorRecordForObject(records->cache, data)) != nullptr;
  return loaded ? records->cache.settings : nullptr;
}

// Null unless the projector is a model of the catalogue.
std::shared_ptr<const ProjectorDatabase> CatalogueFor(const host::BaseContainer& data) {
  // Testing the model first avoids asking for the catalogue when there is nothing to look up. A
  // null result makes the spec sheet fall back to its placeholder texts.
  return IsCustom(data) || Get(data, PROJECTOR_MODEL) < 1 ? nullptr : GetProjectorDatabase();
}

void WriteFigures(host::BaseContainer& data, const OpticsSolution& solution) {
  Set(data, PROJECTOR_THROW_RATIO, solution.throw_ratio);
  // A negative count means that the lens cannot be changed, and the count text stored earlier then
  // stays as it is.
  if (solution.lens_count >= 0) {
    Set(data, PROJECTOR_LENS_COUNT, host::String::FromInt(solution.lens_count));
  }
  Set(data, PROJECTOR_WIDTH, solution.width);
  Set(data, PROJECTOR_DISTANCE, solution.distance);
  // The value that drives the mode stays as the user typed it.
  const CalcMode mode = Get(data, PROJECTOR_CALC_MODE);
  // In kLux mode, for instance, the pixel size is overwritten and the lux value is kept; in a mode
  // that is neither of the two, both are overwritten.
  if (mode != CalcMode::kPixel) Set(data, PROJECTOR_PIXEL_SIZE, solution.pixel_mm);
  if (mode != CalcMode::kLux) Set(data, PROJECTOR_LUX, solution.lux);
  if (solution.store_sw_request) Set(data, COMPUTED_WIDTH_REQUEST, solution.requested_width);
  // The rig texts at the end of the update read this size back from the container, so it has to be
  // stored before they are made.
  Set(data, COMPUTED_MATRIX_WIDTH, solution.display_h);
  Set(data, COMPUTED_MATRIX_HEIGHT, solution.display_v);
  Set(data, PROJECTOR_MIN_DISTANCE, solution.min_distance);
  Set(data, PROJECTOR_MAX_DISTANCE, solution.max_distance);
  Set(data, PROJECTOR_IMAGE_WIDTH, solution.width);
  Set(data, PROJECTOR_IMAGE_HEIGHT, solution.height);
}

void WriteLensCentre(host::BaseContainer& data, const ProjectorSettings* record) {
  // The two conditions below exclude each other in the update, because a custom projector has no
  // record there. When neither holds, as for a model that the catalogue lacks, the default point
  // replaces the centre of the previous model.
  Point2 centre;
  if (IsCustom(data)) centre = {Get(data, CUSTOM_CENTER_LENS_X), Get(data, CUSTOM_CENTER_LENS_Y)};
  if (record != nullptr) centre = {record->CenterLensX, record->CenterLensY};
  Set(data, COMPUTED_CENTER_LENS_X, centre.x);
  Set(data, COMPUTED_CENTER_LENS_Y, centre.y);
}

void WriteModelTexts(host::BaseContainer& data, const OpticsState& state,
                     const OpticsSolution& solution) {
  std::string matrix = std::to_string(state.matrix_h) + " x " + std::to_string(state.matrix_v);
  std::string lumens = FixedNumberText(state.lumens, 0) + " lumens";
  std::string range = FormatNumber(kThreeDecimals, solution.tr_min) + " - " +
                      FormatNumber(kThreeDecimals, solution.tr_max);
  std::string lens_range = state.db_mode ? range : "N/A (Custom)";
  // Catalogue mode without catalogue data: the figures are stand-by values and are marked as such,
  // and the ids take the place of the ratio range. Projector 12 with lens 34 gives "Projector #12
  // / Lens #34".
  if (state.db_mode && !state.has_db_data) {
    matrix += " (DB fallback)";
    lumens += " (DB fallback)";
    range = "Projector #" + std::to_string(state.id_projector) + " / Lens #" +
            std::to_string(state.selected_lens_id);
    lens_range = "-";
  }
  Set(data, SUMMARY_MATRIX, matrix);
  Set(data, SUMMARY_LUMENS, lumens);
  Set(data, SUMMARY_RATIO_RANGE, range);
  Set(data, SUMMARY_LENS_RANGE, lens_range);
}

void WritePictureTexts(host::BaseContainer& data, const OpticsSolution& solution) {
  // Indexed by solution.status, so the order has to follow the status values: 0 is "Feasible", 1
  // "Out of range" and 2 "Unknown". A further status needs its own entry here.
  static constexpr const char* kStatusTexts[] = {"Feasible", "Out of range", "Unknown"};
  // Lengths arrive in host units, which are centimetres: a width of 350 is shown as 3.50 m.
  const auto metres = [](double length) {
    return FixedNumberText(length / kHostUnitsPerMetre, 2) + " m";
  };
  Set(data, SUMMARY_WIDTH, metres(solution.width));
  Set(data, SUMMARY_DISTANCE, metres(solution.distance));
  Set(data, SUMMARY_PIXEL_SIZE, FixedNumberText(solution.pixel_mm, 2) + " mm");
  Set(data, SUMMARY_LUX, FixedNumberText(solution.lux, 0) + " lux");
  Set(data, SUMMARY_STATUS, kStatusTexts[solution.status]);
}

CalcBlockData MakeCalcBlock(CalcMode mode, const OpticsSolution& solution) {
  // The fields with "_in" take the values that were asked for, and their counterparts take the
  // solved ones. Designated initialisers must keep the order in which the struct declares its
  // members.
  return {.mode = mode,
          .sw_cm = solution.width,
          .l_aux_cm = solution.needed_distance,
          .pixel_mm = solution.pixel_mm,
          .lux = solution.lux,
          .sw_in_cm = solution.wanted_width,
          .pixel_in_mm = solution.pixel_request_mm,
          .lux_in = solution.lux_request,
          .l_cm = solution.distance,
          .sh_cm = solution.height};
}

// `point` has the solved width and distance, at which the lens formulas are evaluated anew.
TrScaleData MakeTrScale(const OpticsState& state, const OpticsPoint& point, double throw_ratio) {
  GaugeRequest request{.tr = throw_ratio,
                       .active_lens_id = state.selected_lens_id,
                       .lens_locked = state.lens_locked,
                       .use_formula_range = state.use_formula_range,
                       .custom_bounds = !state.db_mode};
  // A custom projector brings its own typed limits. For a catalogue model the range at the solved
  // point counts only if it is trusted; otherwise the request keeps its default bounds.
  if (!state.db_mode) {
    request.fallback_lo = state.custom_tr_min;
    request.fallback_hi = state.custom_tr_max;
  } else if (const ThrowRatioRange range = ThrowRatioRangeAt(state, point); range.trusted) {
    request.fallback_lo = range.tr_min;
    request.fallback_hi = range.tr_max;
  }
  TrScaleData scale;
  scale.editable = TrEditable(point.mode, kAttributeScale);
  FillTrScaleWindows(LensWindowsAt(state, point), request, scale);
  return scale;
}

// Empty for a custom projector, when no lens is chosen, and when the catalogue is absent or lacks
// the lens.
std::string SelectedLensName(const OpticsState& state) {
  if (!state.db_mode || state.selected_lens_id <= 0) return {};
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  const LensRow* lens = database == nullptr ? nullptr : database->FindLens(state.selected_lens_id);
  return lens == nullptr ? std::string() : TrScaleLensName(*lens);
}

LensFit FitOfBuiltLens(const OpticsState& state, const OpticsSolution& solution) {
  // A chosen lens holds the ratio within its range. Without one, a rounding error may end outside.
  if (solution.lens_count == 0 && solution.selected_window < 0) return LensFit::kNeedsAnotherLens;
  // The count is -1 where the lens cannot be changed.
  if (solution.lens_count < 1) return LensFit::kSettled;
  // Reached only with a count of at least 1. The built lens is kept as long as it still covers the
  // solved ratio, even if other lenses would cover it too.
  const bool covers = LensStillCovers(solution.windows, state.built_lens_id, solution.throw_ratio);
  return covers ? LensFit::kSettled : LensFit::kNeedsAnotherLens;
}

// kAsChosen leaves the lock flags as they were read; kOnlyMounted makes the solver treat the lens
// as locked, whatever the user chose.
enum class Lenses { kAsChosen, kOnlyMounted };

OpticsSolution Solve(const OpticsState& state, const OpticsInputs& inputs, Lenses lenses) {
  if (lenses == Lenses::kAsChosen) return SolveOptics(state, inputs);
  // The lock is set on a copy, so UpdateOptics goes on to build the ratio scale from the user's
  // own lock setting.
  OpticsState locked = state;
  locked.lens_locked = true;
  locked.use_formula_range = true;
  return SolveOptics(locked, inputs);
}

LensFit UpdateOptics(host::BaseObject& object, const ProjectorSettings* record, bool dragging,
                     Lenses lenses) {
  if (object.GetDataInstance() == nullptr) return LensFit::kSettled;
  host::BaseContainer& data = *object.GetDataInstance();
  // Held until the end of the update, because every later step works with the raw pointer. For a
  // `record` passed in it owns nothing, so the caller must keep that one alive.
  const std::shared_ptr<const ProjectorSettings> used = RecordOfObject(object, record);
  // Read before solving because the optics state needs the number of machines. It is not const, as
  // holding the rig within the lens can change its gap.
  RigSettings rig = ReadRigSettings(data, used.get());
  const OpticsState state = ReadOpticsState(data, used.get(), rig.unit_count);
  const OpticsSolution solution = Solve(state, ReadOpticsInputs(data, dragging), lenses);

  WriteSolution(data, solution);
  WriteLensCentre(data, used.get());
  // Runs even when the lens is about to be replaced: the part of the shift that makes up for the
  // rig has to follow the new width in either case.
  const bool scaled = ScaleRigShift(data, solution.width);
  const LensFit fit = FitOfBuiltLens(state, solution);
  // The limits of a lens that is about to be replaced do not count.
  if (fit == LensFit::kSettled) {
    if (scaled) HoldShiftWithinLens(data, used.get());
    // The returned settings replace the old ones, so that the rig texts below describe the gap
    // that was really stored.
    rig = HoldRigWithinLens(data, used.get(), rig, solution.width);
  }

  WriteModelTexts(data, state, solution);
  TrScaleData scale = MakeTrScale(state, OpticsPointAt(data, solution.width), solution.throw_ratio);
  scale.lens_name = SelectedLensName(state);
  Set(data, PROJECTOR_TR_SCALE, scale);
  UpdateSpecSheet(object);
  WriteRigTexts(data, used.get(), rig);
  return fit;
}

}  // namespace

LensFit BuildOpticsSummary(host::BaseObject& object, const ProjectorSettings* record,
                           bool dragging) {
  return UpdateOptics(object, record, dragging, Lenses::kAsChosen);
}

void BuildOpticsSummaryForMountedLens(host::BaseObject& object, const ProjectorSettings* record) {
  // The returned fit is dropped, because this solve is already bound to the mounted lens.
  UpdateOptics(object, record, /*dragging=*/false, Lenses::kOnlyMounted);
  // The solver does not count a single lens. What it gives is within its range.
  if (host::BaseContainer* data = object.GetDataInstance()) Set(*data, PROJECTOR_LENS_COUNT, "1");
}

void WriteSolution(host::BaseContainer& data, const OpticsSolution& solution) {
  WriteFigures(data, solution);
  WritePictureTexts(data, solution);
  Set(data, PROJECTOR_CALC_BLOCK, MakeCalcBlock(Get(data, PROJECTOR_CALC_MODE), solution));
}

void UpdateSpecSheet(host::BaseObject& object) {
  host::BaseContainer* data = object.GetDataInstance();
  if (data == nullptr) return;
  const std::int32_t frame = EffectiveFrameChoice(*data);
  // A custom frame has no catalogue id and gets a marker value instead; other choices are
  // converted to their database id.
  Set(*data, PROJECTOR_INFO_SHEET,
      {.id_projector = Get(*data, PROJECTOR_MODEL),
       .id_lens = Get(*data, PROJECTOR_LENS),
       .frame_ref = frame == kCustomFrameChoice ? InfoSheetData::kCustomFrame
                                                : DatabaseIdFromChoiceId(frame)});
  UpdateSpecSheetParameters(*data, CatalogueFor(*data));
}

void DescribeStackingRig(host::BaseObject& object) {
  host::BaseContainer* data = object.GetDataInstance();
  if (data == nullptr) return;
  const std::shared_ptr<const ProjectorSettings> record = RecordOfObject(object, nullptr);
  // No solve happens here, so the texts rest on the throw ratio, matrix size and fit that the
  // container holds at this moment.
  WriteRigTexts(*data, record.get(), ReadRigSettings(*data, record.get()));
}

}  // namespace kavel
