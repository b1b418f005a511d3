/*
 * Works the preferences page as a user does and follows each change to its destination. A window
 * driver types, clicks and drags in the page, and the results are read from the getters, the
 * stored container, the materials of a scene and the projectors in it. One test skips the window
 * and sets parameters on an allocated page directly, to compare values and counts of events.
 * Percentages in the page are fractions in the store, so a typed 45 is read as 0.45.
 */
#include "host/plugins/preferences_page.h"

#include <gtest/gtest.h>

#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "host/system/answers.h"
#include "host/system/faults.h"
#include "host/system/preferences.h"
#include "plugin/base/preference_gradient.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/parameters.h"
#include "plugin/shaders/shaders.h"
#include "tests/support/projector_scene.h"
#include "tests/support/servers/update_site.h"

namespace kavel {
namespace {

using host::GadgetIdOf;
using host::GeData;
using host::ParameterPart;

class PreferencesPage : public ProjectorScene {
 protected:
  host::WindowDriver Open() {
    EXPECT_TRUE(manager_.ShowPreferences(kPreferencesId));
    return host::WindowDriver(manager_);
  }

  // Kept in the fixture because the drivers that Open returns go on working with it after the
  // call.
  host::AttributeManager manager_;
};

TEST_F(PreferencesPage, EverySettingHasALabelAndTheRangeThatIsStored) {
  host::WindowDriver page = Open();
  EXPECT_EQ(page.State(host::kAttributeHeading).text, "Kavel Engine");
  host::Description description;
  ASSERT_TRUE(description.LoadDescription(kPreferencesId));
  for (const PrefsDefaultRow& row : PrefsDefaultRows()) {
    if (row.id == PREFS_GAUGE_X || row.id == PREFS_GAUGE_Y) continue;  // set by dragging only
    SCOPED_TRACE(row.id);
    EXPECT_NE(page.State(GadgetIdOf(row.id, ParameterPart::kLabel)).text, "");
    EXPECT_EQ(page.State(row.id).value.GetFloat(), row.default_value);
    const host::BaseContainer& settings = *description.GetParameter(row.id);
    // A description without limits counts as 0 to 1 here, so a setting that declares none must be
    // stored with that range.
    EXPECT_EQ(settings.GetFloat(host::DESC_MINIMUM, 0), row.minimum);
    EXPECT_EQ(settings.GetFloat(host::DESC_MAXIMUM, 1), row.maximum);
  }
}

TEST_F(PreferencesPage, EditsReachTheGetters) {
  host::WindowDriver page = Open();
  // Stored first, so that the check below that no position is left has something that had to be
  // cleared.
  StoreGaugePosition(0.5, 0.5);
  page.Enter(PREFS_BODY_GLOW, "45");
  page.Enter(PREFS_HUD_SCALE, "250");
  page.Enter(PREFS_ICON_SIZE, "900");
  page.Click(PREFS_LENS_LOSS);
  page.Choose(PREFS_GAUGE_HORIZONTAL, "Horizontal");
  // The answer has to be waiting before the click, because the click is what opens the dialog.
  host::AnswerFileDialog("logo.png");
  page.Click(GadgetIdOf(PREFS_SLIDE_IMAGE, ParameterPart::kBrowse));

  EXPECT_DOUBLE_EQ(PrefsBodyGlow(), 0.45);
  EXPECT_EQ(PrefsHudPlacement().scale, 2.5);
  // The typed 900 is beyond the range and comes back as 64.
  EXPECT_EQ(PrefsIconSize(), 64);
  EXPECT_TRUE(PrefsLensLoss() && PrefsGaugeHorizontal());
  EXPECT_FALSE(PrefsGaugePosition());
  EXPECT_EQ(PrefsSlideImage(), "logo.png");

  page.Click(PREFS_RESET_DISPLAY);
  // The page shows the reset values once the pending work is done. The reset returns the HUD scale
  // to 100 % but leaves the body glow at the typed 45 %.
  host::RunUntilIdle();
  EXPECT_EQ(page.State(PREFS_HUD_SCALE).text, "100 %");
  EXPECT_EQ(page.State(PREFS_BODY_GLOW).text, "45 %");

  StoreGaugeSize(0.5, 9);  // as a drag in the viewport does
  // Storing goes past the page, so the signal is needed for the field to follow the new thickness.
  SignalPrefsChanged();
  host::RunUntilIdle();
  EXPECT_EQ(page.State(PREFS_GAUGE_THICKNESS).text, "9");
}

TEST_F(PreferencesPage, TheGlowReachesTheMaterialsOfTheActiveDocument) {
  const auto add = [this](MaterialMark mark) {
    host::BaseMaterial* material =
        document_->InsertMaterial(host::BaseMaterial::Alloc(host::Mmaterial));
    Set(*material, MATERIAL_MARK, mark);
    return material;
  };
  const host::BaseMaterial* body = add(MaterialMark::kBody);
  const host::BaseMaterial* part = add(MaterialMark::kPart);
  host::WindowDriver page = Open();
  page.Enter(PREFS_BODY_GLOW, "50");
  // The two marks take the glow in different parameters: a body in its mix strength, a part in its
  // brightness. Both get the fraction, so 50 arrives as 0.5.
  EXPECT_EQ(Get(*body, GLOW_MIX_STRENGTH), 0.5);
  page.Enter(PREFS_PART_GLOW, "25");
  EXPECT_EQ(Get(*part, GLOW_BRIGHTNESS), 0.25);
}

TEST_F(PreferencesPage, ProjectorsFollowTheLossAndTheSlideSettings) {
  const host::BaseObject& projector = AddCustom();
  const std::uint32_t described = projector.GetDirty(host::DIRTYFLAGS_DESCRIPTION);
  host::WindowDriver page = Open();
  // The click happens while an empty document is active. The projector is checked after its own
  // document is active again, and must by then be marked as changed.
  host::SetActiveDocument(host::InsertDocument(host::BaseDocument::Alloc()));
  page.Click(PREFS_LENS_LOSS);
  host::SetActiveDocument(projector.GetDocument());
  EXPECT_GT(projector.GetDirty(host::DIRTYFLAGS_DESCRIPTION), described);

  const host::BaseList2D* slide = Get(projector.Data(), PROJECTOR_SLIDE_MATERIAL).Target();
  ASSERT_NE(slide, nullptr);
  // The card is expected to be the first shader of the slide material. The slide settings below go
  // straight into its parameters.
  const host::BaseShader* card = static_cast<const host::BaseMaterial*>(slide)->GetFirstShader();
  ASSERT_NE(card, nullptr);
  page.Enter(PREFS_SLIDE_TITLE_SIZE, "50");
  EXPECT_EQ(Get(*card, CARD_TITLE_SCALE), 0.5);
  page.Enter(PREFS_SLIDE_IMAGE_WIDTH, "25");
  EXPECT_EQ(Get(*card, CARD_IMAGES[0].size), 0.25);
  page.Enter(PREFS_SLIDE_IMAGE, "logo.png");
  EXPECT_EQ(Get(*card, CARD_IMAGES[0].file), "logo.png");
}

TEST_F(PreferencesPage, ConvertsValuesAndRaisesEventsOnlyForTheScene) {
  const auto page = host::PreferencesPage::Alloc(kPreferencesId);
  // Each row gives a value to set, the value read back and the number of events raised. So 30
  // becomes 0.3, a count of 2.5 becomes 3 and false becomes 0, while the two network settings
  // raise no event. The unknown id 77 is accepted and echoed but must not reach the store.
  const struct {
    std::int32_t id;
    GeData given, shown;
    int events;
  } cases[] = {{PREFS_BODY_GLOW, 30, 0.3, 1},
               {PREFS_SLIDE_IMAGE_WIDTH, 1.5, 0.015, 1},
               {PREFS_LIGHT_KEEPER_COUNT, 2.5, 3, 1},
               {PREFS_BEAM_FADE, false, 0, 1},
               {PREFS_PROXY, "", "", 0},
               {PREFS_CERTIFICATE_BUNDLE, host::Filename(), host::Filename(), 0},
               {77, 1.5, 1.5, 0}};
  for (const auto& [id, given, shown, events] : cases) {
    const int before = host::GetLoopState().events_raised;
    GeData value;
    ASSERT_TRUE(page->SetParameter(id, given) && page->GetParameter(id, value));
    EXPECT_EQ(value, shown) << id;
    // The counter runs on from case to case, so the difference is what counts.
    EXPECT_EQ(host::GetLoopState().events_raised - before, events) << id;
  }
  EXPECT_FALSE(PrefsCopy().Has(77));
}

TEST_F(PreferencesPage, TheGradientIsEditedByItsKnots) {
  host::WindowDriver page = Open();
  const std::int32_t revision = PrefsGradientRevision();
  page.Click(PREFS_BEAM_GRADIENT, host::PixelPoint{5, 25});
  EXPECT_EQ(PrefsGradientRevision(), revision) << "selecting a knot changes nothing";

  const int width = page.State(PREFS_BEAM_GRADIENT).place.width;
  // The drag starts 20 pixels inside the right edge, away from the existing knots, and ends 50
  // pixels beyond it. The new knot is held at 1 instead of leaving the gradient, and it is
  // appended after the default ones.
  page.Drag(PREFS_BEAM_GRADIENT, {{width - 20, 10}, {width + 50, 10}});
  std::vector<OpacityKnot> expected = DefaultGradientKnots();
  expected.push_back({1, 0, 0.5, 3});
  EXPECT_EQ(ReadGradientKnots(PrefsCopy()), expected);
  EXPECT_GT(PrefsGradientRevision(), revision);
}

TEST_F(PreferencesPage, TheDiagnosisNamesTheRouteButNoPassword) {
  UpdateSite site;
  const ProxyServer proxy;
  host::WindowDriver page = Open();
  page.Click(PREFS_DIAGNOSE_CONNECTION);
  // Nothing clears the prompts between the clicks, so the index counts the diagnoses so far. The
  // call to at throws if a click brought no message.
  const std::string direct = host::ShownTexts(host::PromptKind::kMessage).at(0);
  EXPECT_NE(direct.find("\n\nProxy: direct"), std::string::npos) << direct;
  EXPECT_EQ(direct.find("(none)"), std::string::npos) << direct;

  // The number 8080 stands where a string is required. The diagnosis must name this fault and not
  // quietly report a direct connection.
  site.Deploy("proxy", 8080);
  page.Click(PREFS_DIAGNOSE_CONNECTION);
  const std::string unusable = host::ShownTexts(host::PromptKind::kMessage).at(1);
  EXPECT_TRUE(unusable.starts_with(
      "\"proxy\" in the deployment file cannot be used: it is not a string.\n\n"
      "Proxy: not usable (deployment)\n"))
      << unusable;

  const std::string address = "http://crew:wrong@" + proxy.Address();
  page.Enter(PREFS_PROXY, address);
  page.Click(PREFS_DIAGNOSE_CONNECTION);
  const std::string routed = host::ShownTexts(host::PromptKind::kMessage).at(2);
  EXPECT_EQ(PrefsNetwork().proxy, address);
  // The typed address takes precedence over the entry in the deployment file, which is still
  // unusable at this point. It is stored with its user and password, but the message shows just
  // the host part and where it came from.
  EXPECT_NE(routed.find(proxy.Address() + " (preferences)\nCompany certificate: "),
            std::string::npos)
      << routed;
  EXPECT_EQ(routed.find("crew"), std::string::npos) << routed;
  EXPECT_EQ(routed.find(":wrong"), std::string::npos) << routed;
}

TEST_F(PreferencesPage, DoesNotOpenWithoutItsContainer) {
  host::ForgetPreferences();
  // With kAlways the fault stays in place, so a second attempt to get the container fails as well.
  host::MakeFail(host::Fault::kWorldData, kPreferencesId, host::kAlways);
  EXPECT_FALSE(manager_.ShowPreferences(kPreferencesId));
}

}  // namespace
}  // namespace kavel
