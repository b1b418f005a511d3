// What the careless user does in windows, menus and prompts.
#include <stdexcept>
#include <utility>

#include "engine/update/network_settings.h"
#include "host/dialogs/desktop.h"
#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "host/plugins/commands.h"
#include "host/system/answers.h"
#include "host/system/faults.h"
#include "plugin/base/preference_store.h"
#include "plugin/configuration/config_fields.h"
#include "plugin/configuration/configuration.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/manager/manager.h"
#include "plugin/report/dialog.h"
#include "plugin/report/report.h"
#include "plugin/search/search.h"
#include "tests/module/careless/careless_user.h"
#include "tests/module/careless/window_reading.h"

namespace kavel {
namespace {

// The catalogue browser is modal: BrowseCatalogue opens it over the others.
constexpr std::int32_t kWindowCommands[] = {kSearchCommand, kProjectorConfigCommand,
                                            kProjectorManagerCommand, kInstallationReportCommand};

// The point is relative to the gadget's own corner, so the gadget's position in the window plays
// no part.
bool IsInside(host::PixelPoint at, const host::GadgetState& gadget) {
  return host::Rect{0, 0, gadget.place.width, gadget.place.height}.Contains(at);
}

}  // namespace

// The item is called whatever it is, but it counts as an effect only if its id belongs to a
// registered command.
bool CarelessUser::RunCommand() {
  const std::int32_t id = dice_.Pick(host::MainMenu()).id;
  host::CallCommand(id);
  return host::FindCommand(id) != nullptr;
}

// Throws if a window stays closed, so callers can rely on all of them afterwards. It also sets
// report_, which UseReport and Landmark use without asking whether it is there.
bool CarelessUser::OpenEveryWindow() {
  host::MakeNothingFail();  // this one must succeed
  if (!attributes_.IsOpen()) attributes_.ShowSelection();
  if (!details_.IsOpen()) details_.ShowTool(kLuxMeterTool);
  if (!preferences_.IsOpen()) preferences_.ShowPreferences(kPreferencesId);
  for (const std::int32_t command : kWindowCommands) {
    if (!host::IsWindowOpen(command)) host::CallCommand(command);
    if (!host::IsWindowOpen(command)) throw std::runtime_error("a window does not open");
  }
  if (!attributes_.IsOpen() || !details_.IsOpen() || !preferences_.IsOpen()) {
    throw std::runtime_error("an attribute page does not open");
  }
  report_ = OpenReportDialog();
  return true;
}

void CarelessUser::LeaveFields() {
  for (const std::shared_ptr<host::Window>& window : host::OpenWindows()) {
    host::WindowDriver(*window).ClearFocus();
  }
}

// Both windows get the same size on each reading, so that texts from two readings can be compared.
// Opening the windows also switches off any fault that is set up.
std::map<std::string, std::vector<std::string>> CarelessUser::ReadProjectorWindows() {
  OpenEveryWindow();
  host::WindowDriver attributes(attributes_);
  host::WindowDriver panel(kProjectorConfigCommand);
  // A drawn text is shortened to the room that it has.
  attributes.Resize({600, 700});
  panel.Resize({600, 700});
  std::map<std::string, std::vector<std::string>> read = {{"attributes", ReadWindow(attributes)}};
  // While the button says something else, the panel is left out and the map holds the attributes
  // alone. A caller has to expect either form.
  if (panel.State(CONFIG_APPLY).text != "Apply") return read;
  read["panel"] = ReadWindow(panel);
  // The user may have turned to the models of another series.
  std::erase_if(read["panel"], [](const std::string& line) {
    // ReadWindow starts each line with the gadget's id, which is how the list's line is found.
    return line.starts_with(std::to_string(CONFIG_MODEL_LIST));
  });
  return read;
}

// Both windows must be open already, as they are after ReadProjectorWindows. Closing them first
// makes sure that they are opened afresh for the active document.
void CarelessUser::ReopenProjectorWindows() {
  attributes_.Close();
  host::WindowDriver(kProjectorConfigCommand).ClickCloseBox();
  OpenEveryWindow();
}

bool CarelessUser::ShowDetails() {
  // Half the time an effect is asked for. If the scene has none, the lux meter is shown instead,
  // so a missing effect is no reason to give up.
  const host::BaseList2D* effect = dice_.OneIn(2) ? AnyEffect() : nullptr;
  if (!(effect != nullptr ? details_.ShowNode(*effect) : details_.ShowTool(kLuxMeterTool))) {
    return false;
  }
  host::WindowDriver window(details_);
  UseGadget(window);
  return true;
}

// The buttons of the top bar, which fill the report for the other clicks to work on.
bool CarelessUser::UseReport() {
  // The user may have closed the report in an earlier action. OpenEveryWindow brings it back.
  if (!report_->IsOpen()) return false;
  // The demo stands twice in the list and so comes up in half of the picks.
  const DialogAction quick = dice_.Pick(
      {DialogAction::kDemo, DialogAction::kDemo, DialogAction::kReload, DialogAction::kExport});
  // Rendering every frame takes longer than a few hundred other actions.
  report_->RunAction(dice_.OneIn(20) ? DialogAction::kRenderAll : quick, 0);
  return true;
}

// Only a grouping that adds an undo step counts as an effect. Ungrouping is done too but returns
// false, so it cannot stand in for a grouping that never worked.
bool CarelessUser::Group() {
  if (!host::IsWindowOpen(kProjectorManagerCommand)) return false;
  // Adding to the selection, not replacing it, lets several projectors come together for a group.
  host::GetActiveDocument()->SetActiveObject(AnyProjector(), host::SelectionMode::kAdd);
  // The manager needs a turn of the loop to follow the new selection before its buttons are looked
  // for.
  host::EventAdd();
  host::RunUntilIdle();
  host::WindowDriver manager(kProjectorManagerCommand);
  const std::string button = dice_.OneIn(4) ? "Ungroup" : "Group";
  if (!manager.FindText(kManagerButtons, button)) return false;
  const std::size_t steps_before = host::GetActiveDocument()->GetUndoSteps();
  manager.ClickText(kManagerButtons, button);
  return button == "Group" && host::GetActiveDocument()->GetUndoSteps() > steps_before;
}

bool CarelessUser::UseWindow() {
  // This copy of the pointers keeps the chosen window's object alive even if the click closes it.
  const std::vector<std::shared_ptr<host::Window>> windows = host::OpenWindows();
  if (windows.empty()) return false;
  host::WindowDriver window(*dice_.Pick(windows));
  // One time in 40 the window is closed. Of the remaining cases one in 20 resizes it, about 5% of
  // all, and the others, about 93%, use a gadget.
  if (dice_.OneIn(40)) {
    window.ClickCloseBox();
  } else if (dice_.OneIn(20)) {
    window.Resize({dice_.Below(1400), dice_.Below(900)});
  } else {
    UseGadget(window);
  }
  return true;
}

// Picks a visible gadget, makes one gesture on it, and follows up with a menu item or some typing.
// Each step may close the window or change its gadgets, so both are checked again before they are
// used.
void CarelessUser::UseGadget(host::WindowDriver& window) {
  // The larger a gadget, the more there is to hit in it.
  std::vector<host::GadgetState> targets;
  for (const host::GadgetState& listed : window.States()) {
    if (listed.id == 0 || !listed.visible || !window.Has(listed.id)) continue;
    const host::GadgetState gadget = window.State(listed.id);
    if (!gadget.visible || (gadget.is_group && gadget.choices.empty())) continue;
    // The dice are later asked for a point below this width and height, so neither may be zero.
    if (gadget.place.width <= 0 || gadget.place.height <= 0) continue;
    // A gadget 400 pixels high enters the list 11 times, one 20 pixels high once. A group with
    // choices enters once, whatever its size.
    targets.insert(targets.end(), gadget.is_group ? 1 : 1 + gadget.place.height / 40, gadget);
  }
  if (targets.empty()) return;
  const host::GadgetState gadget = dice_.Pick(targets);
  // In a group, only the top 20 pixels are aimed at.
  const auto anywhere = [&] {
    return host::PixelPoint{dice_.Below(gadget.place.width),
                            dice_.Below(gadget.is_group ? 20 : gadget.place.height)};
  };
  // Half the time a landmark is tried, and a random point serves when there is none. The random
  // point is rolled in either case, because the argument of value_or is evaluated first.
  const host::PixelPoint at =
      (dice_.OneIn(2) ? Landmark(window, gadget) : std::nullopt).value_or(anywhere());
  const host::Press press = {
      .button = dice_.OneIn(6) ? host::BFM_INPUT_MOUSERIGHT : host::BFM_INPUT_MOUSELEFT,
      .qualifier = dice_.OneIn(5) ? dice_.Below(4) : 0};
  // Five of the nine values are plain clicks, and each other gesture has one.
  switch (dice_.Below(9)) {
    case 0:
      window.DoubleClick(gadget.id, at);
      break;
    case 1:
      // The drag passes through two more random points of the same gadget and ends with a release
      // or is broken off by Escape.
      window.Drag(gadget.id, {at, anywhere(), anywhere()}, press,
                  dice_.Pick({host::DragEnd::kRelease, host::DragEnd::kEscape}));
      break;
    case 2:
      window.Wheel(gadget.id, dice_.Pick({-1200, -120, 120}));
      break;
    case 3:
      window.Hover(gadget.id, at);
      break;
    default:
      window.Click(gadget.id, at, press);
  }
  // The gesture may have closed the window, and everything below needs it open.
  if (!window.IsOpen()) return;

  // A menu was dismissed unread; now that its items are known, choose one.
  if (!host::ShownMenus().empty() && !host::ShownMenus().back().empty()) {
    // The first click may have hidden or removed the gadget that showed the menu, and then it
    // cannot be clicked again.
    if (!window.Has(gadget.id) || !window.State(gadget.id).visible) return;
    // Submenus are followed down to an item without children. Each pick is copied before item is
    // overwritten, since it may lie among item's own children.
    host::MenuItem item = dice_.Pick(host::ShownMenus().back());
    while (!item.children.empty()) item = host::MenuItem(dice_.Pick(item.children));
    // The answer has to be ready before the second click, which opens the menu again.
    host::AnswerMenu(item.id);
    window.Click(gadget.id, at, press);
  } else if (dice_.OneIn(2)) {
    window.Type(dice_.Text().substr(0, 12));
    // Typing alone can close the window, so this is asked again before the key.
    if (!window.IsOpen()) return;
    window.Key(dice_.Pick({host::KEY_ENTER, host::KEY_ENTER, host::KEY_ESC, host::KEY_TAB,
                           host::KEY_BACKSPACE, host::KEY_DELETE, host::KEY_DOWN, host::KEY_HOME}));
  }
}

// Drawn buttons are small, and clicks at random would seldom hit one.
std::optional<host::PixelPoint> CarelessUser::Landmark(const host::WindowDriver& window,
                                                       const host::GadgetState& gadget) {
  // The report's regions are in its own units, so their centres are scaled to pixels: with x 100,
  // w 40 and a scale of 0.5, the centre is at 60. A region outside the visible part gives no
  // landmark.
  if (window.Opening().plugin_id == kInstallationReportCommand) {
    const ReportEditor& editor = report_->Workspace().editor;
    if (editor.regions.empty()) return std::nullopt;
    const ReportBox box = dice_.Pick(editor.regions).box;
    const host::PixelPoint centre = {static_cast<int>((box.x + box.w / 2) * editor.scale),
                                     static_cast<int>((box.y + box.h / 2) * editor.scale)};
    return IsInside(centre, gadget) ? std::optional(centre) : std::nullopt;
  }
  const std::vector<std::string> texts = window.DrawnTexts(gadget.id);
  if (texts.empty()) return std::nullopt;
  // The text was picked from those drawn in this gadget, so it is found and value() does not
  // throw.
  const host::PixelPoint centre = window.FindText(gadget.id, dice_.Pick(texts)).value().Centre();
  return IsInside(centre, gadget) ? std::optional(centre) : std::nullopt;
}

// Whatever the next action asks, an answer is there.
void CarelessUser::PrepareAnswers() {
  // Answers left over from the last action are dropped before new ones are given.
  host::ResetPrompts();
  host::ResetMenus();
  host::AnswerQuestion(dice_.OneIn(2));
  host::AnswerColour(host::Vector{dice_.Between(0, 1), dice_.Between(0, 1), dice_.Between(0, 1)});
  host::AnswerRename(host::String(dice_.Text()));
  host::AnswerFileDialog(folder_ / dice_.Pick({"file", "scene", "missing/file"}));
  // Whatever was typed into the preferences as a proxy, nothing leaves this machine.
  SetNetworkUserSettings("", "");
  // The handler stays in place until a modal window opens, so a second one is not added while the
  // first still waits.
  if (std::exchange(awaits_modal_, true)) return;
  host::WhenModalOpens([this](host::WindowDriver& window) {
    // Cleared before the window is used, so that a handler can be set up again for the next modal
    // window.
    awaits_modal_ = false;
    UseModal(window);
  });
}

// Jobs and updates go on behind a modal window.
void CarelessUser::UseModal(host::WindowDriver& window) {
  if (dice_.OneIn(5)) UpdateInBackground();
  // Up to six uses, each followed by a turn of the loop in which background work can reach the
  // open window. A use may close the window early.
  for (int i = 0; i < 6 && window.IsOpen(); ++i) {
    UseGadget(window);
    host::RunTurn();
  }
  // Whoever opened the modal window waits for it to close, so it must not stay open.
  if (window.IsOpen()) window.ClickCloseBox();
}

}  // namespace kavel
