/*
 * Draws shapes into a small user area and compares the pixels with rows of characters. Expect
 * opens a dialog whose area is as large as the expected picture, runs the drawing function from
 * DrawMsg and reads every pixel back. A failed test therefore prints the drawn shape as text.
 */
#include "plugin/interface/area_shapes.h"

#include "tests/support/window_fixture.h"

namespace kavel {
namespace {

using host::GeUserArea;
using Rows = std::vector<std::string>;

// The two colours differ in green, which is how Expect tells them apart.
constexpr Colour kInk = {1, 1, 1};
constexpr Colour kOther = {1, 0, 0};

class Shapes : public host::WindowTest {
 protected:
  // Draws in an area as large as `expected`: '#' is kInk, 'o' is kOther.
  static void Expect(const std::function<void(GeUserArea&)>& draw, const Rows& expected) {
    struct Sheet : GeUserArea {
      void DrawMsg() override { draw(*this); }
      std::function<void(GeUserArea&)> draw;
    } sheet;
    sheet.draw = draw;
    // The first row gives the width, so there must be at least one row and all rows need the same
    // length.
    const host::Size size = {int(expected[0].size()), int(expected.size())};
    host::ScriptedDialog dialog([&](host::GeDialog& d) { d.AddUserArea(5, 0, sheet, size); });
    const host::WindowDriver window = dialog.Show();
    Rows drawn(size.height);
    for (int y = 0; y < size.height; ++y) {
      for (int x = 0; x < size.width; ++x) {
        const host::Rgb8 pixel = window.Pixel(5, {x, y});
        // Green is tested first because kInk has full red as well. Blended colours and black both
        // come out as a dot.
        drawn[y] += pixel.g == 255 ? '#' : pixel.r == 255 ? 'o' : '.';
      }
    }
    EXPECT_EQ(drawn, expected);
  }
};

TEST_F(Shapes, SmallRoundRectsLeaveTheirCornersOut) {
  Expect(
      [](GeUserArea& area) {
        UserAreaDrawRoundRect(area, {0, 0, 4, 3}, kInk);
        UserAreaDrawRoundRect(area, {5, 0, 2, 3}, kInk);
        // A width of 0 draws nothing, and neither does the outline of width 2 below, while a
        // filled shape of width 2 keeps its corners.
        UserAreaDrawRoundRect(area, {8, 0, 0, 3}, kInk);
        UserAreaDrawRoundRectOutline(area, {9, 0, 4, 3}, kInk);
        UserAreaDrawRoundRectOutline(area, {13, 0, 2, 3}, kInk);
        DrawFrameRect(area, {15, 0, 3, 3}, kInk);
      },
      {".##..##...##...###",  //
       "####.##..#..#..#.#",  //
       ".##..##...##...###"});
}

// A radius of 4 has the insets 2, 1, 0, 0.
TEST_F(Shapes, RoundedOutlinesAreClosedAroundTheirFill) {
  Expect(
      [](GeUserArea& area) {
        // The radius of 9 is more than the 10 by 8 area allows and is cut to half the height, 4.
        // The fill goes first, since the outline is drawn over its edge.
        FillRoundRect(area, area.Bounds(), 9, kOther);
        OutlineRoundRect(area, area.Bounds(), 9, kInk);
      },
      {"..######..",  //
       ".##oooo##.",  //
       "##oooooo##",  //
       "#oooooooo#",  //
       "#oooooooo#",  //
       "##oooooo##",  //
       ".##oooo##.",  //
       "..######.."});
  Expect(
      [](GeUserArea& area) {
        // There is no flag for the bottom, so the last row shows just the two sides.
        DrawPanelFrame(area, kFrameLeft | kFrameRight | kFrameTop | kRoundTopRight, 4, kInk);
      },
      {"######..",  //
       "#....##.",  //
       "#.....##",  //
       "#......#"});
}

// On an axis from 1 to 3 and a track of 10 pixels, 1.5 to 2.5 covers 2.5 to 7.5, drawn as columns
// 2 to 6. A span without length still gets two pixels and moves left at the end of the track. A
// span of zeros or an axis without length leaves no mark.
TEST_F(Shapes, AThrowBarMarksItsSpanInsideTheTrack) {
  const struct {
    ValueSpan axis, ratios;
    const char* row;
  } cases[] = {{{1, 3}, {1.5, 2.5}, "oo#####ooo.."}, {{1, 3}, {2, 2}, "ooooo##ooo.."},
               {{1, 3}, {0, 9}, "##########.."},     {{1, 3}, {3, 3}, "oooooooo##.."},
               {{1, 3}, {0, 0}, "oooooooooo.."},     {{2, 2}, {1, 3}, "oooooooooo.."}};
  for (const auto& each : cases) {
    Expect(
        [&](GeUserArea& area) {
          DrawThrowBar(area, {0, 0, 10, 1}, each.axis, each.ratios, {kOther, kOther, kInk});
        },
        {each.row});
  }
}

TEST_F(Shapes, AGradientReachesBothColours) {
  Expect(
      [](GeUserArea& area) {
        DrawVerticalGradient(area, {0, 0, 1, 3}, kInk, Colour());
        DrawVerticalGradient(area, {1, 0, 1, 3}, Colour(), kOther);
        // A gradient one pixel high has no distance to blend over and takes its first colour.
        DrawVerticalGradient(area, {2, 1, 1, 1}, kInk, kOther);
      },
      {"#..", "..#", ".o."});
}

// Every point of a stroke becomes a two by two square that ends on it: (5, 1) fills columns 4 and
// 5 of rows 0 and 1.
TEST_F(Shapes, TheCheckMarkIsTwoStrokesOfSquares) {
  // At size 7 it joins (1, 3), (2, 5) and (5, 1).
  Expect([](GeUserArea& area) { DrawCheckMark(area, {3, 3}, 7, kInk); },
         {"....##.",  //
          "...###.",  //
          "#####..",  //
          "####...",  //
          "###....",  //
          ".##...."});
}

TEST_F(Shapes, APillSurroundsItsText) {
  GeUserArea area;
  // Three digits of 7 make 21, and two margins of 9 plus 16 make 34. The height of 24 is centred
  // on y = 30, hence the top at 18.
  EXPECT_EQ(DrawPill(area, {10, 30}, "000", {.margin = 9, .extra_width = 16}),
            (host::Rect{10, 18, 21 + 34, 24}));
}

}  // namespace
}  // namespace kavel
