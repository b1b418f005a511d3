// Keeps a projector's image width, throw distance and throw ratio within what its lenses reach:
// the range at a width, widths bounded to it and moved out of the gap between two lenses. Lengths
// are in scene units. Pure functions; safe on any thread.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/optics/lens_choice.h"
#include "engine/optics/optics_state.h"

namespace kavel {

ThrowRatioRange ThrowRatioRangeAt(const OpticsState& state, const OpticsPoint& point);

// The width at which the picture thrown over `throw_distance` leaves the gap between two lenses for
// the edge of one: the selected lens when it borders the gap, else the nearer. The width of `point`
// when there is no gap, or no choice of lenses.
double SnapWidthOutOfLensGap(const OpticsState& state, const OpticsPoint& point,
                             double throw_distance);

// The width of `point` bounded so that the lenses reach it over `throw_distance`.
double ClampWidthToLensRange(const OpticsState& state, const OpticsPoint& point,
                             double throw_distance);

struct WidthRequestResult {
  bool applied = false;
  double requested_width = 0;
  double width = 0;
  double throw_ratio = 0;
};

// Answers the request in `requested_width`. Without a scene distance the throw distance follows
// from the present width and throw ratio. A request of 0 is not applied.
WidthRequestResult ApplyWidthRequest(const OpticsState& state, const OpticsInputs& inputs);

// 1 when a locked lens reaches the throw ratio, 0 when it does not; -1 without such a lens.
std::int32_t IsThrowWithinLensRange(const OpticsState& state, const OpticsPoint& point,
                                    double throw_ratio);

// The throw ratio at which the object chooses its lens anew; nothing when it does not choose.
std::optional<double> ThrowRatioFromDistance(const OpticsState& state, const OpticsInputs& inputs,
                                             double scene_distance);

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

// The optics at a new target distance: the width stays within what the lens allows, and the pixel
// size or illuminance of its mode follows. Not valid where the distance is what the user gave.
DistanceOptics OpticsAtDistance(const OpticsState& state, const OpticsInputs& inputs,
                                double target_distance);

}  // namespace kavel
