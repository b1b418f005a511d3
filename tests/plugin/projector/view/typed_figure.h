// What must follow when a user types a figure:
// - The plan has the figure if a lens gives it while the body is on its stand, or else the nearest
//   picture that a lens gives from there. A fixed lens may miss it by 2 %.
// - Only a picture that a lens gives from elsewhere takes the body off its stand.
// - The target stays where it was, and the lens on its side of it.
// This knows the throw ratios, losses and lengths of the catalogue's lenses, and nothing of how a
// projector chooses among them. Centimetres.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/optics/lens_choice.h"
#include "tests/plugin/projector/view/plan.h"

namespace kavel {

struct TypedFigure {
  std::optional<CalcMode> mode;  // nullopt for the throw ratio
  double value = 0;              // centimetres, millimetres or lux
};

// Returns what is wrong with the plan after the figure was typed, or an empty string.
std::string TypedFigureFault(const TypedFigure& typed, const host::BaseObject& projector,
                             const Plan& before, const Plan& now);

// A lens that may be mounted, with its throw ratios at a distance.
struct LensReach {
  std::int32_t lens = 0;
  RatioSpan ratios;
  double slack = 0;  // a fixed lens counts as fitting within this fraction
  LensLossFigures loss;
};
std::vector<LensReach> LensesAt(const host::BaseObject& projector, double distance);

}  // namespace kavel
