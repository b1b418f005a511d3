/*
 * Builds the shift zone of a custom lens as an octagon and answers simple size questions about a
 * region. Zones are measured in image widths, so the picture there is 1 wide and `aspect` high.
 */
#include "engine/placement/shift_region.h"

namespace kavel {

bool RegionHasArea(const ShiftRegion& region) {
  return region.polygon.size() >= 3 && region.width > 1e-6;
}

double HalfWidth(const ShiftRegion& region) {
  return region.width / 2;
}

double HalfHeight(const ShiftRegion& region) {
  return (region.aspect > 1e-6 ? region.width * region.aspect : region.width) / 2;
}

std::vector<Point2> CustomShiftZone(const ShiftTravel& travel) {
  constexpr double kMargin = 1e-7;
  const double half_height = travel.aspect / 2;
  const double bottom = -half_height - travel.down - kMargin;
  const double top = half_height + travel.up + kMargin;
  const double left = -0.5 - travel.left - kMargin;
  const double right = 0.5 + travel.right + kMargin;
  // With aspect 0.5, up 0.5 and right 0.25, the upper right corner is cut from (0.75, 0.25) to
  // (0.5, 0.75), leaving out the margin.
  return {{-0.5, bottom}, {0.5, bottom}, {right, -half_height}, {right, half_height},
          {0.5, top},     {-0.5, top},   {left, half_height},   {left, -half_height}};
}

ShiftRegion CustomShiftZoneRegion(const ShiftTravel& travel) {
  return {.polygon = CustomShiftZone(travel), .width = 1, .aspect = travel.aspect};
}

}  // namespace kavel
