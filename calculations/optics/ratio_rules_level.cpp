// Level L13: the floors of typed values, and the rules that keep lens and throw ratio consistent.
#include <cmath>
#include <stdexcept>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/gadget_level.h"
#include "calculations/optics/lens_reselection.h"
#include "calculations/optics/lens_window_json.h"
#include "calculations/optics/optics_replay.h"
#include "engine/optics/input_floors.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_edits.h"

namespace kavel {
namespace {

// The count comes back through the container: StoreLockedLensCoverage writes it there and
// ReadPreviousLensCount reads it. `data` refers to the context's parameters, so typed values and
// record stay together.
Json LockedCoverCount(const Json& input) {
  OpticsCalcContext context = ReadCalcContext(input.at("context"));
  const CalcOverrides overrides(context, LensLossOfRequest(input));
  host::BaseContainer& data = context.parameters;
  Set(data, PROJECTOR_CALC_MODE, ParseCalcMode(input.at("mode")));
  Set(data, PROJECTOR_WIDTH, InputMetresAsCentimetres(input, "sw_m"));
  Set(data, PROJECTOR_DISTANCE, InputMetresAsCentimetres(input, "l_m"));
  Set(data, PROJECTOR_THROW_RATIO, JsonNumberAt(input, "tr"));
  StoreLockedLensCoverage(data, &context.settings);
  return ReadPreviousLensCount(data);
}

Json RatioToReselect(const Json& input) {
  OpticsCalcContext context = ReadCalcContext(input.at("context"));
  host::BaseContainer& data = context.parameters;
  ReadCalcInputs(input.at("inputs"), data);
  // Comes after ReadCalcInputs, so the request's top-level scene distance holds whatever the
  // inputs have set. The snapshot below needs both in place.
  Set(data, COMPUTED_SCENE_DISTANCE, InputMetresAsCentimetres(input, "scene_dist_m"));
  const CalcRelationsOverride relations(context.relations);
  const OpticsState state = SnapshotOpticsState(data, LoadedRecord(&context.settings));
  const OpticsInputs typed = ReadOpticsInputs(data, false);
  const auto ratio = ThrowRatioFromDistance(state, typed, typed.scene_distance);
  // No ratio gives null, which a reader can tell from a number.
  return ratio ? Json(*ratio) : Json();
}

// The switch is stored in its new state before the rescale, which then changes the pixel size in
// place.
Json PixelSizeAfterToggle(const Json& input) {
  host::BaseContainer data;
  Set(data, PROJECTOR_CALC_MODE, ParseCalcMode(input.at("mode")));
  Set(data, PROJECTOR_PIXEL_SIZE, JsonNumberAt(input, "pixel_mm"));
  Set(data, PROJECTOR_QUAD_PIXEL, JsonFlagAt(input, "enabled"));
  const ProjectorSettings record = ReadQuadPixelRecord(input);
  RescalePixelSize(data, &record);
  return Get(data, PROJECTOR_PIXEL_SIZE);
}

Json DistanceToScreen(const Json& input) {
  // ScreenDistance is called with kOpticsFloor whatever the request says, so a request for another
  // floor throws instead of getting a wrong answer. A "floor_m" of 0.00001 is 0.001 cm and passes;
  // the tolerance absorbs the rounding of the conversion.
  if (std::abs(InputMetresAsCentimetres(input, "floor_m") - kOpticsFloor) > 1e-12) {
    throw std::runtime_error("C4D measures against 0.001 cm only");
  }
  const double measured = InputMetresAsCentimetres(input, "measured_m");
  const double width = InputMetresAsCentimetres(input, "sw_m");
  return CentimetresAsMetres(
      ScreenDistance(measured, width, JsonNumberAt(input, "tr"), kOpticsFloor));
}

Json NominalThrow(const Json& input) {
  const double width = InputMetresAsCentimetres(input, "sw_m");
  return CentimetresAsMetres(
      NominalThrowDistance(width, JsonNumberAt(input, "tr"), kHostUnitsPerMetre));
}

using RangeRule = void (*)(host::BaseContainer& data);

// The rule edits the container in place, and the callers pick out the parameters they report. The
// kind must be custom, as the limits are those of a custom projector.
host::BaseContainer ApplyRangeRule(const Json& input, RangeRule rule) {
  host::BaseContainer data;
  Set(data, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(data, CUSTOM_THROW_RATIO_MIN, JsonNumberAt(input, "lo"));
  Set(data, CUSTOM_THROW_RATIO_MAX, JsonNumberAt(input, "hi"));
  // The ratio is optional because RangeAfter reports just the limits.
  Set(data, PROJECTOR_THROW_RATIO, input.value("tr", 1.0));
  rule(data);
  return data;
}

// The rule is a template argument, so each instance is a plain function of one request and fits in
// the table below.
template <RangeRule rule>
Json RangeAfter(const Json& input) {
  const host::BaseContainer data = ApplyRangeRule(input, rule);
  return {{"lo", Get(data, CUSTOM_THROW_RATIO_MIN)}, {"hi", Get(data, CUSTOM_THROW_RATIO_MAX)}};
}

// Runs the same rule as "NormalizeCustomThrowRange", but reports the ratio that it leaves and not
// the limits.
Json RatioInCustomRange(const Json& input) {
  return Get(ApplyRangeRule(input, NormalizeCustomThrowRangeParams), PROJECTOR_THROW_RATIO);
}

}  // namespace

Json ParityLevelL13(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"RecalculateOptics", RecalculateOptics},
      {"LockedLensCoverCount", LockedCoverCount},
      {"ThrowRatioToReselectLens", RatioToReselect},
      {"PixelSizeAfterQuadPixelToggle", PixelSizeAfterToggle},
      {"ScreenDistance", DistanceToScreen},
      {"NominalThrowDistance", NominalThrow},
      {"NormalizeCustomThrowRange", RangeAfter<NormalizeCustomThrowRangeParams>},
      {"ClampTypedCustomThrowRange", RangeAfter<ClampCustomThrowRangeParams>},
      {"ClampThrowRatioToCustomRange", RatioInCustomRange},
  };
  // These three names are not in the table, so they must be caught before Calculate searches it.
  // Their requests go on unchanged.
  if (name == "FloorCalcBlockInput" || name == "FloorThrowRatioInput" || name == "HonourRequest") {
    return AmGadgetsL13(name, input);
  }
  return Calculate(kCalculations, "generator: no L13 function ", name, input);
}

}  // namespace kavel
