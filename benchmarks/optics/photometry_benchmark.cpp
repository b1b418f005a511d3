// The illuminance of one beam at many points, compared with the same arithmetic inline.
#include <benchmark/benchmark.h>

#include <cmath>
#include <random>

#include "engine/beam/photometry.h"

namespace kavel {
namespace {

ProjectorLightSource Source() {
  const BeamFrame frame = MakeBeamFrame({1, 2, -0.5}, {0, 0, 1}, 0.1);
  return FillProjectorLightSource("A", {3, 4, 5}, frame,
                                  {.screen_width = 4,
                                   .aspect = 0.5625,
                                   .throw_ratio = 1.5,
                                   .screen_distance = 6,
                                   .lens_shift_h = 0.1,
                                   .lens_shift_v = 0.2,
                                   .lumens = 10000,
                                   .aperture_width = 0.1});
}

// Points in front of the lens, about half of them inside the beam.
std::vector<Vector3D> Points(const ProjectorLightSource& source) {
  // The fixed seed gives both benchmarks the same points.
  std::mt19937 random(1);
  std::uniform_real_distribution<double> across(-0.45, 0.45), along(1, 10);
  std::vector<Vector3D> points(4096);
  for (Vector3D& point : points) {
    const double depth = along(random);
    // The beam looks along its own -Z, hence -depth. The offsets follow the lens shift: 0.1 and
    // 0.2 of a picture 4 wide at distance 6 come to about 0.07 and 0.13 per unit of depth.
    point = source.cone_world.TransformPoint(
        {(across(random) - 0.07) * depth, (across(random) + 0.13) * depth, -depth});
  }
  return points;
}

void BeamLux(benchmark::State& state) {
  const ProjectorLightSource source = Source();
  // Inverted once, outside the timed loop, as in the yardstick.
  const Matrix4x4 world_to_beam = source.cone_world.Inverse();
  const std::vector<Vector3D> points = Points(source);
  for (auto _ : state) {
    double sum = 0;
    for (const Vector3D& point : points) {
      // A point without a value adds nothing, which matches the continue statements in the
      // yardstick.
      sum += BeamLuxAtPoint(source, world_to_beam, point).value_or(0);
    }
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * points.size());
  state.counters["allowed"] = 1.5;
}
BENCHMARK(BeamLux)->Name("photometry/beam_lux");

void BeamLuxWrittenOut(benchmark::State& state) {
  const ProjectorLightSource s = Source();
  const Matrix4x4 m = s.cone_world.Inverse();
  const std::vector<Vector3D> points = Points(s);
  for (auto _ : state) {
    double sum = 0;
    for (const Vector3D& p : points) {
      const double x = m(0, 0) * p.x + m(0, 1) * p.y + m(0, 2) * p.z + m(0, 3);
      const double y = m(1, 0) * p.x + m(1, 1) * p.y + m(1, 2) * p.z + m(1, 3);
      const double depth = -(m(2, 0) * p.x + m(2, 1) * p.y + m(2, 2) * p.z + m(2, 3));
      // Skips points behind the lens or practically on it.
      if (depth <= 1e-6) continue;
      const double w = s.screen_width, h = w * s.aspect, a = s.aperture_width;
      // The shift of the centre grows with far and the size of the picture with part, so the two
      // distances stay separate.
      const double far = depth / s.nominal_distance, part = depth / s.screen_distance;
      const double centre_x = -far * w * s.lens_shift_h / s.matrix_width;
      const double centre_y = far * w * s.lens_shift_v / s.matrix_width;
      if (std::fabs(x - centre_x) > w * part * 0.5) continue;
      if (std::fabs(y - centre_y) > h * part * 0.5) continue;
      // The lit area grows from the aperture to the full picture. With the values from Source,
      // depth 6 gives 10000 / (4 * 2.25), about 1111, and depth 3 gives 10000 / (2.05 * 1.175),
      // about 4152. The aperture keeps the divisor above zero close to the lens.
      sum += s.lumens / ((a + (w - a) * part) * (a + (h - a) * part));
    }
    // Uses the sum, without which the compiler could remove the loop.
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * points.size());
}
BENCHMARK(BeamLuxWrittenOut)->Name("photometry/beam_lux/yardstick");

}  // namespace
}  // namespace kavel
