/*
 * Looks for the lightest projector that lights the whole wall from the wished distance. Each
 * projector in turn gets a fresh optics state, a lens for the needed throw ratio and a solution,
 * and then has to pass the tests for brightness, picture size and lens shift. The counts in the
 * result tell how many got past the first test and how many past all of them.
 */
#include "plan.h"

#include <algorithm>
#include <cmath>

#include "engine/catalogue/queries.h"
#include "engine/optics/lens_choice.h"
#include "engine/placement/shift_search.h"

namespace kavel {
namespace {

// Wishes are in metres, the optics in centimetres.
constexpr double kCentimetres = 100;

// Leaves the lens open; Solve enters it.
OpticsState StateOf(const ProjectorDatabase& database, const ProjectorRow& projector) {
  OpticsState state;
  state.relations = CopyRelationsOfProjector(database, projector.IdProjector);
  state.id_projector = projector.IdProjector;
  state.db_mode = true;
  state.has_db_data = true;
  state.matrix_h = projector.MatrixH;
  state.matrix_v = projector.MatrixV;
  state.lumens = NormalLumens(projector);
  state.lens_loss_preference = true;
  return state;
}

// The picture covers the whole wall, even if their aspect ratios differ.
double PictureWidth(const OpticsState& state, const Wish& wish) {
  // The aspect is height over width. A wall of 10 by 8 m and an aspect of 0.5625 need a width of
  // 14.2 m, as 10 m would give too low a picture.
  return std::max(wish.wall_width, wish.wall_height / PictureAspect(state));
}

OpticsSolution Solve(OpticsState& state, const Wish& wish) {
  OpticsInputs inputs;
  inputs.width = inputs.requested_width = PictureWidth(state, wish) * kCentimetres;
  inputs.scene_distance = wish.distance * kCentimetres;
  inputs.throw_ratio = inputs.scene_distance / inputs.width;
  const LensChoice choice = ChooseLensForThrowRatio(
      LensWindowsAt(state, {kModeWidth, inputs.width, 0}), 0, inputs.throw_ratio);
  // Must be set before SolveOptics, and SearchPlan reads it afterwards to find the relation.
  state.built_lens_id = state.selected_lens_id = choice.lens_id;
  return SolveOptics(state, inputs);
}

// Returns nullopt if the lens cannot shift its picture far enough to reach the wall.
std::optional<Point2> ShiftOnto(const RelationRow& relation, const OpticsState& state,
                                const Wish& wish) {
  // Shifts count in picture widths: a rise of 2 m with a picture 10 m wide is 0.2. The region
  // therefore has width 1.
  const Point2 wanted{0, wish.rise / PictureWidth(state, wish)};
  const ShiftRegion region{relation.ImageCirclePoints, 1, PictureAspect(state)};
  if (!RegionHasArea(region)) return std::nullopt;
  const auto reached = MoveShiftIntoRegion(region, PictureFootprint(region), wanted);
  // A shift that had to be moved to fit the region would miss part of the wall, so only the wanted
  // one counts, apart from rounding.
  if (!reached || std::hypot(reached->x - wanted.x, reached->y - wanted.y) > 1e-6) {
    return std::nullopt;
  }
  return reached;
}

}  // namespace

PlanSearch SearchPlan(const ProjectorDatabase& database, const Wish& wish) {
  PlanSearch search;
  for (const ProjectorRow& projector : database.Projectors()) {
    OpticsState state = StateOf(database, projector);
    const OpticsSolution optics = Solve(state, wish);
    if (optics.lux < wish.lux) continue;
    ++search.bright_enough;
    const RelationRow* relation =
        database.FindRelation(projector.IdProjector, state.selected_lens_id);
    if (!relation || optics.status != kFeasible || optics.width < optics.wanted_width) continue;
    const std::optional<Point2> shift = ShiftOnto(*relation, state, wish);
    if (!shift) continue;
    ++search.fitting;
    // Still counted as fitting, so `fitting` can be above zero while `lightest` is empty.
    if (projector.Weight < 0) continue;  // unknown
    // Of equal weights, the first one found stays.
    if (!search.lightest || projector.Weight < search.lightest->projector->Weight) {
      // Holds pointers to the rows, so the plan is usable only as long as they exist.
      search.lightest = {&projector, database.FindLens(relation->IdLens), optics, *shift};
    }
  }
  return search;
}

}  // namespace kavel
