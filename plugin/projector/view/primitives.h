// The shapes that a projector's overlays are made of. Unless noted, each draws in the space that
// the view is in, which for pixels must be screen space, and leaves it so. Main thread.
#pragma once

#include <array>
#include <span>

#include "engine/display/screen_box.h"
#include "host/viewport/view.h"
#include "plugin/projector/view/bitmaps.h"

namespace kavel {

// Of the view, or 640 x 480 while it has none.
ScreenFrame FrameOf(const host::BaseDraw& view);

// Switches the scene's lights off for the length of a scope.
class Unlit {
 public:
  explicit Unlit(host::BaseDraw& view) : view_(view) { view_.SetLightList(-1); }
  ~Unlit() { view_.SetLightList(0); }
  Unlit(const Unlit&) = delete;
  Unlit& operator=(const Unlit&) = delete;

 private:
  host::BaseDraw& view_;
};

// With the current pen.
void DrawSegment(host::BaseDraw& view, Point2 from, Point2 to);
void DrawClosedLine(host::BaseDraw& view, std::span<const host::Vector> corners);
void DrawBoxOutline(host::BaseDraw& view, const ScreenBox& box);
// In the plane of the first two axes of `frame`, around its origin.
void DrawCircle(host::BaseDraw& view, const host::Matrix& frame, double radius, int segments);
// Starts and ends with a dash. Solid if there is no room for two.
void DrawDashedLine(host::BaseDraw& view, const host::Vector& from, const host::Vector& to,
                    double dash);

void DrawConvexFan(host::BaseDraw& view, std::span<const host::Vector> points,
                   const host::Vector& colour);
void DrawFilledRect(host::BaseDraw& view, const ScreenBox& box, const host::Vector& colour);
void DrawDisc(host::BaseDraw& view, Point2 centre, double radius, const host::Vector& colour);

// As opaque as the preferences say.
void DrawPanelBackdrop(host::BaseDraw& view, const ScreenBox& box);
void DrawPanelOutline(host::BaseDraw& view, const ScreenBox& box);
// Inside a bottom right corner.
void DrawResizeGrip(host::BaseDraw& view, Point2 corner);

struct QuadLook {
  host::Vector tint = host::Vector(1);
  host::AlphaMode alpha = host::ALPHA_BLENDED;
  Point2 used = {1, 1};  // the share of the bitmap that is shown
};
// The points are top left, top right, bottom right, bottom left.
void DrawTexturedQuad(host::BaseDraw& view, const host::BaseBitmap& bitmap,
                      const std::array<host::Vector, 4>& points, const QuadLook& look);

// These draw nothing for a bitmap that is missing.
//
// The part of the bitmap up to `used`, without its alpha.
void DrawTile(host::BaseDraw& view, const host::BaseBitmap* bitmap, const ScreenBox& box,
              Point2 used = {1, 1});
void DrawTintedIcon(host::BaseDraw& view, HudIcon icon, const ScreenBox& box,
                    const host::Vector& tint);
// On a dark disc, turned clockwise by `angle` radians.
void DrawHudIcon(host::BaseDraw& view, HudIcon icon, Point2 centre, double size, double angle = 0);

// Nothing for an empty text.
void DrawTextLabel(host::BaseDraw& view, TextBand& band, const host::String& text,
                   const ScreenBox& box);

}  // namespace kavel
