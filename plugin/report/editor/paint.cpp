/*
 * Scales layout units to pixels and passes the drawing on to the canvas. Each Clip narrows two
 * clips together: the canvas's own in pixels, and one in layout units that decides visibility,
 * hovering and the reach of recorded regions. Clips must end in the reverse order of their making,
 * as nested scopes do.
 */
#include "plugin/report/editor/paint.h"

#include <algorithm>
#include <cmath>

namespace kavel {

EditorPaint::Clip::Clip(EditorPaint& paint, const ReportBox& box)
    : paint_(paint), before_(paint.clip_) {
  // The intersection keeps an inner clip from reaching beyond the outer one.
  paint.clip_ = box.Within(before_);
  paint.canvas_.PushClip(box.Scaled(paint.editor_.scale));
}

EditorPaint::Clip::~Clip() {
  paint_.canvas_.PopClip();
  paint_.clip_ = before_;
}

void EditorPaint::Record(EditorHitRegion region) {
  if (measuring_) return;
  // A click then misses the part of a region that is scrolled out of view, whatever clip the
  // caller had set.
  region.clip = clip_;
  editor_.regions.push_back(region);
}

bool EditorPaint::PointerIsOver(const ReportBox& box) const {
  return editor_.pointer && box.Within(clip_).Contains(editor_.pointer->x, editor_.pointer->y);
}

void EditorPaint::Fill(const Rgb& colour, const ReportBox& box) {
  if (!measuring_) canvas_.FillRect(colour, box.Scaled(editor_.scale));
}

void EditorPaint::Outline(const Rgb& colour, const ReportBox& box) {
  if (!measuring_) canvas_.StrokeRect(colour, box.Scaled(editor_.scale), 1);
}

void EditorPaint::Polyline(const Rgb& colour, std::initializer_list<Point2> points, double width) {
  if (measuring_) return;
  const double scale = editor_.scale;
  const auto pixel = [&](const Point2& point) { return Point2{point.x * scale, point.y * scale}; };
  for (const Point2* to = points.begin() + 1; to < points.end(); ++to) {
    // A width of 1 at scale 0.4 rounds to 0, so it is raised to one pixel to stay visible.
    canvas_.DrawLine(colour, pixel(to[-1]), pixel(*to), std::max(std::round(width * scale), 1.0));
  }
}

double EditorPaint::Text(std::string_view text, const ReportTextStyle& style, double x, double top,
                         double height) {
  // Measured at the unscaled size, so the returned width is in layout units and is the same while
  // measuring.
  const ReportBox box = {x, top, Fonts().MeasureText(text, style), height};
  if (!measuring_) {
    canvas_.DrawText(text, style.Scaled(editor_.scale), box.Scaled(editor_.scale));
  }
  return box.w;
}

void EditorPaint::Items(std::span<const ReportDrawItem> items, Point2 origin) {
  if (measuring_) return;
  const double scale = editor_.scale;
  canvas_.PaintDrawList(items, ImagesOf(editor_.render_store),
                        {{origin.x * scale, origin.y * scale}, scale / kPointsPerUnit});
}

}  // namespace kavel
