// Finds the lightest machine of the catalogue that lights a wall from a given place, with its lens
// and its lens shift. Metres.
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
  double rise = 0;      // of the wall's middle over the lens
  double lux = 0;
};

struct Plan {
  const ProjectorRow* projector = nullptr;
  const LensRow* lens = nullptr;
  OpticsSolution optics;  // in centimetres, as projector objects have it
  Point2 shift;           // in picture widths
};

struct PlanSearch {
  std::int32_t bright_enough = 0;  // machines whose light would do
  std::int32_t fitting = 0;        // those of them with a lens that reaches the wall from there
  std::optional<Plan> lightest;
};

PlanSearch SearchPlan(const ProjectorDatabase& database, const Wish& wish);

}  // namespace kavel
