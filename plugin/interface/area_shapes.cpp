/*
 * Builds the shapes from filled rectangles, many of them one pixel high. Rounded shapes share one
 * geometry: CornerInset says how far a row stays back, Corners combines the upper and lower corner
 * for each side, and DrawSpan and DrawOutline turn that into pixels. A Rect ends just before
 * Right() and Bottom(), whereas the area's DrawRectangle includes its last column and row, hence
 * the many "- 1". The pen colour is state of the area, so it has to be set before the spans are
 * drawn.
 */
#include "plugin/interface/area_shapes.h"

#include <algorithm>
#include <cmath>

#include "plugin/interface/area_text.h"

namespace kavel {
namespace {

using host::GeUserArea;
using host::PixelPoint;
using host::Rect;

constexpr unsigned kWholeFrame = 255;  // every FramePart

// How far the row `row`, counted from the edge, stays away from the side of a rounded corner.
int CornerInset(int radius, int row) {
  // Also covers radius 0, which gives square corners.
  if (row >= radius) return 0;
  // Measured from the circle's centre line to the middle of the row, hence the half pixel. Radius
  // 4 gives insets of 2, 1, 0 and 0 for rows 0 to 3.
  const double height = radius - row - 0.5;
  return radius - static_cast<int>(std::sqrt(radius * radius - height * height) + 0.5);
}

struct Insets {
  int left = 0;
  int right = 0;
};

// The rounded corners of a rectangle.
struct Corners {
  int height;
  int radius;
  // FramePart bits; a corner without its bit is square.
  unsigned parts;

