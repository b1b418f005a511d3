// What the list shows in the middle of a drag, which the window driver cannot stop in.
#include "host/system/faults.h"
#include "plugin/manager/list_painter.h"
#include "tests/plugin/manager/manager_window.h"
#include "tests/support/window_fixture.h"

namespace kavel {
namespace {

// Paints whatever content the test puts in, with a callback that ignores its calls, so a drag can
// be held at one stage for as long as the test looks.
class StillList final : public host::GeUserArea {
 public:
  void DrawMsg() override {
    const Palette colours = Palette::FromTheme();
    const DigitUnit unit(*this);
    FillRect(*this, Bounds(), colours.background);
    PaintList({*this, colours, unit, ColumnLayout(unit, GetWidth()), RowHeights::Measure(*this), 0,
               icons_, [](auto&&...) {}},
              content);
  }

  ListContent content;

 private:
  ListIcons icons_;
};

using ManagerPainter = ManagerWindow;

TEST_F(ManagerPainter, ADragShowsWhatItCarriesAndWhereItWouldLand) {
  Add({"Left", "Right"}, "Stage");
  Add({"Tower"}, "Roof");
  Add({"Spare"});
  Select({"Left", "Right"});
  StillList list;
  // The assignment yields the list's own vector, so rows stays valid and in step with what is
  // painted. Its order is Stage, Left, Right, Roof, Tower, Spare, counted from 0.
  const std::vector<ManagerRow>& rows = list.content.rows = ReadManagerModel(*document_).rows;
  host::ScriptedDialog dialog([&](auto& self) { self.AddUserArea(1, host::kScaleBoth, list); });
  host::WindowDriver still = dialog.Show({420, 200});

  // The y of each line of the highlight colour across the list.
  const auto aim = [&](int dragged, std::optional<int> target) {
    list.content.drag = {.dragged = rows[dragged], .pointer = {{100, 150}}};
    list.content.drag->UpdateDropTarget(rows, target);
    list.Redraw();
    std::vector<int> lines;
    // Six rows under the header end at 16 + 6 * 18 = 124, so 140 covers the list.
    for (int y = 0; y < 140; ++y) {
      if (still.Pixel(1, {5, y}) == host::Rgb8{87, 165, 234}) lines.push_back(y);
    }
    return lines;
  };
  // The header is 16 pixels high and a row 18.
  EXPECT_EQ(aim(1, 2), std::vector<int>{}) << "its own group";
  EXPECT_TRUE(still.FindText(1, "2 projectors"));
  // Tower, row 4, stands for its group: Roof, row 3, spans 16 + 3 * 18 = 70 to 87.
  EXPECT_EQ(aim(1, 4), (std::vector{70, 87})) << "around the group's row";
  // Spare, row 5, starts at 16 + 5 * 18 = 106, and the line straddles that edge.
  EXPECT_EQ(aim(4, std::nullopt), (std::vector{105, 106})) << "above the ungrouped rows";
  // Once in its row and once as the text that the drag carries.
  EXPECT_EQ(std::ranges::count(still.DrawnTexts(1), "Tower"), 2);
}

TEST_F(ManagerPainter, SymbolsStandInForIconsThatCannotBeMade) {
  Add({"Tower"});
  host::Theme larger = host::Theme::Dark();
  larger.digit_width = 9;
  larger.font_height = 20;
  // The fault has to be in force while Settle redraws with the larger theme. It is lifted before
  // the pixels are read.
  host::MakeFail(host::Fault::kBitmap, host::kAnyType, host::kAlways);
  host::SetTheme(larger);
  Settle();
  host::MakeNothingFail();
  // The SO cell of a row without solo gives the bare ground to compare with.
  const host::Rgb8 ground = window_.Pixel(kManagerList, At("Tower", "SO"));
  for (const char* column : {"TG", "SZ", "BK"}) {
    EXPECT_NE(window_.Pixel(kManagerList, At("Tower", column)), ground) << column;
  }
}

}  // namespace
}  // namespace kavel
