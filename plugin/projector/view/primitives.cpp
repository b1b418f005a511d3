/*
 * Builds the overlay shapes from the host's line, polygon and texture calls. Outlines take
 * whatever pen is set, while fills carry their own colour and all end in DrawConvexFan. Bitmaps,
 * icons and text labels share DrawTexturedQuad, which maps a share of a bitmap onto four corners.
 * Pixel positions become vectors with a depth of zero. The translucent backdrops set the
 * transparency back to 0, not to an earlier value, so callers must not count on their own setting
 * surviving.
 */
#include "plugin/projector/view/primitives.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/display/icon_spreading.h"
#include "engine/math/counts.h"
#include "engine/math/unit_range.h"
#include "plugin/base/preferences.h"

namespace kavel {
namespace {

constexpr host::Vector kBackdropColour = {0.05, 0.05, 0.07};
constexpr host::Vector kOutlineColour = {0.45, 0.45, 0.48};
constexpr host::Vector kGripColour = {0.45, 0.45, 0.5};
// Of 255. Backdrops are always blended, so that they sort with the other translucent drawing.
constexpr std::int32_t kLeastTransparency = 5;
// The corners of the polygon that stands for a disc, 18 degrees apart.
constexpr int kDiscCorners = 20;
// Pixels by which the disc reaches past the icon: an icon of size 24 gets a radius of 16.
constexpr double kDiscRim = 4;
constexpr std::int32_t kLabelMargin = 4;
// From the start of one dash to the start of the next, which leaves a gap of 0.8 dashes.
constexpr double kDashPeriod = 1.8;  // in dashes
// More than these would blur into a line anyway.
constexpr double kMostDashes = 1000;

using Quad = std::array<host::Vector, 4>;

host::Vector OnScreen(Point2 point) {
  return {point.x, point.y, 0};
}

// Goes round from the top left by way of the top right. DrawTexturedQuad pairs its texture corners
// with this order, and the fan needs neighbours to follow each other.
Quad CornersOf(const ScreenBox& box) {
  return {{{box.x0, box.y0, 0}, {box.x1, box.y0, 0}, {box.x1, box.y1, 0}, {box.x0, box.y1, 0}}};
}

// The corner numbered `corners` falls on corner 0 again, which is how DrawCircle closes. `corners`
// must not be zero.
host::Vector OnCircle(const host::Matrix& frame, double radius, int corner, int corners) {
  const double angle = 2 * std::numbers::pi * corner / corners;
  return frame * host::Vector(radius * std::cos(angle), radius * std::sin(angle), 0);
}

void DrawIconDisc(host::BaseDraw& view, Point2 centre, double half_size) {
  view.SetTransparency(-kLeastTransparency);
  DrawDisc(view, centre, half_size + kDiscRim, kBackdropColour);
  // The icon drawn next must not inherit the disc's transparency.
  view.SetTransparency(0);
}

}  // namespace

ScreenFrame FrameOf(const host::BaseDraw& view) {
  const host::ViewFrame frame = view.GetFrame().value_or(host::ViewFrame{0, 0, 640, 480});
  return {frame.left, frame.top, frame.right, frame.bottom};
}

void DrawSegment(host::BaseDraw& view, Point2 from, Point2 to) {
  view.DrawLine(OnScreen(from), OnScreen(to));
}

// The modulo joins the last corner to the first. An empty span draws nothing.
void DrawClosedLine(host::BaseDraw& view, std::span<const host::Vector> corners) {
  for (std::size_t i = 0; i < corners.size(); ++i) {
    view.DrawLine(corners[i], corners[(i + 1) % corners.size()]);
  }
}

void DrawBoxOutline(host::BaseDraw& view, const ScreenBox& box) {
  DrawClosedLine(view, CornersOf(box));
}

void DrawCircle(host::BaseDraw& view, const host::Matrix& frame, double radius, int segments) {
  host::Vector from = OnCircle(frame, radius, 0, segments);
  for (int i = 1; i <= segments; ++i) {
    const host::Vector to = OnCircle(frame, radius, i, segments);
    view.DrawLine(from, to);
    from = to;
  }
}

// Chooses a whole number of dashes near the preferred period, then stretches or shrinks the gaps
// so that the last dash ends exactly at `to`. For a length of 10 and a dash of 2, the count is 3
// and the period 4, with dashes at 0 to 2, 4 to 6 and 8 to 10.
void DrawDashedLine(host::BaseDraw& view, const host::Vector& from, const host::Vector& to,
                    double dash) {
  const double length = Length(to - from);
  // Negated so that a NaN length draws nothing either.
  if (!(length >= 1e-4)) return;
  const double count = std::floor(length / (kDashPeriod * dash) + 0.5);
  // A count of 1 would divide by zero below. A dash of zero makes the count infinite, which also
  // ends in the solid line.
  if (!(count > 1 && count <= kMostDashes)) {
    view.DrawLine(from, to);
    return;
  }
  const double period = (length - dash) / (count - 1);
  for (int i = 0; i < count; ++i) {
    view.DrawLine(Lerp(from, to, i * period / length),
                  Lerp(from, to, (i * period + dash) / length));
  }
}

// Every triangle shares the first point, so the points must run in order round a convex outline.
// Four points give two triangles; fewer than three draw nothing.
void DrawConvexFan(host::BaseDraw& view, std::span<const host::Vector> points,
                   const host::Vector& colour) {
  const host::Vector colours[] = {colour, colour, colour};
  for (std::size_t i = 2; i < points.size(); ++i) {
    view.DrawPolygon(std::array{points[0], points[i - 1], points[i]}, colours);
  }
}

void DrawFilledRect(host::BaseDraw& view, const ScreenBox& box, const host::Vector& colour) {
  DrawConvexFan(view, CornersOf(box), colour);
}

void DrawDisc(host::BaseDraw& view, Point2 centre, double radius, const host::Vector& colour) {
  std::array<host::Vector, kDiscCorners> corners;
  for (int i = 0; i < kDiscCorners; ++i) {
    corners[i] = OnCircle({.off = OnScreen(centre)}, radius, i, kDiscCorners);
  }
  DrawConvexFan(view, corners, colour);
}

void DrawPanelBackdrop(host::BaseDraw& view, const ScreenBox& box) {
  const double opacity = PrefsPanelOpacity();
  if (opacity <= 0) return;
  // An opacity of 0.75 gives a transparency of about 64. Full opacity would give 0, which the
  // lower limit raises so that the panel is still blended.
  view.SetTransparency(-std::max<std::int32_t>(UnitToByte(1 - opacity), kLeastTransparency));
  DrawFilledRect(view, box, kBackdropColour);
  view.SetTransparency(0);
}

void DrawPanelOutline(host::BaseDraw& view, const ScreenBox& box) {
  view.SetPen(kOutlineColour);
  DrawBoxOutline(view, box);
}

void DrawResizeGrip(host::BaseDraw& view, Point2 corner) {
  view.SetPen(kGripColour);
  // Three parallel diagonals, each ending one pixel inside the corner's two edges. The longest
  // runs from 9 left and 1 up to 1 left and 9 up.
  for (const double reach : {3, 6, 9}) {
    DrawSegment(view, {corner.x - reach, corner.y - 1}, {corner.x - 1, corner.y - reach});
  }
}

void DrawTexturedQuad(host::BaseDraw& view, const host::BaseBitmap& bitmap, const Quad& points,
                      const QuadLook& look) {
  // In the same order as the points. A `used` of {0.5, 1} stretches the left half of the bitmap
  // over the whole quad.
  const Point2 places[] = {{0, 0}, {look.used.x, 0}, look.used, {0, look.used.y}};
  std::array<host::TextureCorner, 4> corners;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    corners[i] = {.point = points[i], .colour = look.tint, .u = places[i].x, .v = places[i].y};
  }
  view.DrawTexture(bitmap, corners, look.alpha);
}

