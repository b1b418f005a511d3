// The rules of dragging the lens shift. They read the cache's shift region and its tile offsets,
// which must be fresh. Shifts are image widths. Any thread that may use the object.
#pragma once

#include "plugin/projector/parameters/records.h"

namespace kavel {

// The reachable shift nearest to `desired`, at the displayed precision; `drag_start` if there is
// none.
Point2 HoldShiftNearest(const RecordCache& cache, Point2 desired, Point2 drag_start);

// 1, or less when the whole travel of the lens spans only a few pixels, so that it can be set.
double ShiftDragGain(const RecordCache& cache, double pixels_per_image_width);

}  // namespace kavel
