// Chooses a lens by the throw ratio alone. Only calculations use this: the product's lens search,
// in plugin/projector/optics, may decide otherwise. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/optics/lens_windows.h"
#include "engine/optics/optics_state.h"

namespace kavel {

struct LensChoice {
  std::int32_t lens_id = 0;
  std::int32_t match_count = 0;  // lenses that cover the ratio
  bool switched = false;
  bool from_gap_fallback = false;  // no lens covers the ratio; the nearest was taken
};

// Chooses the lens for a throw ratio; `windows` must be sorted by preference. Keeps the current
// lens if it covers the ratio, or if no lens does and it belongs to the projector.
LensChoice ChooseLensForThrowRatio(const std::vector<LensThrowWindow>& windows,
                                   std::int32_t current_lens_id, double tr);

// Returns the throw ratio at which the lens is chosen again, or nullopt if it stays.
std::optional<double> ThrowRatioFromDistance(const OpticsState& state, const OpticsInputs& inputs,
                                             double scene_distance);

}  // namespace kavel
