#include "host/dialogs/user_area.h"
#include "host/loop/events.h"
#include "host/system/answers.h"
#include "host/system/live.h"
#include "tests/support/window_fixture.h"

namespace host {
namespace {

using Dialogs = WindowTest;

enum : std::int32_t { kArea = 10, kClose, kField };

struct Probe : GeUserArea {
  bool Init() override {
    SetTimer(60);
    return true;
  }
  void Timer() override { ++ticks; }
  void DrawMsg() override {
    ++draws;
    if (draw) draw();
  }
  bool InputEvent(const BaseContainer& message) override {
    return input && std::function(input)(InputMessage::From(message));
  }
  bool CoreMessage(std::int32_t id, const BaseContainer&) override {
    changes += id == EVMSG_CHANGE;
    return true;
  }

  int ticks = 0, draws = 0, changes = 0;
  std::function<void()> draw;
  std::function<bool(const InputMessage&)> input;
};

struct Ticking : ScriptedDialog {
  Ticking()
      : ScriptedDialog([this](GeDialog&) {
          SetTitle("Ticking");
          AddUserArea(kArea, kScaleBoth, area, {100, 50});
          AddEditText(kField, BFH_SCALEFIT);
          AddButton(kClose, 0, "Close");
          SetTimer(140);
        }) {}
  void Timer() override { ++ticks; }
  bool AskClose() override { return may_close; }
  void DestroyWindow() override { ++closings; }
  bool Message(const BaseContainer& message, BaseContainer& result) override {
    return InputMessage::From(message).IsKey('!') || GeDialog::Message(message, result);
  }

