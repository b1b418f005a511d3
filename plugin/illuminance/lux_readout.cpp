/*
 * Draws a cross at a measured point and a text panel joined to it by a line. Show must come first:
 * it formats the reading, measures the text and stores the panel's size, and does so again only
 * when the reading or the chosen fields change. Draw then places the panel anew each time, as the
 * view may have moved.
 */
#include "plugin/illuminance/lux_readout.h"

#include <algorithm>
#include <array>

#include "host/pictures/text.h"
#include "plugin/base/host_values.h"
#include "plugin/illuminance/view_frame.h"

namespace kavel {
namespace {

constexpr int kLineHeight = std::max(10, host::kTextHeight);
constexpr int kLineSpacing = kLineHeight + 2;
constexpr int kPadding = 6;
constexpr std::int32_t kPanelTransparency = -60;
constexpr host::Vector kLeaderColour(0.55);
constexpr host::Vector kTextColour(1);
constexpr host::Vector kMarkerColour = {1, 1, 0};
constexpr double kMarkerArm = 8;  // pixels

Point2 OnScreen(const host::Projection& projection, const host::Vector& point) {
  const host::Vector place = projection.WorldToScreen(point);
  return {place.x, place.y};
}

// The eight corners of the object's bounding box. The bits of the index choose the sides: 5 is
// binary 101 and gives +x, -y, +z. A null object gives an empty list.
std::vector<Point2> BoxOnScreen(const host::Projection& projection,
                                const host::BaseObject* object) {
  std::vector<Point2> corners;
  if (object == nullptr) return corners;
  const host::Matrix world = object->GetMg();
  for (int i = 0; i < 8; ++i) {
    const host::Vector side((i & 1) != 0 ? 1 : -1, (i & 2) != 0 ? 1 : -1, (i & 4) != 0 ? 1 : -1);
    corners.push_back(
        OnScreen(projection, world * (object->GetMp() + Scaled(object->GetRad(), side))));
  }
  return corners;
}

// A parallel view also shows what is behind its camera.
bool IsInFront(const host::BaseDraw& view, const host::Vector& point) {
  const host::Projection projection = view.GetProjection();
  return projection.IsParallel() ||
         projection.WorldToCamera(point).z > host::NearClippingOf(view.GetUsedCamera());
}

void DrawMarker(host::BaseDraw& view, const host::Vector& point) {
  // Converts pixels to world units at the point's depth, so the cross spans 16 pixels on screen
  // near or far.
  const double arm = kMarkerArm * view.PixelSize(view.WorldToScreen(point).z);
  view.SetMatrix_Matrix(nullptr, host::Matrix());
  view.SetPen(kMarkerColour);
  // The surface that it marks, and the luma map on it, would hide most of the cross.
  view.SetDepth(false);
  for (int axis = 0; axis < 3; ++axis) {
    host::Vector step;
    step[axis] = arm;
    view.DrawLine(point - step, point + step);
  }
  view.SetDepth(true);
}

}  // namespace

// Needs the screen matrix to be set. Fans out triangles from the first corner, so an outline of
// four points gives (0, 1, 2) and (0, 2, 3).
void FillPanel(host::BaseDraw& view, const ScreenBox& panel) {
  const std::vector<Point2> outline = ReadoutOutline(panel);
  const auto at = [&outline](std::size_t i) { return host::Vector(outline[i].x, outline[i].y, 0); };
  const std::array<host::Vector, 3> black = {};
  view.SetTransparency(kPanelTransparency);
  for (std::size_t i = 1; i + 1 < outline.size(); ++i) {
    view.DrawPolygon(std::array{at(0), at(i), at(i + 1)}, black);
  }
  view.SetTransparency(0);
}

void LuxReadout::Show(const LuxReading& reading, const ReadoutFields& fields) {
  if (shown_ && shown_->first == reading && shown_->second == fields) return;
  shown_ = {reading, fields};
  lines_.clear();
  int widest = 0;
  for (const std::string& line : FormatReadoutLines(reading, fields)) {
    widest = std::max(widest, host::TextWidth(lines_.emplace_back(ToC4DString(line))));
  }
  // A floating-point count keeps the subtraction below from wrapping around when there are no
  // lines.
  const auto count = static_cast<double>(lines_.size());
  panel_size_ = {widest + 3.0 * kPadding, (count - 1) * kLineSpacing + kLineHeight + 2 * kPadding};
}

void LuxReadout::Draw(host::BaseDraw& view, const host::Vector& point,
                      const host::BaseObject* anchor) const {
  if (!IsInFront(view, point)) return;
  DrawMarker(view, point);
  DrawPanel(view, point, anchor);
}

void LuxReadout::DrawPanel(host::BaseDraw& view, const host::Vector& point,
                           const host::BaseObject* anchor) const {
  const std::optional<ScreenBox> frame = ScreenBoxOf(view);
  // The cross has been drawn by now and stays even if there is no text or no frame for a panel.
  if (lines_.empty() || !frame) return;
  const host::Projection projection = view.GetProjection();
  const Point2 target = OnScreen(projection, point);
  const ScreenBox panel =
      PlaceReadout(*frame, ReadoutAnchor(target, BoxOnScreen(projection, anchor)), panel_size_);

  // The panel and its leader are given in pixels. The matrix goes back to world space at the end,
  // for whatever is drawn next.
  view.SetMatrix_Screen();
  FillPanel(view, panel);
  view.SetPen(kLeaderColour);
  view.DrawLine2D({panel.x1 - kPadding, panel.y0, 0}, {target.x, target.y, 0});
  view.SetPen(kTextColour);
  auto y = static_cast<std::int32_t>(panel.y0) + kPadding;
  for (const host::String& line : lines_) {
    view.DrawHUDText(static_cast<std::int32_t>(panel.x0) + kPadding, y, line);
    y += kLineSpacing;
  }
  view.SetMatrix_Matrix(nullptr, host::Matrix());
}

}  // namespace kavel
