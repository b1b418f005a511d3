/*
 * Maps the lens-shift region to panel pixels and lays out the toolbar above it. ShiftInsetMapping
 * first settles the scale, then the offset that centres the region's bounds, and finally measures
 * the mean radius through the finished mapping. The toolbar is computed separately from a centre
 * and a radius, and its hit test uses the same boxes that IconBox reports.
 */
#include "engine/display/shift_inset.h"

#include <algorithm>
#include <cmath>

#include "engine/math/finite.h"

namespace kavel {
namespace {

constexpr double kTiny = 1e-6;
// The most that a region which is shrunk to fit spans, in pictures.
constexpr double kWidestRegion = 1.7;
constexpr double kLeastIcon = 10;
constexpr double kLeastIconGap = 4;

// Needs at least one point; ShiftInsetMapping returns early for an empty polygon.
ScreenBox BoundsOf(const std::vector<Point2>& points) {
  ScreenBox bounds = {points[0].x, points[0].y, points[0].x, points[0].y};
  for (const Point2 point : points) {
    bounds = {std::min(bounds.x0, point.x), std::min(bounds.y0, point.y),
              std::max(bounds.x1, point.x), std::max(bounds.y1, point.y)};
  }
  return bounds;
}

double ScaleFor(const ShiftRegion& region, const ScreenBox& bounds, double size, bool shrink) {
  const double width = region.width > kTiny ? region.width : bounds.x1 - bounds.x0;
  // Written as a negation so that NaN also ends here, as does a region without any width.
  if (!(width > kTiny)) return 1;
  if (!shrink) return size / width;
  const Point2 middle = bounds.Centre();
  double radius = 0;
  for (const Point2 point : region.polygon) {
    radius = std::max(radius, std::hypot(point.x - middle.x, point.y - middle.y));
  }
  // The region's extent is twice its largest distance from the middle. With width 1, radius 1.7
  // and size 100 the divisor is 2 and the scale 50, so the region spans 170 pixels, or 1.7 panel
  // sizes.
  return size / std::max(width, 2 * radius / kWidestRegion);
}

}  // namespace

Point2 ShiftInset::ToScreen(Point2 point) const {
  // The y axis flips here. Only the scaled distance is rounded, which gives whole pixels because
  // ShiftInsetMapping rounds the offset too. ToRegion does not round, so a round trip can be off
  // by up to half a pixel.
  return {offset.x + std::round(scale * point.x), offset.y + std::round(-scale * point.y)};
}

Point2 ShiftInset::ToRegion(Point2 pixel) const {
  return {(pixel.x - offset.x) / scale, (offset.y - pixel.y) / scale};
}

// The centre and the size are rounded separately, so that the picture keeps its size as it moves.
ScreenBox ShiftInset::PictureAt(Point2 shift) const {
  // A shift component that is not finite counts as 0, which places the picture on the lens axis in
  // that direction.
  const Point2 middle = ToScreen({FiniteOrZero(shift.x), FiniteOrZero(shift.y)});
  const Point2 half = {std::round(scale / 2), std::round(scale * aspect / 2)};
  return {middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y};
}

std::optional<ShiftInset> ShiftInsetMapping(const ShiftRegion& region, const HudPanel& panel,
                                            bool shrink_to_fit) {
  if (region.polygon.empty()) return std::nullopt;
  const ScreenBox bounds = BoundsOf(region.polygon);
  const double scale = ScaleFor(region, bounds, panel.size, shrink_to_fit);
  // The signs differ because y flips. With scale 100, bounds centred on (0.2, 0.1) and the panel
  // on (300, 200), the offset is (280, 210), and ToScreen takes the bounds' centre back to (300,
  // 200).
  ShiftInset inset = {.scale = scale,
                      .offset = {std::round(panel.centre.x - scale * bounds.Centre().x),
                                 std::round(panel.centre.y + scale * bounds.Centre().y)},
                      .centre = panel.centre,
                      .aspect = region.aspect > kTiny ? region.aspect : 1};
  double radii = 0;
  for (const Point2 point : region.polygon) {
    const Point2 pixel = inset.ToScreen(point);
    radii += std::hypot(pixel.x - panel.centre.x, pixel.y - panel.centre.y);
  }
  inset.mean_radius = radii / static_cast<double>(region.polygon.size());
  // ToRegion divides by the scale, hence the lower limit. The sum is finite only if both terms
  // are, and points that are not finite show up in the mean radius.
  if (!(scale >= 1e-9) || !std::isfinite(inset.mean_radius + inset.aspect)) return std::nullopt;
  return inset;
}

ScreenBox InsetToolbar::IconBox(std::int32_t slot) const {
  return ScreenBox::Around({first_icon.x + slot * (icon_size + gap), first_icon.y}, icon_size / 2);
}

ScreenBox InsetToolbar::Row() const {
  const ScreenBox icon = IconBox(0);
  return {panel.x0 + 1, icon.y0 - 2, panel.x1 - 1, icon.y1 + 2};
}

std::optional<std::int32_t> InsetToolbar::SlotAt(Point2 point) const {
  // The gaps between icons belong to no slot.
  for (std::int32_t slot = 0; slot < kInsetToolCount; ++slot) {
    if (IconBox(slot).Contains(point)) return slot;
  }
  return std::nullopt;
}

InsetToolbar InsetToolbarLayout(bool shown, Point2 centre, double radius, double largest_icon) {
  constexpr std::int32_t kGaps = kInsetToolCount - 1;
  const double room = 2 * radius + 2;
  // Radius 60 with icons up to 20 leaves room for 122: icons of 20 and gaps of 5.5 fill it
  // exactly. At radius 20 both minimums apply, and the row of 66 overhangs the room of 42 equally
  // on both sides.
  const double icon = std::max(
      std::min((room - kGaps * kLeastIconGap) / kInsetToolCount, largest_icon), kLeastIcon);
  const double gap = std::max((room - kInsetToolCount * icon) / kGaps, kLeastIconGap);
  const double row_width = kInsetToolCount * icon + kGaps * gap;

  ScreenBox panel = ScreenBox::Around(centre, radius + 4);
  // Kept before the panel's top moves up, since band and icons are measured from the edge of the
  // inset.
  const double inset_top = panel.y0;
  // While shown, the band ends where Row() begins, 2 pixels above the icons. Otherwise it
  // straddles the inset's top edge, from 13 pixels above to 10 below.
  const ScreenBox band = {centre.x - radius, shown ? inset_top - icon - 23 : inset_top - 13,
                          centre.x + radius, shown ? inset_top - icon - 2 : inset_top + 10};
  panel.y0 = band.y0 - 3;
  return {.icon_size = icon,
          .gap = gap,
          .first_icon = {centre.x - row_width / 2 + icon / 2, inset_top - icon / 2},
          .band = band,
          .panel = panel};
}

}  // namespace kavel
