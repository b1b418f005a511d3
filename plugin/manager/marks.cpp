/*
 * Builds each symbol from filled boxes, circles and outlines around the centre of its place. Most
 * sizes are grid steps scaled with integer division, with a least number of pixels so that a part
 * does not vanish in a small row. Later shapes cover earlier ones, so the order of the calls is
 * part of each design.
 */
#include "plugin/manager/marks.h"

#include <algorithm>

namespace kavel {
namespace {

void FillCircle(host::GeUserArea& area, host::PixelPoint centre, int radius, const Colour& colour) {
  area.DrawSetPen(colour);
  area.DrawCircleFill(centre, radius);
}

}  // namespace

void DrawFoldArrow(const IconPlace& place, bool folded, const Colour& colour) {
  const host::Rect box = place.Square();
  // Each step draws a line two pixels shorter and one pixel further on, which makes a triangle.
  // Size 7 gives lengths 7, 5, 3 and 1; folded, the lines are upright and the tip points right.
  for (int step = 0; 2 * step < place.size; ++step) {
    const int length = place.size - 2 * step;
    FillRect(place.area, {box.x + step, box.y + step, folded ? 1 : length, folded ? length : 1},
             colour);
  }
}

void DrawMixedDash(const IconPlace& place, const Colour& colour) {
  // At size 13 the dash is 8 wide; at size 9 the grid gives 5, and the minimum raises it to 6.
  const int width = std::max(6, place.Grid(8));
  FillRect(place.area,
           {place.centre.x - width / 2, place.centre.y, width, std::max(1, place.size / 8)},
           colour);
}

void DrawRingedDot(const IconPlace& place, const Colour& ring, const Colour& fill) {
  const int radius = place.size / 2;
  // The disc and the ring share one radius, so the ring has to be drawn second or the disc would
  // cover its inner edge.
  FillCircle(place.area, place.centre, radius, fill);
  place.area.DrawSetPen(ring);
  place.area.DrawCircleLine(place.centre, radius);
}

void DrawLampIcon(const IconPlace& place, const Colour& colour) {
  const auto [x, y] = place.centre;
  const int bulb = std::max(5, place.Grid(8));
  // Here `top` is in grid steps below the centre, while the other two are pixels. The width is
  // odd, so the band is symmetrical about x. At size 13 the neck is 5 wide and 3 high, with two
  // single lines below it.
  const auto band = [&](int top, int half_width, int height) {
    FillRect(place.area, {x - half_width, y + place.Grid(top), 2 * half_width + 1, height}, colour);
  };
  FillCircle(place.area, {x, y - place.Grid(2)}, bulb / 2, colour);
  band(1, bulb / 3, std::max(2, place.Grid(3)));
  band(5, bulb / 3, 1);
  band(7, bulb / 4, 1);
}

void DrawCameraIcon(const IconPlace& place, const Colour& colour, const Colour& lens) {
  const auto [x, y] = place.centre;
  const int width = std::max(9, place.Grid(12));
  const int height = std::max(6, place.Grid(8));
  const int bump = std::max(1, place.Grid(2));
  // Moved down by one pixel to make room for the bump. At size 13 the body is 12 x 8, and the bump
  // is 4 x 2 and starts 3 pixels from its left edge.
  const host::Rect body = {x - width / 2, y - height / 2 + 1, width, height};
  FillRect(place.area, {body.x + width / 4, body.y - bump, width / 3, bump}, colour);
  FillRect(place.area, body, colour);
  FillCircle(place.area, {x, y + 1}, height / 4, lens);
}

void DrawPadlockIcon(const IconPlace& place, const Colour& outline, const Colour& fill) {
  const int width = std::max(7, place.Grid(10));
  const int height = std::max(4, place.Grid(9));
  const host::Rect box = place.Square();
  const host::Rect body = {place.centre.x - width / 2, box.Bottom() - height, width, height};
  // The body covers the shackle's lower side.
  const host::Rect shackle = {body.x, box.y, width, place.size - height + 2};
  UserAreaDrawRoundRectOutline(place.area, shackle.Inset(std::max(1, width / 6), 0), outline);
  // Has to follow the shackle: the 2 added to the shackle's height makes it reach behind the body
  // at any size.
  FillRect(place.area, body, fill);
  DrawFrameRect(place.area, body, outline);
  // At size 13 the body is 10 x 9, and insets of 3 and 3 leave a keyhole of 4 x 3.
  FillRect(place.area, body.Inset(width * 3 / 8, height / 3), outline);  // the keyhole
}

void DrawTargetIcon(const IconPlace& place, const Colour& colour, const Colour& background) {
  const auto [x, y] = place.centre;
  const int ring = std::max(7, place.Grid(9));
  const int tick = std::max(2, place.Grid(2));
  DrawRingedDot({place.area, place.centre, ring}, colour, background);
  FillCircle(place.area, place.centre, std::max(2, place.Grid(3)) / 2, colour);
  // The two offsets serve both axes: left and top, then right and bottom. At size 13 the ring is 9
  // and a tick 2, so they are -6 and 4.
  for (const int start : {-ring / 2 - tick, ring / 2}) {
    FillRect(place.area, {x + start, y, tick, 1}, colour);
    FillRect(place.area, {x, y + start, 1, tick}, colour);
  }
}

void DrawWidthIcon(const IconPlace& place, const Colour& colour) {
  const auto [x, y] = place.centre;
  const int width = std::max(9, place.size);
  const int height = std::max(6, place.Grid(9));
  const host::Rect screen = {x - width / 2, y - height / 2, width, height};
  UserAreaDrawRoundRectOutline(place.area, screen, colour);
  // The bar keeps 2 pixels from either side of the screen, and the end marks below stand on its
  // first and last pixel.
  FillRect(place.area, {screen.x + 2, y, width - 4, 1}, colour);
  for (const int end : {screen.x + 2, screen.Right() - 3}) {
    FillRect(place.area, {end, y - 1, 1, 3}, colour);
  }
}

void DrawBankingIcon(const IconPlace& place, const Colour& colour) {
  const auto [x, y] = place.centre;
  const int reach = std::max(4, place.Grid(5));
  DrawStroke(place.area, {x - reach, y}, {x + reach, y}, std::max(2, place.Grid(2)), colour);
  FillCircle(place.area, place.centre, std::max(3, place.Grid(4)) / 2, colour);
}

}  // namespace kavel
