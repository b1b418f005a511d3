// The logarithmic axis of the attribute manager's throw-ratio scale: its pixel columns and its
// graduation. Plain values; thread-safe.
#pragma once

#include <string>
#include <vector>

#include "engine/display/scale_ticks.h"

namespace kavel {

class TrAxis {
 public:
  // Pixels that stay free at either end.
  static constexpr int kMargin = 10;

  // `width` includes the margins.
  TrAxis(double lowest, double highest, int width);

  // Both stop at the ends of the axis.
  int ColumnOf(double ratio) const;
  double RatioAt(int column) const;

  double Clamped(double ratio) const;

 private:
  double lowest_;
  double highest_;
  double log_lowest_;
  double log_span_;
  int length_;
};

struct Graduation {
  AxisTicks axis;
  std::vector<std::string> labels;  // one for each tick
};

// The ends of a linear graduation get one more decimal where they need it.
Graduation TrScaleGraduation(double lo, double hi);

}  // namespace kavel
