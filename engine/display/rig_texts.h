// The sentences that describe a stacked rig in the attribute manager. Lengths are centimetres.
// Pure functions; thread-safe.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/placement/rig_fit.h"
#include "engine/placement/rig_settings.h"

namespace kavel {

// How many machines the frame or the model takes. Begins with a space, to be appended.
std::string StackLimitText(const RigSettings& rig);

// What is known about whether the lenses can bring all pictures together.
struct RigReach {
  bool fits = true;
  bool has_image_circle = false;
  bool gap_held = false;
};

std::string RigLayoutText(const RigSettings& rig, const RigReach& reach);

// `unit_lumens` is the rated output of one machine.
std::string RigLightText(const RigLoadTotals& totals, double unit_lumens, double throw_ratio);
// Weight and power draw.
std::string RigLoadText(const RigLoadTotals& totals);

// The picture that all machines light.
struct RigPicture {
  double width = 0;
  double matrix_width = 0;
  double matrix_height = 0;
};

// One line for each machine with its lens shift. If there are more than `most_lines`, the last line
// counts the rest, so `most_lines` must be at least 1. `units` must hold the listed machines; it is
// not read for a single one.
std::vector<std::string> RigUnitLines(const RigSettings& rig, std::span<const StackUnitShift> units,
                                      const RigPicture& picture, std::size_t most_lines);

}  // namespace kavel
