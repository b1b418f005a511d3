/*
 * Tests the scrolling list and its base class through real windows. Each Draw call registers the
 * hit regions and the scroll layout anew; clicks and the wheel are then judged by what was drawn
 * last. That is why the tests call Redraw after they change a count or a height. A hit reaches the
 * dialog as a command whose message carries the action and its values.
 */
#include "plugin/interface/list_area.h"

#include "tests/support/window_fixture.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rect;
using host::Theme;

constexpr std::int32_t kList = 1006;
constexpr std::int32_t kPick = 2;

std::string RowName(int index) {
  return "Model " + std::to_string(index);
}

struct Models : ListUserArea {
  void Draw() override {
    DrawRows(count, [this](int index, const Rect& row) {
      DrawRow(row, index, RowName(index) + suffix, "12", index == 1);
      // The region is cut at the header, so the part of a row that has slid under it takes no
      // clicks.
      AddHit(BelowHeader(row), kPick, index, 7);
    });
    // Drawn after the rows to cover the one that is partly scrolled away.
    DrawHeader("MODEL", std::to_string(count));
  }
  // Gets the presses that hit no region.
  void OnClick(PixelPoint at, bool) override { missed.push_back(at); }

  int count = 200;
  std::string suffix;
  std::vector<PixelPoint> missed;
};

class ListArea : public host::WindowTest {
 protected:
  ~ListArea() override { dialog_.Close(); }

  AreaAction LastAction() const { return ReadAreaAction(dialog_.last_message); }
  // The first row of the thumb's middle column that is not the background.
  int ThumbTop() const {
    // The scan runs down x = 234, inside the scroll strip of a window 240 wide, and stops at the
    // window height if there is no thumb.
    int y = 22;  // below the header
    while (y < 300 && window_.Pixel(kList, {234, y}) == host::GetColorRGB(host::COLOR_BG)) ++y;
    return y;
  }

  Models list_;
  host::ScriptedDialog dialog_{
      [this](host::GeDialog& d) { d.AddUserArea(kList, host::kScaleBoth, list_); }};
  host::WindowDriver window_ = dialog_.Show({240, 300});
};

TEST_F(ListArea, AClickOnADrawnRowSendsThatRow) {
  for (Theme theme : {Theme::Dark(), Theme::Light()}) {
    // The row height grows with the digit width: 26 * 10 / 7 is about 37.
    for (const auto& [digit, row_height] : {std::pair(7, 26), std::pair(10, 37)}) {
      theme.digit_width = digit;
      SetTheme(theme);
      EXPECT_EQ(list_.RowHeight(), row_height);
      for (const int row : {0, 57, 199, 120}) {
        // Brings the row into view at the next draw, without which ClickText could not find it.
        // Row 120 comes last because the wheel step below starts from there.
        list_.SetPendingRow(row);
        list_.Redraw();
        window_.ClickText(kList, RowName(row));
        EXPECT_EQ(LastAction(), (AreaAction{kPick, row, 7})) << digit;
      }
      window_.Wheel(kList, -50);  // row 120 slides partly under the header
      window_.ClickText(kList, RowName(121), {.button = host::BFM_INPUT_MOUSERIGHT});
      EXPECT_EQ(LastAction(),
                (AreaAction{.action = kPick, .value = 121, .value2 = 7, .right_button = true}));
    }
  }
  EXPECT_EQ(dialog_.commands.back(), kList);
  // The key is written as a number, so a change to the default keys shows up here.
  EXPECT_EQ(dialog_.last_message.GetInt32(1886615148), 121) << "'psvl'";

  const std::size_t sent = dialog_.commands.size();
  window_.Click(kList, PixelPoint{100, list_.HeaderHeight() - 1});
  EXPECT_EQ(dialog_.commands.size(), sent) << "the header covers the row under it";
  // The one miss is the click on the header, so every earlier click found its row.
  EXPECT_EQ(list_.missed.size(), 1u);
  window_.DoubleClick(kList);
  EXPECT_TRUE(LastAction().double_click);
}

TEST_F(ListArea, TheThumbFollowsThePointerAndEndsOnAWholeLastRow) {
  // A press on the thumb itself must not move it; it still starts 2 below the header of 22.
  window_.Click(kList, PixelPoint{234, 30});
  ASSERT_EQ(ThumbTop(), 22 + 2);
  int y = 30;
  for (const int way : {1, 40, 133, -57}) {
    const int before = ThumbTop();
    // The pointer leaves the strip sideways, and the drag goes on by its height alone. Rounding
    // between pixels and scroll offset may cost one pixel.
    window_.Drag(kList, {{234, y}, {100, y + way / 2}, {0, y + way}});
    EXPECT_NEAR(ThumbTop() - before, way, 1);
    y += way;
  }
  window_.Drag(kList, {{234, y}, {234, 5000}});
  // The drag far past the end stops where row 199 touches the bottom of the window. Its text
  // begins 5 below the top of the row.
  EXPECT_EQ(window_.FindText(kList, RowName(199))->y, 300 - 26 + 5);
  // Rows lie beside the strip, yet dragging the thumb across them sends nothing.
  EXPECT_TRUE(dialog_.commands.empty());
}

TEST_F(ListArea, AListThatFitsLeavesTheWheelAndTheStripAlone) {
  EXPECT_TRUE(window_.Wheel(kList, -600));
  // A wheel value of -120 moves the table further down by 32, but -600 moves this list by 96, as
  // much as three such steps and not five.
  EXPECT_EQ(list_.ScrollOffset().y, 96);
  list_.count = 3;
  list_.Redraw();
  // Three rows of 26 fit, so the wheel is left to others, and the click below reaches a row where
  // the strip was.
  EXPECT_FALSE(window_.Wheel(kList, -120));
  window_.Click(kList, PixelPoint{234, 30});
  EXPECT_EQ(LastAction().action, kPick);
  EXPECT_FALSE(window_.Key('a', 0, "a"));
}