void DrawTile(host::BaseDraw& view, const host::BaseBitmap* bitmap, const ScreenBox& box,
              Point2 used) {
  if (bitmap == nullptr) return;
  DrawTexturedQuad(view, *bitmap, CornersOf(box), {.alpha = host::ALPHA_IGNORED, .used = used});
}

void DrawTintedIcon(host::BaseDraw& view, HudIcon icon, const ScreenBox& box,
                    const host::Vector& tint) {
  if (const host::BaseBitmap* bitmap = DescriptionIcon(icon)) {
    DrawTexturedQuad(view, *bitmap, CornersOf(box), {.tint = tint});
  }
}

void DrawHudIcon(host::BaseDraw& view, HudIcon icon, Point2 centre, double size, double angle) {
  const host::BaseBitmap* bitmap = DescriptionIcon(icon);
  if (bitmap == nullptr) return;
  // Drawn before the icon so that it lies beneath.
  DrawIconDisc(view, centre, size / 2);
  // Laid out around the origin first, so that the turn is about the icon's own centre; only then
  // is each corner moved into place.
  Quad corners = CornersOf(ScreenBox::Around({}, size / 2));
  for (host::Vector& corner : corners) {
    corner = OnScreen(centre) + OnScreen(TurnedOnScreen({corner.x, corner.y}, angle));
  }
  DrawTexturedQuad(view, *bitmap, corners, {});
}

void DrawTextLabel(host::BaseDraw& view, TextBand& band, const host::String& text,
                   const ScreenBox& box) {
  if (text.IsEmpty()) return;
  // On whole pixels, so that each texel of the band covers one.
  const ScreenBox whole = {std::floor(box.x0), std::floor(box.y0), std::floor(box.x1),
                           std::floor(box.y1)};
  // Asks for a bitmap area of exactly the box's size in pixels. Both sides are whole already, so
  // NearestCount only changes the type.
  const host::BaseBitmap* bitmap = band.RenderTextBand({.text = text,
                                                        .width = NearestCount(whole.x1 - whole.x0),
                                                        .height = NearestCount(whole.y1 - whole.y0),
                                                        .pad = kLabelMargin});
  // Keeps the scene's lights from shading the text, until the function returns.
  const Unlit unlit(view);
  // The band's bitmap may be larger than the text area, so only the share given by U and V is
  // shown.
  DrawTile(view, bitmap, whole, {band.U(), band.V()});
}

}  // namespace kavel
