#include "plugin/base/preference_gradient.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/system/faults.h"
#include "plugin/base/preference_store.h"

namespace kavel {
namespace {

TEST(PreferenceGradient, IsTheDefaultOneUntilTwoKnotsAreStored) {
  host::Session session;
  for (const double stored_count : {0.0, 1.0}) {
    EditPreferences(
        [=](host::BaseContainer& data) { data.SetData(PREFS_KNOT_COUNT, stored_count); });
    const auto gradient = LoadPrefsGradient();
    ASSERT_EQ(gradient->knots.size(), 2u);
    EXPECT_EQ(gradient->mode, host::GradientMode::kAlpha);
    EXPECT_EQ(gradient->knots[0].brightness, 0.27);
    EXPECT_EQ(gradient->knots[1].position, 0.66);
    EXPECT_EQ(gradient->knots[1].interpolation, 3);
  }
}

TEST(PreferenceGradient, KeepsSixteenKnotsAndCountsChanges) {
  host::Session session;
  const std::int32_t revision = PrefsGradientRevision();
  const auto gradient = host::Gradient::Alloc();
  for (int i = 0; i < 20; ++i)
    gradient->knots.push_back({.brightness = i / 20.0, .position = i / 15.0});
  StorePrefsGradient(*gradient);
  EXPECT_EQ(PrefsGradientRevision(), revision + 1);
  gradient->knots.resize(16);
  EXPECT_EQ(LoadPrefsGradient()->knots, gradient->knots);
}

TEST(PreferenceGradient, SamplesBothEndsAndHoldsTheValuesInRange) {
  host::Session session;
  const auto values = SamplePrefsGradient(nullptr, 101);
  ASSERT_TRUE(values);
  EXPECT_EQ(values->front(), 0.27);
  EXPECT_EQ(values->back(), 0);
  // The value is halfway down at the position given by the left knot's bias.
  EXPECT_NEAR((*SampleKnotGradient(DefaultGradientKnots(), std::vector{0.2476 * 0.66}))[0], 0.135,
              1e-12);
  const std::vector<OpacityKnot> steep = {{0, -1}, {1, 3}};
  EXPECT_EQ(SampleKnotGradient(steep, std::vector{0.0, 0.5, 1.0}), (std::vector<double>{0, 1, 1}));

  EXPECT_FALSE(SamplePrefsGradient(nullptr, 1));
  EXPECT_FALSE(SampleKnotGradient(std::span(steep).first(1), std::vector{0.0}));
  host::MakeFail(host::Fault::kGradientRender);
  EXPECT_FALSE(SamplePrefsGradient(nullptr, 2));
}

}  // namespace
}  // namespace kavel