  Probe area;
  int ticks = 0, closings = 0;
  bool may_close = true;
};

TEST_F(Dialogs, ClosingFromCommandStopsTheTimersAndLeavesNothingAlive) {
  const auto alive = LiveObjects();
  Ticking dialog;
  dialog.on_command = [&dialog](std::int32_t) {
    RunFor(1000);  // as a modal question would: the timers wait
    dialog.Close();
    EXPECT_FALSE(dialog.SetString(kField, "late"));
  };
  for (const int opening : {1, 2}) {
    WindowDriver window = dialog.Show();
    RunFor(300);
    window.Click(kClose);
    EXPECT_FALSE(window.IsOpen());
    EventAdd();
    RunFor(1000);
    EXPECT_EQ(dialog.ticks, 2 * opening);
    EXPECT_EQ(dialog.area.ticks, 5 * opening);
    EXPECT_EQ(dialog.area.changes, 0);
    EXPECT_EQ(dialog.closings, opening);
    EXPECT_EQ(GetLoopState().timers, 0u);
    EXPECT_EQ(LiveObjects(), alive);
  }
}

TEST_F(Dialogs, WhileClosedEveryCallFailsAndAnAreaCanStillMeasure) {
  Ticking dialog;
  EXPECT_FALSE(dialog.AddButton(kClose, 0, "x") || dialog.GroupEnd() || dialog.SetTimer(10) ||
               dialog.Enable(kClose, false) || dialog.LayoutFlushGroup(kArea) ||
               dialog.GetString(kField) ||
               dialog.area.SendParentMessage(BaseContainer(BFM_ACTION)));
  dialog.area.Redraw();
  dialog.area.DrawRectangle({0, 0, 5, 5});
  EXPECT_EQ(dialog.area.DrawGetTextWidth("00"), 14);
  dialog.area.DrawSetFont(FONT_BOLD);
  EXPECT_EQ(dialog.area.DrawGetTextWidth("00"), 16);
  EXPECT_THROW(WindowDriver{dialog}, std::runtime_error);
}

TEST_F(Dialogs, KeysGoToTheDialogThenTheFocusThenTheWindow) {
  Ticking dialog;
  WindowDriver window = dialog.Show({250, 120});
  window.Enter(kField, "a!b");
  EXPECT_EQ(dialog.GetString(kField), "ab");

  dialog.area.input = [](const InputMessage& input) { return input.IsKey(KEY_ESC); };
  window.Click(kArea);
  window.Key(KEY_ESC);
  EXPECT_TRUE(dialog.area.HasFocus());

  window.ClearFocus();
  dialog.may_close = false;
  window.Key(KEY_ESC);
  window.ClickCloseBox();
  EXPECT_TRUE(dialog.IsOpen());
  dialog.may_close = true;
  window.ClickCloseBox();
  EXPECT_FALSE(dialog.IsOpen());

  ASSERT_TRUE(dialog.RestoreLayout(77, 0, nullptr));
  EXPECT_EQ(WindowDriver(77).ClientSize(), (Size{250, 120}));
}

TEST_F(Dialogs, AModalDialogRunsItsScriptAndIsAnErrorWithoutOne) {
  Ticking dialog;
  dialog.on_command = [&dialog](std::int32_t) { dialog.Close(); };
  WhenModalOpens([](WindowDriver& window) { window.Key(KEY_ENTER); });
  EXPECT_TRUE(dialog.Open({.type = DialogType::kModalResizeable}));
  EXPECT_EQ(dialog.commands, std::vector{IDC_OK});
  EXPECT_EQ(UnansweredPrompts(), 0);

  EXPECT_TRUE(dialog.Open({.type = DialogType::kModalResizeable}));
  EXPECT_FALSE(dialog.IsOpen());
  EXPECT_EQ(UnansweredPrompts(), 1);
  ResetPrompts();
}

TEST_F(Dialogs, RedrawsMergeAndAreServedBetweenTheStepsOfADrag) {
  Ticking dialog;
  Probe& area = dialog.area;
  WindowDriver window = dialog.Show();
  area.Redraw();
  area.Redraw();
  GeUpdateUI();
  EventAdd();
  RunUntilIdle();
  EXPECT_EQ(area.draws, 1);
  EXPECT_EQ(area.changes, 1);

  std::vector<std::tuple<double, double, int>> steps;
  area.input = [&](const InputMessage& input) {
    EXPECT_EQ(area.Global2Local(input.screen), (PixelPoint{10, 20}));
    while (const auto step = area.MouseDrag()) {
      steps.emplace_back(step->dx, step->dy, area.draws);
      area.Redraw();
    }
    return area.MouseDragEnd();
  };
  EXPECT_FALSE(window.Drag(kArea, {{10, 20}, {15, 18}, {15, 18}}, {}, DragEnd::kEscape));
  EXPECT_EQ(steps, (decltype(steps){{-5, 2, 1}, {0, 0, 2}}));
}

TEST_F(Dialogs, AnAreaMayBeDestroyedByItsOwnAction) {
  auto area = std::make_unique<Probe>();
  ScriptedDialog dialog([&area](GeDialog& d) { d.AddUserArea(kArea, kScaleBoth, *area, {9, 9}); });
  dialog.on_command = [&area](std::int32_t) { area.reset(); };
  area->input = [sender = area.get()](const InputMessage&) {
    BaseContainer action(BFM_ACTION);
    action.SetData(BFM_ACTION_ID, kArea);
    return sender->SendParentMessage(action);
  };
  WindowDriver window = dialog.Show();
  EXPECT_TRUE(window.Click(kArea));
  RunFor(200);
  EXPECT_FALSE(window.Click(kArea));
}

TEST_F(Dialogs, AnAreaDrawsExactPixelsInsideItsClip) {
  constexpr Rgb8 kRed = {255, 0, 0}, kBlue = {0, 0, 255}, kUntouched = {43, 43, 43};
  const std::unique_ptr<BaseBitmap> icon = BaseBitmap::Alloc(2, 1);
  icon->AddAlpha();
  icon->SetPixel(0, 0, kBlue);
  icon->SetAlpha(1, 0, 0);

  Ticking dialog;
  Probe& area = dialog.area;
  area.draw = [&] {
    area.DrawSetPen({2, 0, -1});
    area.DrawRectangle({90, 40, 100, 50});
    area.DrawLine({0, 0}, {4, 2});
    area.DrawCircleFill({50, 10}, 4);
    area.DrawBitmap(*icon, {60, 0, 8, 4}, {0, 0, 2, 1});
    area.SetClippingRegion({0, 20, 10, 30});
    area.DrawSetTextCol({1, 0, 0}, Vector(0, 0, 1));
    area.DrawText("0000", {2, 20});
    area.DrawText("cut off", {50, 20});
  };
  const WindowDriver window = dialog.Show();
  const std::pair<PixelPoint, Rgb8> expected[] = {
      {{90, 40}, kRed}, {{99, 49}, kRed}, {{89, 40}, kUntouched}, {{4, 2}, kRed},
      {{53, 10}, kRed}, {{63, 3}, kBlue}, {{54, 14}, kUntouched}, {{64, 0}, kRed},
      {{2, 20}, kBlue}, {{9, 35}, kBlue}, {{10, 20}, kUntouched}, {{2, 36}, kUntouched}};
  for (const auto& [at, colour] : expected) {
    EXPECT_EQ(window.Pixel(kArea, at), colour) << at.x << ", " << at.y;
  }
  EXPECT_EQ(window.DrawnTexts(kArea), std::vector<std::string>{"0000"});
}

TEST_F(Dialogs, AnAreaOfNoSizeIsNeverDrawn) {
  Probe area;
  ScriptedDialog dialog([&area](GeDialog& d) { d.AddUserArea(kArea, 0, area); });
  WindowDriver window = dialog.Show({50, 50});
  EXPECT_FALSE(window.Click(kArea));
  EXPECT_NE(window.Picture(), nullptr);
  EXPECT_EQ(window.Picture(kArea), nullptr);
  EXPECT_EQ(area.draws, 0);
}

}  // namespace
}  // namespace host
