// Text outlines: all pixels within a given distance of the ink.
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/pictures/text_raster.h"

namespace kavel {
namespace {

constexpr float kFar = std::numeric_limits<float>::infinity();

// A 1D squared distance transform: each value becomes the minimum over all positions of (distance
// to that position)² + its value. Computed in one pass from the lower envelope of parabolas
// (Felzenszwalb and Huttenlocher).
class LineTransform {
 public:
  explicit LineTransform(std::size_t longest)
      : values_(longest), places_(longest), starts_(longest) {}

  // `line` holds `count` values, `stride` apart.
  void Run(float* line, std::size_t count, std::size_t stride) {
    for (std::size_t i = 0; i < count; ++i) values_[i] = line[i * stride];
    const std::size_t parabolas = BuildEnvelope(count);
    if (parabolas == 0) return;
    std::size_t k = 0;
    for (std::size_t i = 0; i < count; ++i) {
      const double x = static_cast<double>(i);
      while (k + 1 < parabolas && starts_[k + 1] < x) ++k;
      const double distance = x - static_cast<double>(places_[k]);
      line[i * stride] = static_cast<float>(distance * distance + values_[places_[k]]);
    }
  }

 private:
  // Returns the position from which the parabola of `b` is below that of `a`. Requires a < b.
  double Crossing(std::size_t a, std::size_t b) const {
    const double xa = static_cast<double>(a);
    const double xb = static_cast<double>(b);
    return ((values_[b] + xb * xb) - (values_[a] + xa * xa)) / (2 * (xb - xa));
  }

  std::size_t BuildEnvelope(std::size_t count) {
    std::size_t parabolas = 0;
    for (std::size_t i = 0; i < count; ++i) {
      if (values_[i] == kFar) continue;
      double start = -std::numeric_limits<double>::infinity();
      while (parabolas > 0) {
        start = Crossing(places_[parabolas - 1], i);
        if (start > starts_[parabolas - 1]) break;
        --parabolas;
      }
      if (parabolas == 0) start = -std::numeric_limits<double>::infinity();
      places_[parabolas] = i;
      starts_[parabolas] = start;
      ++parabolas;
    }
    return parabolas;
  }

  std::vector<float> values_;
  std::vector<std::size_t> places_;
  std::vector<double> starts_;
};

// Coverage falls from full, half a pixel inside the radius, to zero, half a pixel outside it.
std::uint8_t CoverageAt(float squared_distance, double radius) {
  const float limit = static_cast<float>((radius + 0.5) * (radius + 0.5));
  if (squared_distance <= 0) return 255;
  if (!(squared_distance < limit)) return 0;
  const double coverage = std::clamp(radius + 0.5 - std::sqrt(squared_distance), 0.0, 1.0);
  return static_cast<std::uint8_t>(std::lround(coverage * 255));
}

}  // namespace

std::vector<std::uint8_t> BuildOutlineCoverage(const std::vector<std::uint8_t>& fill, int width,
                                               int height, RasterRegion region, double radius) {
  std::vector<std::uint8_t> outline(fill.size());
  const int x0 = std::max(region.x0, 0), x1 = std::min(region.x1, width - 1);
  const int y0 = std::max(region.y0, 0), y1 = std::min(region.y1, height - 1);
  if (x1 < x0 || y1 < y0) return outline;
  const std::size_t columns = static_cast<std::size_t>(x1 - x0) + 1;
  const std::size_t rows = static_cast<std::size_t>(y1 - y0) + 1;
  const auto pixel = [&](std::size_t x, std::size_t y) {
    return (y0 + y) * static_cast<std::size_t>(width) + x0 + x;
  };
  std::vector<float> distances(columns * rows);
  for (std::size_t y = 0; y < rows; ++y) {
    for (std::size_t x = 0; x < columns; ++x) {
      distances[y * columns + x] = fill[pixel(x, y)] >= 128 ? 0 : kFar;
    }
  }
  LineTransform transform(std::max(columns, rows));
  for (std::size_t x = 0; x < columns; ++x) transform.Run(&distances[x], rows, columns);
  for (std::size_t y = 0; y < rows; ++y) transform.Run(&distances[y * columns], columns, 1);
  for (std::size_t y = 0; y < rows; ++y) {
    for (std::size_t x = 0; x < columns; ++x) {
      outline[pixel(x, y)] =
          std::max(fill[pixel(x, y)], CoverageAt(distances[y * columns + x], radius));
    }
  }
  return outline;
}

}  // namespace kavel
