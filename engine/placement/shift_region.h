// The area in which a lens can place the picture: its image circle from the catalogue, or the zone
// of a custom lens. Plain values; thread-safe.
#pragma once

#include <vector>

#include "engine/placement/lens_shift.h"

namespace kavel {

// In image widths around the lens axis. The outline is implicitly closed and may have either
// winding.
struct ShiftRegion {
  std::vector<Point2> polygon;
  double width = 1;   // picture width
  double aspect = 1;  // image height / width; treated as 1 unless above 1e-6
};

// Returns false if the region has too few points or the picture has no width.
bool RegionHasArea(const ShiftRegion& region);

// Half the picture's size.
double HalfWidth(const ShiftRegion& region);
double HalfHeight(const ShiftRegion& region);

// Returns the octagon that the picture sweeps while its shift stays inside the lens's diamond. It
// is slightly enlarged, so that a picture exactly at a limit is inside.
std::vector<Point2> CustomShiftZone(const ShiftTravel& travel);
ShiftRegion CustomShiftZoneRegion(const ShiftTravel& travel);

}  // namespace kavel
