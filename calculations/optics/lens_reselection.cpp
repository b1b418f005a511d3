/*
 * Picks a lens by comparing a throw ratio with each lens's window in one pass, which counts the
 * covering lenses and remembers the nearest window in case there are none. A separate step derives
 * that ratio from a scene distance and the image width, and yields nothing when the lens is fixed
 * or the lengths are too small. The caller joins the two steps; no state is kept between calls.
 */
#include "calculations/optics/lens_reselection.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace kavel {
namespace {

// Returns the distance from a ratio to a window that does not cover it.
double DistanceToWindow(const LensThrowWindow& window, double tr) {
  const double low = window.tr_min, high = window.tr_max;
  if (low > 0 && high > 0) return tr < low ? low - tr : tr - high;
  // With one usable bound the window is a single point, and max drops the empty side: bounds 0 and
  // 1.5 put a ratio of 1.2 at distance 0.3.
  if (low > 0 || high > 0) return std::abs(tr - std::max(low, high));
  return std::numeric_limits<double>::infinity();
}

}  // namespace

LensChoice ChooseLensForThrowRatio(const std::vector<LensThrowWindow>& windows,
                                   std::int32_t current_lens_id, double tr) {
  LensChoice choice{.lens_id = current_lens_id};
  if (tr <= kSmallestRatio) return choice;

  std::int32_t first_covering = 0, nearest = 0;
  bool current_covers = false;
  double smallest_distance = std::numeric_limits<double>::infinity();
  for (const LensThrowWindow& window : windows) {
    if (LensWindowCovers(window, tr)) {
      ++choice.match_count;
      // 0 means none found yet, so lens ids must be positive. The loop still runs on, because the
      // current lens may come later and each match is counted.
      if (first_covering == 0) first_covering = window.lens_id;
      current_covers = current_covers || window.lens_id == current_lens_id;
    } else if (const double distance = DistanceToWindow(window, tr); distance < smallest_distance) {
      smallest_distance = distance;
      nearest = window.lens_id;
    }
  }
  if (choice.match_count > 0) {
    if (!current_covers) choice.lens_id = first_covering;
  } else if (nearest > 0 && !FindLensWindow(windows, current_lens_id)) {
    choice.lens_id = nearest;
    choice.from_gap_fallback = true;
  }
  choice.switched = choice.lens_id != current_lens_id;
  return choice;
}

std::optional<double> ThrowRatioFromDistance(const OpticsState& state, const OpticsInputs& inputs,
                                             double scene_distance) {
  const bool chooses_lens = state.db_mode && !state.lens_locked;
  // The width test also keeps the divisor below away from zero.
  const bool measured = scene_distance > ShortestLength(state.unit_scale) &&
                        inputs.width > SceneLength(1e-4, state.unit_scale);
  if (!chooses_lens || !measured) return std::nullopt;
  return scene_distance / inputs.width;
}

}  // namespace kavel
