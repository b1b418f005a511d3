#include "plugin/base/preferences.h"

#include <gtest/gtest.h>

#include <cmath>

#include "host/driver/session.h"
#include "host/system/faults.h"
#include "host/system/system.h"
#include "plugin/base/preference_store.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

void Store(std::int32_t id, double value) {
  EditPreferences([=](host::BaseContainer& data) { data.SetData(id, value); });
}

TEST(Preferences, ReturnDefaultsWhileNothingIsStored) {
  host::Session session;
  host::MakeFail(host::Fault::kWorldData, kPreferencesId, host::kAlways);
  StoreGaugePosition(0.5, 0.5);
  EXPECT_FALSE(EnsurePrefsDefaults());
  EXPECT_EQ(PrefsBodyGlow(), 0.3);
  EXPECT_EQ(PrefsLightKeeperCount(), 3);
  EXPECT_TRUE(PrefsCheckForUpdates());
  EXPECT_FALSE(PrefsLensLoss());
  EXPECT_FALSE(PrefsGaugePosition());
  EXPECT_EQ(PrefsLegendPlacement(), (OverlayPlacement{0, 1, 1}));
  EXPECT_TRUE(PrefsSlideImage().empty());
  EXPECT_EQ(PrefsNetwork().proxy, "");
}

TEST(Preferences, StoreWhatTheUserTypes) {
  struct Case {
    std::int32_t id;
    double typed;
    double stored;
  };
  const Case cases[] = {
      {PREFS_BODY_GLOW, 30, 0.3},             // a percentage
      {PREFS_BODY_GLOW, 0.4, 0.4},            //
      {PREFS_BODY_GLOW, 300, 1},              //
      {PREFS_ICON_SIZE, 30, 30},              // not a fraction
      {PREFS_ICON_SIZE, 5, 12},               //
      {PREFS_HUD_SCALE, 2, 2},                // a fraction that may exceed 1
      {PREFS_SLIDE_IMAGE_WIDTH, 1.5, 0.015},  //
      {PREFS_CHECK_FOR_UPDATES, 0, 0},
  };
  host::Session session;
  for (const Case& c : cases) {
    EXPECT_TRUE(StoreTypedPreference(c.id, c.typed));
    EXPECT_DOUBLE_EQ(PrefsData(c.id).GetFloat(), c.stored) << c.id << ": " << c.typed;
  }
  EXPECT_FALSE(StoreTypedPreference(PREFS_SLIDE_IMAGE, 1));
}

TEST(Preferences, ReadWithinTheirLimitsWhateverIsStored) {
  host::Session session;
  Store(PREFS_LIGHT_KEEPER_COUNT, 2.5);
  EXPECT_EQ(PrefsLightKeeperCount(), 3);
  Store(PREFS_LIGHT_KEEPER_COUNT, 250);
  EXPECT_EQ(PrefsLightKeeperCount(), 100);
  Store(PREFS_PANEL_OPACITY, std::nan(""));
  EXPECT_EQ(PrefsPanelOpacity(), 0.2);
  Store(PREFS_GAUGE_X, 0.5);
  Store(PREFS_GAUGE_Y, -0.2);
  EXPECT_FALSE(PrefsGaugePosition());
}

TEST(Preferences, GaugePositionIsResetWithItsOrientation) {
  host::Session session;
  StoreGaugePosition(0.25, 3);
  EXPECT_EQ(PrefsGaugePosition(), std::pair(0.25, 1.0));
  StoreTypedPreference(PREFS_GAUGE_HORIZONTAL, 1);
  EXPECT_FALSE(PrefsGaugePosition());
  StoreGaugePosition(0.25, 0.5);
  StoreGaugePosition(-0.1, 0.5);
  EXPECT_FALSE(PrefsGaugePosition());
}

TEST(Preferences, RoundAndResetWhatIsDragged) {
  host::Session session;
  StoreGaugeSize(0.12345, 7.5);
  EXPECT_DOUBLE_EQ(PrefsGaugeLength(), 0.124);
  EXPECT_EQ(PrefsGaugeThickness(), 8);
  StoreHudPlacement({0.12349, 2, 10});
  EXPECT_EQ(PrefsHudPlacement(), (OverlayPlacement{0.123, 1, 4}));
  ResetDisplayPreferences();
  EXPECT_EQ(PrefsGaugeLength(), 0.9);
  EXPECT_EQ(PrefsHudPlacement(), (OverlayPlacement{0, 1, 1}));

  const ViewRange view = {100, 300, 50, 50};
  EXPECT_EQ(RangeFractionX(view, 150), 0.25);
  EXPECT_EQ(RangeFractionX(view, 999), 1);
  EXPECT_EQ(RangeFractionY(view, 60), 0);
}

TEST(Preferences, SurviveARestartOfTheHost) {
  const ScratchFolder folder;
  const host::SessionOptions options = {.preferences = folder.Path() / "preferences"};
  {
    host::Session session(options);
    StoreTypedPreference(PREFS_LENS_LOSS, 1);
    EditPreferences([](host::BaseContainer& data) {
      data.SetData(PREFS_PROXY, "http://me:secret@proxy:80");
      data.SetData(PREFS_CERTIFICATE_BUNDLE, host::Filename("/certificates/company.pem"));
    });
  }
  host::Session session(options);
  EXPECT_TRUE(PrefsLensLoss());
  EXPECT_EQ(PrefsNetwork().proxy, "http://me:secret@proxy:80");
  EXPECT_EQ(PrefsNetwork().certificate_bundle, "/certificates/company.pem");
}

}  // namespace
}  // namespace kavel
