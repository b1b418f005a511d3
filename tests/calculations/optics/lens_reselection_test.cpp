/*
 * Checks which lens is chosen for a throw ratio, and when a distance yields a ratio at all.
 */
#include "calculations/optics/lens_reselection.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

LensThrowWindow Window(std::int32_t lens, double low, double high) {
  return {.lens_id = lens, .tr_min = low, .tr_max = high};
}

TEST(LensReselection, KeepsTheCurrentLensWhereItCan) {
  // 0 stands for a missing bound: lens 4 has no range and lens 5 just an upper end, so neither
  // counts as covering a ratio.
  const std::vector<LensThrowWindow> windows = {Window(1, 1, 2), Window(2, 1.5, 3), Window(3, 4, 4),
                                                Window(4, 0, 0), Window(5, 0, 6)};
  // In a gap the nearest bound wins: 3.5 is 0.5 from both 3 and 4, so the earlier lens 2 is taken,
  // 3.6 is nearer to 4, and 5.2 is 0.8 from the 6 of lens 5 but 1.2 from 4.
  const struct {
    const char* what;
    std::int32_t current;
    double tr;
    LensChoice choice;
  } cases[] = {
      {"no ratio", 9, 0.0009, {9, 0, false, false}},
      {"current covers among several", 2, 1.8, {2, 2, false, false}},
      {"first that covers", 3, 1.8, {1, 2, true, false}},
      {"in a gap, current is one of them", 4, 3.2, {4, 0, false, false}},
      {"in a gap, equally near", 9, 3.5, {2, 0, true, true}},
      {"in a gap, nearer above", 9, 3.6, {3, 0, true, true}},
      {"in a gap, nearer to a single bound", 9, 5.2, {5, 0, true, true}},
  };
  for (const auto& c : cases) {
    const LensChoice choice = ChooseLensForThrowRatio(windows, c.current, c.tr);
    EXPECT_EQ(choice.lens_id, c.choice.lens_id) << c.what;
    EXPECT_EQ(choice.match_count, c.choice.match_count) << c.what;
    EXPECT_EQ(choice.switched, c.choice.switched) << c.what;
    EXPECT_EQ(choice.from_gap_fallback, c.choice.from_gap_fallback) << c.what;
  }
}

TEST(LensReselection, RatioFollowsTheDistanceWhereTheLensIsFree) {
  OpticsState state = {.db_mode = true};
  // 300 / 200 = 1.5. A tiny width, a tiny distance or a locked lens gives no ratio.
  EXPECT_EQ(ThrowRatioFromDistance(state, {.width = 200}, 300), 1.5);
  EXPECT_EQ(ThrowRatioFromDistance(state, {.width = 0.01}, 300), std::nullopt);
  EXPECT_EQ(ThrowRatioFromDistance(state, {.width = 200}, 0.001), std::nullopt);
  state.lens_locked = true;
  EXPECT_EQ(ThrowRatioFromDistance(state, {.width = 200}, 300), std::nullopt);
}

}  // namespace
}  // namespace kavel