TEST_F(ListArea, ALongNameEndsBeforeTheRightText) {
  list_.count = 1;
  list_.suffix = " with a name that is f\xFFr too long for its row";
  const std::string shown = window_.DrawnTexts(kList).at(1);
  EXPECT_TRUE(shown.starts_with("Model 0 with") && shown.ends_with("...")) << shown;
  // At least 8 pixels stay free between the shortened name and the text on the right.
  EXPECT_LE(window_.FindText(kList, shown)->Right() + 8, window_.FindText(kList, "12")->x);
}

TEST_F(ListArea, CountsTheRowsThatLeaveRoomForTheRestOfTheWindow) {
  // An area that is in no window yet falls back to 16 rows.
  EXPECT_EQ(Models().VisibleRowCount().rows, 16);
  window_.Resize({240, 540});
  host::RunUntilIdle();
  const RowFit fit = list_.VisibleRowCount();
  EXPECT_EQ(std::tie(fit.rows, fit.remainder), std::tuple(5, 10));
}

struct WideTable : SearchAreaBase {
  void Draw() override {
    SetScrollLayout({.content = {800, height}, .header_height = 20, .bar_inset = 5});
    AddHit({0, 0, 100, 80}, 12, -1);
    // Lies inside the region above and is added later, so it wins. It covers 10 up to but not
    // including 30, which is why x = 29 hits it and x = 30 does not.
    AddHit({10, 10, 20, 20}, 3, 42);
    DrawScrollThumbs();
  }
  int height = 50;
};

using SearchArea = host::WindowTest;

TEST_F(SearchArea, ScrollsSidewaysAndSendsItsOwnKeys) {
  WideTable table;
  host::ScriptedDialog dialog(
      [&](host::GeDialog& d) { d.AddUserArea(kList, host::kScaleBoth, table); });
  host::WindowDriver window = dialog.Show({200, 100});
  window.Click(kList, PixelPoint{29, 29});
  EXPECT_EQ(dialog.last_message.GetInt32(host::FourCC("sval")), 42) << "the later region wins";
  window.Click(kList, PixelPoint{30, 29});
  EXPECT_EQ(ReadAreaAction(dialog.last_message, kSearchActionKeys), (AreaAction{12, -1}));
  // A press outside both regions is still consumed, though it sends no command.
  EXPECT_TRUE(window.Click(kList, PixelPoint{150, 29}));
  EXPECT_EQ(dialog.commands.size(), 2u);

  // The content of 50 fits the height, so the wheel moves the table sideways.
  window.Wheel(kList, -120);
  EXPECT_EQ(table.ScrollOffset(), (PixelPoint{32, 0}));
  // The thumb is 200 * 200 / 800 = 50 wide. At 115 it starts at 90 of 150, and 90 / 150 of the
  // largest offset, 800 - 200 = 600, is 360.
  window.Drag(kList, {{125, 88}, {115, 88}});  // centres a thumb of 50 at 100, of 150 at most
  EXPECT_EQ(table.ScrollOffset(), (PixelPoint{360, 0}));

  table.height = 500;
  table.SetGuide(77);
  table.Redraw();
  window.Wheel(kList, 0, -0.5);
  EXPECT_EQ(table.ScrollOffset(), (PixelPoint{360, 16}));
  // With an inset of 5 the bar ends before x = 195 in a window of 200.
  window.Click(kList, PixelPoint{195, 80});
  EXPECT_EQ(table.ScrollOffset().y, 16) << "right of the bar";
  window.Click(kList, PixelPoint{194, 87});
  // The thumb cannot be centred so low and stops at the end, 500 - 100 = 400.
  EXPECT_EQ(table.ScrollOffset().y, 400);
  // The guide stays at x = 77 of the window although the table is scrolled by 360, and it reaches
  // the last pixel row.
  EXPECT_EQ(window.Pixel(kList, {77, 99}), (host::Rgb8{47, 127, 216}));
}

TEST_F(SearchArea, ThePaletteFollowsTheThemeAndFallsBackColourByColour) {
  const auto near = [](const Colour& a, const Colour& b) { return Length(a - b) < 1e-9; };
  SetTheme(Theme());
  EXPECT_TRUE(near(Palette::FromTheme().ink, {0.947, 0.947, 0.951}));
  EXPECT_TRUE(near(Palette::FromTheme().panel_deep, Colour(0.087)));
  EXPECT_TRUE(near(Palette::FromTheme().selection, {0.1528, 0.2156, 0.2854}));

  SetTheme(Theme{.colours = {{host::COLOR_BG, {255, 255, 0}}, {host::COLOR_TEXT, {51, 51, 51}}}});
  // The text colour 51 / 255 is 0.2, and ink is half of it. The panel is 0.91 of the background.
  EXPECT_TRUE(near(Palette::FromTheme().ink, Colour(0.1)));
  EXPECT_TRUE(near(Palette::FromTheme().panel, {0.91, 0.91, 0}));
  // Mixes 0.58 of the background with 0.42 of the ink: 0.58 + 0.042 = 0.622, and 0.042 in blue,
  // where the background has none.
  EXPECT_TRUE(near(Palette::FromTheme().text_faint, {0.622, 0.622, 0.042}));
}

}  // namespace
}  // namespace kavel
