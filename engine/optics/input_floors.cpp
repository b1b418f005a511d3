/*
 * Limits raw optics inputs and works out how width, distance, pixel size and illuminance follow
 * when one of them changes. Width links them: a requested value is first turned into a width, and
 * the rest scale from that. Length limits are written in metres and converted with `unit_scale`,
 * so the lengths passed in must use the same scale. Only SetCustomOptics writes to state; the
 * other functions return results for the caller to store.
 */
#include "engine/optics/input_floors.h"

#include <algorithm>
#include <cmath>

namespace kavel {
namespace {

constexpr double kShortestDistance = 0.01;  // metres

}  // namespace

FlooredValue FloorByKind(CalcModeIndex kind, double value, double unit_scale) {
  double floor = SceneLength(1e-4, unit_scale);
  if (kind == kModeDistance) floor = SceneLength(kShortestDistance, unit_scale);
  // Pixel size and illuminance are not scene lengths, so their floors ignore `unit_scale`.
  if (kind == kModePixel) floor = 0.001;
  if (kind == kModeLux) floor = 0.1;
  return {value > floor ? value : floor, floor};  // NaN also yields the floor
}

PositiveValue PositiveOrMilli(double x) {
  return x > 0 ? PositiveValue{x, true} : PositiveValue{kSmallestRatio, false};
}

RatioSpan NormaliseRatioRange(double min, double max) {
  const double low = std::max(min, 0.01);
  // Reversed bounds are not swapped: 2 and 1.5 give 2 to 2.
  return {low, std::max(max, low)};
}

double ClampWithDefault(double value, double lo, double hi) {
  // The lower bound is applied last, so it wins over a smaller `hi`: 3 with bounds 5 and 2 gives
  // 5.
  return std::max(std::min(value > 0 ? value : lo, hi), lo);
}

void SetCustomOptics(OpticsState& state, const CustomOptics& optics) {
  state.matrix_h = std::max(optics.matrix_h, 1);
  state.matrix_v = std::max(optics.matrix_v, 1);
  state.lumens = std::fmax(optics.lumens, 0);  // NaN also yields 0
  // Defaults are filled in before ordering, so an unset bound is not ordered as 0.
  const RatioSpan span = OrderedRatioSpan(optics.tr_min > 0 ? optics.tr_min : 0.01,
                                          optics.tr_max > 0 ? optics.tr_max : 1.5);
  state.custom_tr_min = span.low;
  state.custom_tr_max = span.high;
}

double ScaleForModeTwo(bool quad_on, bool has_drive, CalcModeIndex mode, double pixel_mm) {
  if (mode != kModePixel || !has_drive) return pixel_mm;
  // Call this once per toggle, since each call scales again: 0.8 becomes 0.4 when switched on and
  // 0.8 again when switched off.
  return pixel_mm * (quad_on ? 0.5 : 2);
}

double ScreenDistance(double measured, double width, double tr, double floor) {
  return measured > floor ? measured : width * tr;
}

double NominalThrowDistance(double width, double tr, double unit_scale) {
  return std::max(tr, kSmallestRatio) * std::max(width, ShortestLength(unit_scale));
}

std::int32_t QuadPixelFactor(bool from_catalogue, bool has_drive, bool quad_on) {
  return from_catalogue && has_drive && quad_on ? 2 : 1;
}

ModeTarget ComputeModeTarget(CalcModeIndex mode, const ModeValues& current,
                             const ModeValues& requested, double unit_scale) {
  const double width = current.width;
  // Starting from the current width leaves the picture unchanged when the guards below reject a
  // value too small to divide by.
  double request = width;
  if (mode == kModeWidth) request = requested.width;
  if (mode == kModePixel && current.pixel_mm > 0.001) {
    request = width * requested.pixel_mm / current.pixel_mm;
  }
  if (mode == kModeLux && requested.lux > 0.001) {
    // Illuminance falls with the square of the width: going from 400 to 100 lux doubles the width,
    // and the distance and pixel size double with it.
    request = width * std::sqrt(current.lux / requested.lux);
  }
  // For a width too small to divide by, the distance becomes 0 and the growth stays 1.
  const bool has_width = width > ShortestLength(unit_scale);
  const double ratio = has_width ? current.distance / width : 0;
  const double growth = has_width ? request / width : 1;
  return {.applies = mode != kModeDistance,
          .requested_width = request,
          .distance = ratio * request,
          .pixel_mm = growth * current.pixel_mm,
          .lux = growth > 0.001 ? current.lux / (growth * growth) : 0};
}

WidthOrRatio SolveWidthOrRatio(CalcModeIndex mode, double distance, double width, double tr,
                               double unit_scale) {
  const double shortest = ShortestLength(unit_scale);
  // The negated comparison also turns away NaN, leaving `valid` false.
  if (!(distance >= shortest)) return {};
  if (mode == kModeDistance) {
    const double ratio = std::max(tr, kSmallestRatio);
    return {distance / ratio, ratio, distance, true, false, true};
  }
  // Outside distance mode the width is kept: distance 6 at width 4 gives ratio 1.5. The returned
  // distance stays 0 because only the ratio is to be stored.
  const double kept = std::max(width, shortest);
  return {kept, distance / kept, 0, false, true, true};
}

RangeChange CheckRangeChange(bool relative, double value, double previous, double unit_scale) {
  RangeChange change{.value = std::max(value, SceneLength(kShortestDistance, unit_scale))};
  change.changed = std::abs(change.value - previous) > SceneLength(1e-8, unit_scale);
  if (!relative) return change;
  // A relative move divides by the previous distance, so one that is too short counts as no
  // change. Going from 5 to 4 gives 0.2; moving back gives a negative fraction.
  change.changed = change.changed && previous >= ShortestLength(unit_scale);
  if (change.changed) change.relative = (previous - change.value) / previous;
  return change;
}

}  // namespace kavel
