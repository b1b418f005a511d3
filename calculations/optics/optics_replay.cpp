/*
 * Lays a request's parameters over a new scratch projector, lets the plugin's optics update run on
 * it, and turns the parameters and calculation block that it leaves into JSON. RecalculateOptics
 * replays the update twice, once for the figures and once with marks that show which optional
 * results get written; SolveLuxTarget needs one replay. In both, the overrides are built before
 * the first replay and stay in scope until the answer is complete. PlanDistanceMove takes no JSON:
 * it poses a scratch projector, applies a typed distance and measures how far the object moved.
 */
#include "calculations/optics/optics_replay.h"

#include <stdexcept>

#include "calculations/calculation.h"
#include "calculations/scratch/objects.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

OpticsCalcContext ReadContextWithInputs(const Json& request) {
  OpticsCalcContext context = ReadCalcContext(request.at("context"));
  // The inputs are written into the context's own parameters, so the context has to be read first.
  // A request without either part throws.
  ReadCalcInputs(request.at("inputs"), context.parameters);
  return context;
}

const CalcBlockData& CalcBlockOf(const host::BaseContainer& solved) {
  const CalcBlockData* block = Get(solved, PROJECTOR_CALC_BLOCK);
  if (block == nullptr) throw std::runtime_error("no calc block written");
  return *block;
}

// Maps the status text shown to the user to a key without spaces. An unexpected text gives "?" and
// does not throw.
const char* OpticsStatusKey(const host::String& text) {
  if (text == "Feasible") return "Feasible";
  if (text == "Out of range") return "OutOfRange";
  return text == "Unknown" ? "Unknown" : "?";
}

// The results that the update writes only in some cases.
struct OptionalResults {
  bool width_request = false;
  bool lens_count = false;
};

OptionalResults FindOptionalResults(const OpticsCalcContext& context, bool dragging) {
  constexpr const char* kLensCountMarker = "777";  // no update writes this count
  host::BaseContainer marked = context.parameters;
  Set(marked, COMPUTED_WIDTH_REQUEST, 0);
  Set(marked, PROJECTOR_LENS_COUNT, kLensCountMarker);
  const host::BaseContainer solved = ReplayOpticsUpdate(marked, context.settings, dragging);
  return {.width_request = Get(solved, COMPUTED_WIDTH_REQUEST) != 0,
          .lens_count = Get(solved, PROJECTOR_LENS_COUNT) != kLensCountMarker};
}

// The flux that lands on the picture.
double LumensOnPicture(const OpticsCalcContext& context, const CalcBlockData& block) {
  // Written as a negation so that a NaN also ends here.
  if (!(context.lumens > 0)) return 0;
  const OpticsState state = ReadOpticsState(context.parameters, &context.settings, 1);
  const double width = CentimetresAsMetres(block.sw_cm);
  // Aspect times width squared is the picture's area, and lux is lumens per square metre, hence
  // the width in metres. At 5 m and 0.5625 the area is 14.0625 square metres, so 100 lux makes
  // 1406.25 lumens.
  return PictureAspect(state) * width * width * block.lux;
}

}  // namespace

host::BaseContainer ReplayOpticsUpdate(const host::BaseContainer& parameters,
                                       const ProjectorSettings& record, bool dragging) {
  const ScratchScene scratch = AllocScratchProjector();
  // The parameters go on top of those of a new projector, so what the request leaves out keeps the
  // new projector's value.
  scratch.object.GetDataInstance()->Merge(parameters);
  BuildOpticsSummary(scratch.object, &record, dragging);
  return scratch.object.Data();
}

