/*
 * Holds a dragged lens shift inside the cached shift region and slows the drag where that region
 * covers few pixels; both functions only read the cache.
 */
#include "plugin/projector/rules/shift_drag.h"

#include "engine/placement/shift_limits.h"

namespace kavel {

Point2 HoldShiftNearest(const RecordCache& cache, Point2 desired, Point2 drag_start) {
  return ClampShiftPairToRegion(cache.shift_region, cache.tile_offsets, true, desired, drag_start);
}

double ShiftDragGain(const RecordCache& cache, double pixels_per_image_width) {
  return RegionTravelRatio(
      cache.shift_region, cache.tile_offsets,
      {.pixels_per_unit = pixels_per_image_width, .threshold = 10, .least_gain = 0.02});
}

}  // namespace kavel
