#include "engine/pictures/colour_ramp.h"

#include <algorithm>

namespace kavel {

Rgb SampleColourStops(const std::vector<Rgb>& stops, double t) {
  if (stops.empty()) return {0.5, 0.5, 0.5};
  const std::size_t last = stops.size() - 1;
  const double x = (t > 0 ? std::min(t, 1.0) : 0.0) * static_cast<double>(last);
  const std::size_t i = static_cast<std::size_t>(x);
  const Rgb& a = stops[i];
  const Rgb& b = stops[std::min(i + 1, last)];
  const double f = x - static_cast<double>(i);
  return {a.r + (b.r - a.r) * f, a.g + (b.g - a.g) * f, a.b + (b.b - a.b) * f};
}

}  // namespace kavel
