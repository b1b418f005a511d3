// The optics solver: derives a consistent image width, throw distance, throw ratio, pixel size and
// illuminance from a projector's settings and the user's inputs. Lengths are in scene units. Pure;
// thread-safe.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/optics/lens_choice.h"
#include "engine/optics/lens_windows.h"
#include "engine/optics/optics_state.h"

namespace kavel {

struct OpticsSolution {
  double width = 0;
  double distance = 0;
  double throw_ratio = 0;
  double pixel_mm = 0;
  double lux = 0;
  double height = 0;
  double wanted_width = 0;     // the mode's width, before clamping to the lens range
  double needed_distance = 0;  // distance at which the lenses can produce wanted_width
  double pixel_request_mm = 0;
  double lux_request = 0;
  bool store_sw_request = false;  // the object should store `requested_width`
  double requested_width = 0;
  double tr_min = 0.01;  // the range in use
  double tr_max = 100;
  bool tr_range_trusted = false;
  double min_distance = 0;  // distance range of the lenses at this width
  double max_distance = 0;
  double lumens_out = 0;  // after lens loss
  double lens_loss_percent = 0;
  std::int32_t lens_count = -1;  // lenses that cover the throw ratio; -1 when not counted
  OpticsStatus status = kFeasible;
  std::int32_t display_h = 0;  // resolution including quad-pixel drive
  std::int32_t display_v = 0;
  std::vector<LensThrowWindow> windows;
  std::int32_t selected_window = -1;  // index of the selected lens in `windows`
};

// Never fails: missing inputs get defaults, and lower limits prevent division by zero.
OpticsSolution SolveOptics(const OpticsState& state, const OpticsInputs& inputs);

}  // namespace kavel
