// What a lux meter reads at one point, and the lines of text that show it. Plain values;
// thread-safe.
#pragma once

#include <string>
#include <vector>

namespace kavel {

struct LuxContribution {
  std::string name;  // of the projector
  double lux = 0;
  double distance_cm = 0;  // from its lens
  double mm_per_px = 0;    // the width of one of its pixels; 0 if unknown

  friend bool operator==(const LuxContribution&, const LuxContribution&) = default;
};

struct LuxReading {
  double total_lux = 0;
  std::vector<LuxContribution> contributions = {};  // brightest first

  friend bool operator==(const LuxReading&, const LuxReading&) = default;
};

struct ReadoutFields {
  bool show_lux = true;
  bool show_distance = true;
  bool show_mm_per_px = false;

  friend bool operator==(const ReadoutFields&, const ReadoutFields&) = default;
};

// One line per projector, after the total if there are several. Empty lines are left out.
std::vector<std::string> FormatReadoutLines(const LuxReading& reading, const ReadoutFields& fields);

}  // namespace kavel
