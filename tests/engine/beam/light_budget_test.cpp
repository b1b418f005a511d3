/*
 * Checks which lights stay on when their costs must fit a budget, giving one flag per candidate in
 * input order.
 */
#include "engine/beam/light_budget.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(LightBudget, GoesToTheLatestSelectionsThatFit) {
  // A light that costs too much is passed over without ending the search: with budget 3, 9 needs
  // 4, 8 takes 2, 7 no longer fits and 6 takes the last unit. Selections of 0 or -1 are refused
  // even with budget to spare, and on a tie the earlier entry wins.
  const struct {
    std::vector<LightCandidate> candidates;
    std::int32_t budget;
    std::vector<bool> keeps;
  } cases[] = {
      {{{1, 1}, {2, 1}, {3, 1}, {4, 1}}, 3, {false, true, true, true}},
      {{{0, 1}, {7, 1}, {-1, 1}}, 3, {false, true, false}},
      {{{9, 4}, {8, 2}, {7, 2}, {6, 1}}, 3, {false, true, false, true}},
      {{{5, 1}, {5, 1}}, 1, {true, false}},
      {{{1, 1}, {2, 1}, {3, 1, false}, {4, 1, false}}, 3, {true, true, false, true}},
      {{{1, 1}}, 0, {false}},
  };
  for (const auto& [candidates, budget, keeps] : cases) {
    EXPECT_EQ(ChooseLightKeepers(candidates, budget), keeps);
  }
}

}  // namespace
}  // namespace kavel
