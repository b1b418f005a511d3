/*
 * Ranks the candidates that have a stamp, then hands out the budget greedily in that order.
 */
#include "engine/beam/light_budget.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace kavel {

std::vector<bool> ChooseLightKeepers(std::span<const LightCandidate> candidates,
                                     std::int32_t budget) {
  std::vector<std::size_t> order;
  for (std::size_t i = 0; i < candidates.size(); ++i) {
    if (candidates[i].stamp > 0) order.push_back(i);
  }
  // Stable, because copies share their original's stamp and must not take turns.
  std::ranges::stable_sort(order, std::greater(), [&](std::size_t i) {
    // True ranks above false, so the stamp decides only between candidates with equal `rendered`.
    return std::pair(candidates[i].rendered, candidates[i].stamp);
  });

  std::vector<bool> keeps(candidates.size());
  for (const std::size_t i : order) {
    // With a budget of 3, units of 2, 2 and 1 keep the first and third.
    keeps[i] = candidates[i].units <= budget;
    if (keeps[i]) budget -= candidates[i].units;
  }
  return keeps;
}

}  // namespace kavel