  Insets At(int row) const {
    const int top = CornerInset(radius, row);
    const int bottom = CornerInset(radius, height - 1 - row);
    const auto side = [&](FramePart upper, FramePart lower) {
      // A row can lie within both corners when the radius exceeds half the height; the deeper
      // inset then wins.
      return std::max((parts & upper) != 0 ? top : 0, (parts & lower) != 0 ? bottom : 0);
    };
    return {side(kRoundTopLeft, kRoundBottomLeft), side(kRoundTopRight, kRoundBottomRight)};
  }
};

// The limit keeps opposite corners from overlapping: 20 x 6 pixels reduce a radius of 8 to 3.
Corners AllCorners(const Rect& rect, int radius) {
  return {rect.height, std::min({radius, rect.height / 2, rect.width / 2}), kWholeFrame};
}

// Draws in the current pen colour, which the caller has set.
void DrawSpan(GeUserArea& area, const Rect& rect, int row, const Insets& insets) {
  area.DrawRectangle(
      {rect.x + insets.left, rect.y + row, rect.Right() - 1 - insets.right, rect.y + row});
}

void DrawOutline(GeUserArea& area, const Rect& rect, const Corners& corners, const Colour& colour) {
  area.DrawSetPen(colour);
  const int last = rect.height - 1;
  if ((corners.parts & kFrameTop) != 0) DrawSpan(area, rect, 0, corners.At(0));
  if ((corners.parts & kFrameBottom) != 0) DrawSpan(area, rect, last, corners.At(last));
  for (int row = 0; row <= last; ++row) {
    // Each side reaches as far in as it does in the neighbouring rows, so that the curve has no
    // gaps.
    const Insets here = corners.At(row);
    // The clamping makes the first and last rows their own neighbours.
    const Insets above = corners.At(std::max(row - 1, 0));
    const Insets below = corners.At(std::min(row + 1, last));
    // With radius 4 the insets start 2, 1, 0, 0, so the left side covers column 2, then 1 to 2,
    // then 0 to 1, then 0 alone. Each row touches the next.
    const Insets reach = {std::max({above.left, here.left, below.left}),
                          std::max({above.right, here.right, below.right})};
    const int y = rect.y + row;
    const int right = rect.Right() - 1;
    if ((corners.parts & kFrameLeft) != 0) {
      area.DrawRectangle({rect.x + here.left, y, rect.x + reach.left, y});
    }
    if ((corners.parts & kFrameRight) != 0) {
      area.DrawRectangle({right - reach.right, y, right - here.right, y});
    }
  }
}

// At least one pixel must remain within a border one pixel wide, so 3 x 3 is the smallest.
bool HasInside(const Rect& rect) {
  return rect.width > 2 && rect.height > 2;
}

}  // namespace

void FillRect(GeUserArea& area, const Rect& rect, const Colour& colour) {
  // Without this, the inclusive end would lie before the start.
  if (rect.IsEmpty()) return;
  area.DrawSetPen(colour);
  area.DrawRectangle({rect.x, rect.y, rect.Right() - 1, rect.Bottom() - 1});
}

void DrawLine(GeUserArea& area, PixelPoint from, PixelPoint to, const Colour& colour) {
  area.DrawSetPen(colour);
  area.DrawLine(from, to);
}

void DrawFrameRect(GeUserArea& area, const Rect& rect, const Colour& colour) {
  if (rect.IsEmpty()) return;
  for (const int y : {rect.y, rect.Bottom() - 1}) {
    FillRect(area, {rect.x, y, rect.width, 1}, colour);
  }
  for (const int x : {rect.x, rect.Right() - 1}) {
    FillRect(area, {x, rect.y, 1, rect.height}, colour);
  }
}

void DrawVerticalGradient(GeUserArea& area, const Rect& rect, const Colour& top,
                          const Colour& bottom) {
  for (int row = 0; row < rect.height; ++row) {
    // Runs from 0 in the first row to 1 in the last: five rows give 0, 0.25, 0.5, 0.75 and 1. The
    // maximum avoids dividing by zero for a single row.
    const double t = static_cast<double>(row) / std::max(rect.height - 1, 1);
    FillRect(area, {rect.x, rect.y + row, rect.width, 1}, Mix(top, bottom, t));
  }
}

void UserAreaDrawRoundRect(GeUserArea& area, const Rect& rect, const Colour& colour) {
  if (!HasInside(rect)) return FillRect(area, rect, colour);
  // One fill stops a pixel short at two opposite sides and the other at the remaining two, so
  // together they miss just the four corner pixels.
  FillRect(area, rect.Inset(1, 0), colour);
  FillRect(area, rect.Inset(0, 1), colour);
}

void UserAreaDrawRoundRectOutline(GeUserArea& area, const Rect& rect, const Colour& colour) {
  if (!HasInside(rect)) return;
  const Rect inside = rect.Inset(1, 1);
  // The inside's Bottom() is the first row past it, which is the last row of the whole rectangle.
  for (const int y : {rect.y, inside.Bottom()}) {
    FillRect(area, {inside.x, y, inside.width, 1}, colour);
  }
  for (const int x : {rect.x, inside.Right()}) {
    FillRect(area, {x, inside.y, 1, inside.height}, colour);
  }
}

void FillRoundRect(GeUserArea& area, const Rect& rect, int radius, const Colour& colour) {
  if (rect.IsEmpty()) return;
  area.DrawSetPen(colour);
  const Corners corners = AllCorners(rect, radius);
  for (int row = 0; row < rect.height; ++row) DrawSpan(area, rect, row, corners.At(row));
}

void OutlineRoundRect(GeUserArea& area, const Rect& rect, int radius, const Colour& colour) {
  if (HasInside(rect)) DrawOutline(area, rect, AllCorners(rect, radius), colour);
}

// The radius is used as given, unlike in the functions above, so the caller picks one that suits
// the area.
void DrawPanelFrame(GeUserArea& area, unsigned parts, int radius, const Colour& colour) {
  const Rect whole = area.Bounds();
  if (whole.height < 2 || whole.width < 3) return;
  DrawOutline(area, whole, {whole.height, radius, parts}, colour);
}

Rect DrawPill(GeUserArea& area, PixelPoint left_centre, std::string_view text,
              const PillStyle& style) {
  constexpr int kPadding = 4;  // above and below the text
  const int height = area.DrawGetFontHeight() + 2 * kPadding;
  // The extra width ends up on the right, since the text starts one margin from the left. A font
  // height of 13 gives a pill 21 high that starts 10 above the centre, with a radius of 4.
  const Rect pill = {left_centre.x, left_centre.y - height / 2,
                     style.extra_width + 2 * style.margin + UserAreaTextWidth(area, text), height};
  const int radius = std::min(height / 3, 4);
  FillRoundRect(area, pill, radius, style.fill);
  OutlineRoundRect(area, pill, radius, style.border);
  UserAreaDrawText(area, {pill.x + style.margin, pill.y + kPadding}, text,
                   {style.text, style.fill});
  return pill;
}

void DrawThrowBar(GeUserArea& area, const Rect& rect, const ValueSpan& axis,
                  const ValueSpan& ratios, const ThrowBarColours& colours) {
  UserAreaDrawRoundRect(area, rect, colours.track);
  UserAreaDrawRoundRectOutline(area, rect, colours.outline);
  // The empty track remains visible when there is nothing to mark. The negated comparisons also
  // turn away NaN.
  if (rect.width < 3 || !(axis.minimum < axis.maximum) || !(ratios.maximum > 0)) return;
  const auto column = [&](double ratio, int last) {
    const double x = (ratio - axis.minimum) / (axis.maximum - axis.minimum) * rect.width;
    // Limited before the conversion, so that a huge ratio cannot overflow the int.
    return x > 0 ? static_cast<int>(std::min<double>(x, last)) : 0;
  };
  constexpr int kNarrowest = 2;
  // Stopping two pixels before the end leaves room for the narrowest span. On an axis from 0 to 4
  // and a bar 100 wide, ratios 1 to 2 start at 25 and are 25 wide; ratios 10 to 12 start at 98 and
  // are 2 wide.
  const int start = column(ratios.minimum, rect.width - kNarrowest);
  const int width = std::max(column(ratios.maximum, rect.width) - start, kNarrowest);
  FillRect(area, {rect.x + start, rect.y, width, rect.height}, colours.span);
}

void DrawStroke(GeUserArea& area, PixelPoint from, PixelPoint to, int thickness,
                const Colour& colour) {
  const int dx = to.x - from.x;
  const int dy = to.y - from.y;
  // One step for each pixel of the longer direction leaves no gaps; the 1 avoids dividing by zero
  // when both ends coincide.
  const int steps = std::max({std::abs(dx), std::abs(dy), 1});
  for (int i = 0; i <= steps; ++i) {
    FillRect(area,
             {from.x + dx * i / steps - thickness / 2, from.y + dy * i / steps - thickness / 2,
              thickness, thickness},
             colour);
  }
}

void DrawCheckMark(GeUserArea& area, PixelPoint centre, int size, const Colour& colour) {
  // Designed on a grid of 13 x 13.
  const auto at = [&](int x, int y) {
    return PixelPoint{centre.x - size / 2 + x * size / 13, centre.y - size / 2 + y * size / 13};
  };
  // Size 13 gives 2 pixels and size 26 gives 4; smaller marks keep 2.
  const int thickness = std::max(2, 2 * size / 13);
  // Both strokes use the point (5, 10), which joins them at the bottom of the mark.
  DrawStroke(area, at(2, 7), at(5, 10), thickness, colour);
  DrawStroke(area, at(5, 10), at(11, 3), thickness, colour);
}

}  // namespace kavel
