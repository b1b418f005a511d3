// Finds the lightest catalogue projector that can light a wall from a given position, with its lens
// and lens shift. Lengths are metres.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/catalogue/projector_database.h"
#include "engine/optics/solver.h"

namespace kavel {

struct Wish {
  double wall_width = 0;
  double wall_height = 0;
  double distance = 0;  // from the lens to the wall
  double rise = 0;      // height of the wall's centre above the lens
  double lux = 0;
};

struct Plan {
  const ProjectorRow* projector = nullptr;
  const LensRow* lens = nullptr;
  OpticsSolution optics;  // in centimetres, as in projector objects
  Point2 shift;           // in picture widths
};

struct PlanSearch {
  std::int32_t bright_enough = 0;  // projectors with enough light
  std::int32_t fitting = 0;        // those of them with a lens that fits the throw
  std::optional<Plan> lightest;
};

PlanSearch SearchPlan(const ProjectorDatabase& database, const Wish& wish);

}  // namespace kavel
