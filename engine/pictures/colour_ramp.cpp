#include "engine/pictures/colour_ramp.h"

#include <algorithm>

namespace kavel {

Rgb SampleColourStops(const std::vector<Rgb>& stops, double t) {
  if (stops.empty()) return {0.5, 0.5, 0.5};
  const std::size_t last = stops.size() - 1;
  const double x = (t > 0 ? std::min(t, 1.0) : 0.0) * static_cast<double>(last);
  const std::size_t i = static_cast<std::size_t>(x);
  return MixColours(stops[i], stops[std::min(i + 1, last)], x - static_cast<double>(i));
}

}  // namespace kavel
