// The fitting shift nearest to a wish, in a region of any shape. Pure; safe on any thread.
#pragma once

#include <optional>

#include "engine/placement/stack_fit.h"

namespace kavel {

// Nothing when no shift fits. The result lies a hair inside the limit wherever there is room.
std::optional<Point2> NearestFittingShift(const ShiftRegion& region, const Footprint& footprint,
                                          Point2 target);

}  // namespace kavel