Json RecalculateOptics(const Json& request) {
  const OpticsCalcContext context = ReadContextWithInputs(request);
  const bool dragging = JsonFlagAt(request.at("inputs"), "target_drag");
  const CalcOverrides overrides(context, LensLossOfRequest(request));
  const host::BaseContainer solved =
      ReplayOpticsUpdate(context.parameters, context.settings, dragging);
  const OptionalResults written = FindOptionalResults(context, dragging);

  const CalcBlockData& block = CalcBlockOf(solved);
  const auto metres = [&](const Param<double>& length) {
    return CentimetresAsMetres(Get(solved, length));
  };
  const double width = Get(solved, PROJECTOR_WIDTH);
  const double throw_ratio = Get(solved, PROJECTOR_THROW_RATIO);
  // The ratio limits are the stored distance limits divided by the solved width: 750 cm over 500
  // cm gives 1.5. Results that the update did not write go out as 0.0 for the width request and -1
  // for the lens count.
  return {{"sw_m", metres(PROJECTOR_WIDTH)},
          {"l_m", metres(PROJECTOR_DISTANCE)},
          {"throw_ratio", throw_ratio},
          {"pixel_mm", block.pixel_mm},
          {"lux", block.lux},
          {"height_m", metres(PROJECTOR_IMAGE_HEIGHT)},
          {"sw_wanted_m", CentimetresAsMetres(block.sw_in_cm)},
          {"l_needed_m", CentimetresAsMetres(block.l_aux_cm)},
          {"pixel_request_mm", block.pixel_in_mm},
          {"lux_request", block.lux_in},
          {"store_sw_request", written.width_request},
          {"sw_request_m", written.width_request ? metres(COMPUTED_WIDTH_REQUEST) : 0.0},
          {"tr_min", Get(solved, PROJECTOR_MIN_DISTANCE) / width},
          {"tr_max", Get(solved, PROJECTOR_MAX_DISTANCE) / width},
          {"tr_range_trusted",
           ResolveOpticsRange(context.parameters, &context.settings, width).trusted},
          {"dist_low_m", metres(PROJECTOR_MIN_DISTANCE)},
          {"dist_high_m", metres(PROJECTOR_MAX_DISTANCE)},
          {"lumens_out", LumensOnPicture(context, block)},
          {"lens_loss_percent", RecordLensLoss(&context.settings, throw_ratio)},
          {"lens_count", written.lens_count ? ReadPreviousLensCount(solved) : -1},
          {"status", OpticsStatusKey(Get(solved, SUMMARY_STATUS))},
          {"display_h", Get(solved, COMPUTED_MATRIX_WIDTH)},
          {"display_v", Get(solved, COMPUTED_MATRIX_HEIGHT)}};
}

// Replays with dragging off, so a request needs no "target_drag" here, unlike in
// RecalculateOptics.
Json SolveLuxTarget(const Json& request) {
  const OpticsCalcContext context = ReadContextWithInputs(request);
  const CalcOverrides overrides(context, LensLossOfRequest(request));
  const host::BaseContainer solved =
      ReplayOpticsUpdate(context.parameters, context.settings, false);
  const CalcBlockData& block = CalcBlockOf(solved);
  return {{"sw_wanted_m", CentimetresAsMetres(block.sw_in_cm)}, {"lux", block.lux}};
}

DistanceMove PlanDistanceMove(const DistanceEdit& edit) {
  const ScratchScene scratch = AllocScratchProjector();
  ProjectorRecords* records = RecordsOf(&scratch.object);
  if (records == nullptr) throw std::runtime_error("no generator instance");
  const Placement placement = PlacementOf(scratch.object, *records);
  Set(placement.data, PROJECTOR_CALC_MODE, CalcMode::kDistance);
  Set(placement.data, PROJECTOR_THROW_RATIO, 1.5);
  Set(placement.data, PROJECTOR_FREE_FROM_TARGET, !edit.measured);
  Set(placement.data, PROJECTOR_DISTANCE, edit.current);
  host::Matrix at_lens;
  at_lens.off = edit.lens;
  scratch.object.SetMg(at_lens);
  // The target is passed on just for a measured edit; otherwise the hold stays empty.
  placement.hold = {};
  if (edit.measured) placement.hold.target = edit.target;

  DistanceMove result;
  result.changes =
      ApplyThrowDistanceEdit(placement, {.mode = CalcMode::kDistance, .l_cm = edit.wanted});
  const host::Vector position = scratch.object.GetMg().off;
  result.move = position - edit.lens;
  // With no target to measure from, the distance is the stored parameter and the axis fraction
  // keeps its 0.
  if (!edit.measured) {
    result.distance = Get(placement.data, PROJECTOR_DISTANCE);
    return result;
  }
  result.distance = Length(edit.target - position);
  const host::Vector axis = edit.target - edit.lens;
  // Projects the move onto the line from lens to target. A move of (0, 0, 300) along an axis of
  // (0, 0, 900) gives 270000 / 810000, or 0.333. A lens already on the target has no axis, and the
  // test avoids a division by zero.
  if (Dot(axis, axis) > 0) result.axis_fraction = Dot(result.move, axis) / Dot(axis, axis);
  return result;
}

}  // namespace kavel
