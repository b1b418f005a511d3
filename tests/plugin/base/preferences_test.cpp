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

TEST(Preferences, AnswerTheirDefaultsWhileNothingIsKept) {
  host::Session session;
  host::MakeFail(host::Fault::kWorldData, kPreferencesId, host::kAlways);
  SetPrefsPair1023(0.5, 0.5);
  EXPECT_FALSE(EnsurePrefsDefaults());
  EXPECT_EQ(PrefsValue1000(), 0.3);
  EXPECT_EQ(PrefsCount1051(), 3);
  EXPECT_TRUE(PrefsFlag1090());
  EXPECT_FALSE(PrefsFlag1170());
  EXPECT_FALSE(PrefsPair1023());
  EXPECT_EQ(PrefsOverlayPlacement1070(), (OverlayPlacement{0, 1, 1}));
  EXPECT_TRUE(PrefsFilename1180().empty());
  EXPECT_EQ(PrefsNetwork().proxy, "");
}

TEST(Preferences, StoreWhatTheUserTypes) {
  struct Case {
    std::int32_t id;
    double typed;
    double stored;
  };
  const Case cases[] = {
      {1000, 30, 0.3},     // a percentage
      {1000, 0.4, 0.4},    //
      {1000, 300, 1},      //
      {1010, 30, 30},      // no fraction
      {1010, 5, 12},       //
      {1062, 2, 2},        // a fraction that may exceed 1
      {1182, 1.5, 0.015},  //
      {1090, 0, 0},
  };
  host::Session session;
  for (const Case& c : cases) {
    EXPECT_TRUE(StoreTypedPreference(c.id, c.typed));
    EXPECT_DOUBLE_EQ(PrefsData(c.id).GetFloat(), c.stored) << c.id << ": " << c.typed;
  }
  EXPECT_FALSE(StoreTypedPreference(1180, 1));
}

TEST(Preferences, ReadWithinTheirLimitsWhateverIsStored) {
  host::Session session;
  Store(1051, 2.5);
  EXPECT_EQ(PrefsCount1051(), 3);
  Store(1051, 250);
  EXPECT_EQ(PrefsCount1051(), 100);
  Store(1012, std::nan(""));
  EXPECT_EQ(PrefsValue1012(), 0.2);
  Store(1023, 0.5);
  Store(1024, -0.2);
  EXPECT_FALSE(PrefsPair1023());
}

TEST(Preferences, PairIsForgottenWithItsScale) {
  host::Session session;
  SetPrefsPair1023(0.25, 3);
  EXPECT_EQ(PrefsPair1023(), std::pair(0.25, 1.0));
  StoreTypedPreference(1020, 1);
  EXPECT_FALSE(PrefsPair1023());
  SetPrefsPair1023(0.25, 0.5);
  SetPrefsPair1023(-0.1, 0.5);
  EXPECT_FALSE(PrefsPair1023());
}

TEST(Preferences, RoundAndResetWhatIsDragged) {
  host::Session session;
  SetPrefs1021And1022(0.12345, 7.5);
  EXPECT_DOUBLE_EQ(PrefsValue1022(), 0.124);
  EXPECT_EQ(PrefsValue1021(), 8);
  StoreOverlayPlacement1060({0.12349, 2, 10});
  EXPECT_EQ(PrefsOverlayPlacement1060(), (OverlayPlacement{0.123, 1, 4}));
  ResetDisplayPreferences();
  EXPECT_EQ(PrefsValue1022(), 0.9);
  EXPECT_EQ(PrefsOverlayPlacement1060(), (OverlayPlacement{0, 1, 1}));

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
    StoreTypedPreference(1170, 1);
    EditPreferences([](host::BaseContainer& data) {
      data.SetData(1190, "http://me:secret@proxy:80");
      data.SetData(1191, host::Filename("/certificates/company.pem"));
    });
  }
  host::Session session(options);
  EXPECT_TRUE(PrefsFlag1170());
  EXPECT_EQ(PrefsNetwork().proxy, "http://me:secret@proxy:80");
  EXPECT_EQ(PrefsNetwork().certificate_bundle, "/certificates/company.pem");
}

}  // namespace
}  // namespace kavel
