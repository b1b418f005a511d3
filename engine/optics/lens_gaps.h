// Keeps a projector's image width, throw distance and throw ratio within reach of its lenses:
// computes the range at a width, clamps widths to it, and moves them out of gaps between lenses.
// Lengths are in scene units. Pure functions; thread-safe.
#pragma once

#include <cstdint>

#include "engine/optics/lens_choice.h"
#include "engine/optics/optics_state.h"

namespace kavel {

ThrowRatioRange ThrowRatioRangeAt(const OpticsState& state, const OpticsPoint& point);

// If the throw ratio at `throw_distance` falls in a gap between two lenses, returns the width at
// the edge of one: the selected lens if it borders the gap, else the nearer lens. Returns
// `point.width` if there is no gap or the lens is not chosen automatically.
double SnapWidthOutOfLensGap(const OpticsState& state, const OpticsPoint& point,
                             double throw_distance);

// Clamps `point.width` to what the lenses can produce at `throw_distance`.
double ClampWidthToLensRange(const OpticsState& state, const OpticsPoint& point,
                             double throw_distance);

struct WidthRequestResult {
  bool applied = false;
  double requested_width = 0;
  double width = 0;
  double throw_ratio = 0;
};

// Applies `inputs.requested_width`. Without a scene distance, the throw distance is derived from
// the current width and throw ratio. A request of 0 is not applied.
WidthRequestResult ApplyWidthRequest(const OpticsState& state, const OpticsInputs& inputs);

// Returns 1 if the locked lens covers the throw ratio, 0 if not, and -1 if there is no locked lens.
std::int32_t IsThrowWithinLensRange(const OpticsState& state, const OpticsPoint& point,
                                    double throw_ratio);

struct DistanceOptics {
  double width = 0;
  double throw_ratio = 0;
  double distance = 0;
  bool pixel_set = false;
  double pixel_mm = 0;
  bool lux_set = false;
  double lux = 0;
  bool valid = false;
};

// Computes the optics for a new target distance. The width is clamped to the lens range, and the
// mode's pixel size or illuminance is updated. The result is invalid in distance mode.
DistanceOptics OpticsAtDistance(const OpticsState& state, const OpticsInputs& inputs,
                                double target_distance);

}  // namespace kavel
