// The settings of the luma map, which shows illuminance as colours. Plain values; thread-safe.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

inline constexpr double kSmallestLumaCell = 0.2;  // cm
inline constexpr std::int32_t kMostEdgeRefinement = 4;

struct LumaMapSettings {
  double opacity = 0.8;
  bool show_unlit = false;  // also colour what no beam lights
  bool show_legend = true;
  bool auto_range = true;  // the top of the range follows the brightest value
  double min_lux = 0;
  double max_lux = 1000;
  double cell_size = 10;             // cm
  std::int32_t edge_refinement = 2;  // how often a cell may be quartered
  bool shadows = true;
  std::vector<Rgb> colour_table = {};  // 256 evenly spaced colours of the map's gradient
  std::uint32_t data_dirty = 0;        // changes with every edit of the settings

  friend bool operator==(const LumaMapSettings&, const LumaMapSettings&) = default;
};

// Returns the colour at `t`, clamped to 0..1 across the displayed range; grey if the table is
// empty.
inline Rgb LumaScaleColour(const LumaMapSettings& settings, double t) {
  return SampleColourStops(settings.colour_table, t);
}

}  // namespace kavel
