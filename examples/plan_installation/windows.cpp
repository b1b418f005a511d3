// The preferences, the attribute manager, the configuration panel and the Projector Manager.
#include <algorithm>
#include <utility>

#include "host/plugins/command_data.h"
#include "host/system/answers.h"
#include "plugin/base/preference_ids.h"
#include "plugin/base/preference_store.h"
#include "plugin/configuration/config_fields.h"
#include "plugin/configuration/configuration.h"
#include "plugin/interaction/interaction.h"
#include "plugin/manager/manager.h"
#include "steps.h"

namespace show {
namespace {

using namespace kavel;

// The number that a gadget draws after a label.
std::string NumberAfter(const std::vector<std::string>& texts, const std::string& label) {
  // Searches from the back, so the last of several equal labels counts. The base of a reverse
  // iterator is the element after the one found, which is the value. It is begin() if the label is
  // missing and end() if nothing follows the label; both fail below.
  const auto value = std::find(texts.rbegin(), texts.rend(), label).base();
  Require(value != texts.begin() && value != texts.end(), "Nothing shows \"" + label + "\".");
  // Cuts the unit off: "12.40 m" gives "12.40". A text without a space is kept whole.
  return value->substr(0, value->find(' '));
}

// Both forms: a model of the catalogue, and a projector that the user describes.
void SavePanel(const Studio& studio, const std::string& suffix) {
  host::CallCommand(kProjectorConfigCommand);
  host::WindowDriver panel(kProjectorConfigCommand);
  studio.SaveWindow(panel, "panel" + suffix + ".png");
  // Remembered before the switch to "Custom" and chosen again afterwards, so that the next call
  // starts from the same form.
  const std::string kind = panel.State(CONFIG_TYPE).text;
  panel.Choose(CONFIG_TYPE, "Custom");
  studio.SaveWindow(panel, "panel_custom" + suffix + ".png");
  panel.Choose(CONFIG_TYPE, kind);
  panel.ClickCloseBox();
  studio.Wait();
}

void Group(const Studio& studio, host::WindowDriver& manager,
           const std::vector<const char*>& members, const char* name) {
  std::int32_t qualifier = 0;
  for (const char* member : members) {
    // The first click has no qualifier and starts a new selection; exchange then leaves QCTRL for
    // the others, which add to it.
    manager.ClickText(kManagerList, member, {.qualifier = std::exchange(qualifier, host::QCTRL)});
    studio.Wait();
  }
  // Set before the click, because the button asks for the name at once.
  host::AnswerRename(name);
  manager.ClickText(kManagerButtons, "Group");
  studio.Wait();
}

// Clicks the switch of a row in the column with that head.
void Toggle(const Studio& studio, host::WindowDriver& manager, const char* row, const char* head) {
  // Takes x from the column's head and y from the row's name, since the switch itself has no text
  // to look for.
  manager.Click(kManagerList,
                host::PixelPoint{manager.FindText(kManagerList, head).value().Centre().x,
                                 manager.FindText(kManagerList, row).value().Centre().y});
  studio.Wait();
}

}  // namespace

void SetPreferences(const Studio& studio) {
  Say("\nIn the preferences, give up to 8 projectors a real light; then set the viewport up.");
  host::AttributeManager preferences;
  Require(preferences.ShowPreferences(kPreferencesId), "The preferences do not open.");
  host::WindowDriver page(preferences);
  page.Enter(PREFS_LIGHT_KEEPER_COUNT, "8");
  page.Enter(PREFS_SLIDE_TITLE_SIZE, "22");
  studio.Wait();
  studio.SaveWindow(page, "preferences.png");
  host::CallCommand(kViewportSetupCommand);
  studio.Wait();
}

Figures InspectProjectors(const Studio& studio) {
  Say(std::string("\nSelect \"") + kWest + "\" and read its attributes and its configuration.");
  // The attribute manager follows the selection, so the projector is selected before it opens.
  studio.Select(&studio.Object(kWest));
  host::AttributeManager attributes;
  Require(attributes.ShowSelection(), "The attribute manager does not open.");
  host::WindowDriver window(attributes);

  window.Reveal(PROJECTOR_INFO_SHEET.id);
  studio.SaveWindow(window, "data_sheet.png");
  window.Resize({440, 470});
  window.Reveal(PROJECTOR_CALC_BLOCK.id);
  // Read before SavePanel changes the projector's type for a while, so the figures belong to the
  // state in calculation.png.
  const std::vector<std::string> shown = window.DrawnTexts(PROJECTOR_CALC_BLOCK.id);
  studio.SaveWindow(window, "calculation.png");
  SavePanel(studio, "");

  host::SetTheme(host::Theme::Light());
  studio.SaveWindow(window, "calculation_light.png");
  SavePanel(studio, "_light");
  // Later steps save their pictures in the dark theme again.
  host::SetTheme(host::Theme::Dark());

  // The labels have to equal the drawn texts exactly, because NumberAfter compares whole strings.
  return {.distance = NumberAfter(shown, "Distance from target"),
          .pixel = NumberAfter(shown, "Pixel size"),
          .lux = NumberAfter(shown, "Illuminance")};
}

void GroupProjectors(const Studio& studio) {
  Say("\nGroup the projectors in the manager, and lock the three that are final.");
  host::CallCommand(kProjectorManagerCommand);
  host::WindowDriver manager(kProjectorManagerCommand);
  manager.Resize({540, 200});
  Group(studio, manager, {kWest, kCentre, kEast}, "Facade");
  Group(studio, manager, {kBalcony}, "Accents");
  // The balcony's projector stays unlocked.
  for (const char* name : {kWest, kCentre, kEast}) Toggle(studio, manager, name, "LK");
  studio.SaveWindow(manager, "manager.png");
  manager.ClickCloseBox();
  // Drops the selection that the clicks in the manager have left.
  studio.Select(nullptr);
}

}  // namespace show
