// The area in which a lens can place the picture: its image circle from the catalogue, or the zone
// of a custom lens. Plain values; safe on any thread.
#pragma once

#include <vector>

#include "engine/placement/lens_shift.h"

namespace kavel {

// In image widths around the lens axis. The outline closes itself and may run either way round.
struct ShiftRegion {
  std::vector<Point2> polygon;
  double width = 1;   // of the picture
  double aspect = 1;  // image height / width; counts as 1 when it is not above 1e-6
};

// False when the region says nothing: too few points, or a picture without width.
bool RegionHasArea(const ShiftRegion& region);

// Half the picture's size.
double HalfWidth(const ShiftRegion& region);
double HalfHeight(const ShiftRegion& region);

// The octagon that the picture sweeps while its shift stays inside the lens's diamond. It is a
// hair larger, so that a picture exactly at a limit lies inside.
std::vector<Point2> CustomShiftZone(const ShiftTravel& travel);
ShiftRegion CustomShiftZoneRegion(const ShiftTravel& travel);

}  // namespace kavel
