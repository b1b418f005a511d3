// Finds the fitting shift nearest to a target, in a region of any shape. Pure; thread-safe.
#pragma once

#include <optional>

#include "engine/placement/stack_fit.h"

namespace kavel {

// Returns nullopt if no shift fits. The result lies slightly inside the limit where there is room.
std::optional<Point2> NearestFittingShift(const ShiftRegion& region, const Footprint& footprint,
                                          Point2 target);

}  // namespace kavel
