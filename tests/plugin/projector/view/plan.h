// What a crew hangs a projector by, and whether two such plans are the same.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "tests/support/projector_scene.h"

namespace kavel {

// The ends of some lenses' ranges depend on the width and are found by iteration.
inline constexpr double kRelativeTolerance = 1e-3;
inline constexpr double kSamePoint = 0.01;  // cm

// Nearly all zero for a projector without a beam. Centimetres.
struct Plan {
  host::Vector lens_place;
  host::Vector target;
  std::array<host::Vector, 4> picture = {};
  double width = 0;
  double lux = 0;
  std::optional<host::Vector> stand;  // the middle of the body
  double off_stand = 0;               // how far that is ahead of where the user put it
  std::int32_t lens = 0;
  bool chooses_lens = false;  // "(auto)": any later gesture may mount one
  std::vector<StackUnitSnapshot> machines;
  HoldMode hold = HoldMode::kNone;
  bool origin_at_lens = true;

  bool HasBeam() const { return !machines.empty(); }
};

// Both return what differs, or an empty string.
inline std::string AimDifference(const Plan& before, const Plan& after) {
  std::ostringstream text;
  const double lens = Length(after.lens_place - before.lens_place);
  const double target = Length(after.target - before.target);
  if (!(lens <= kSamePoint)) text << "lens off by " << lens << "; ";
  if (!(target <= kSamePoint)) text << "target off by " << target << "; ";
  return text.str();
}

// Shifts are percentages of half the picture.
inline std::string Difference(const Plan& before, const Plan& after) {
  std::ostringstream text;
  text << AimDifference(before, after);
  const auto compare = [&](const char* what, double old_value, double new_value, double slack) {
    if (!(std::abs(new_value - old_value) <= slack)) {
      text << what << " " << old_value << " -> " << new_value << "; ";
    }
  };
  compare("lens", before.lens, after.lens, 0);
  compare("width", before.width, after.width, kRelativeTolerance * before.width);
  compare("lux", before.lux, after.lux, 3 * kRelativeTolerance * before.lux);
  double off = 0;
  for (int i = 0; i < 4; ++i) off = std::max(off, Length(after.picture[i] - before.picture[i]));
  compare("corners off by", 0, off, kSamePoint + kRelativeTolerance * before.width);
  compare("machines", before.machines.size(), after.machines.size(), 0);
  for (std::size_t i = 0; i < std::min(before.machines.size(), after.machines.size()); ++i) {
    const StackUnitSnapshot& was = before.machines[i];
    const StackUnitSnapshot& is = after.machines[i];
    compare("machine off by", 0, Length(is.position - was.position), kSamePoint);
    compare("H shift", was.shift_h, is.shift_h, 0.05);
    compare("V shift", was.shift_v, is.shift_v, 0.05);
  }
  return text.str();
}

}  // namespace kavel
