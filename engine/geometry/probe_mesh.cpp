#include "engine/geometry/probe_mesh.h"

#include "engine/geometry/ring_tube.h"

namespace kavel {
namespace {

// From the back of the head over its rim to the dome of the sensor.
PolyMesh MakeHead() {
  struct Step {
    double x, radius;
  };
  constexpr Step kProfile[] = {{-0.137, 0.21}, {-0.115, 0.25}, {0.04, 0.25}, {0.062, 0.23},
                               {0.062, 0.18},  {0.084, 0.15},  {0.098, 0.09}};
  const std::vector<Point2> circle = UnitCircle(24);
  RingTube head(std::size(kProfile), circle.size());
  for (const Step& step : kProfile) {
    head.Append(MakeTubeRing({step.x, 0, 0}, {1, 0, 0}, circle, step.radius));
  }
  head.CloseBack({-0.137, 0, 0});
  head.CloseFront({0.103, 0, 0});
  return head.Take();
}

// From its lower end up into the head.
PolyMesh MakeBody() {
  struct Step {
    double z, half_depth, half_width;
  };
  constexpr Step kProfile[] = {{-0.75, 0.05, 0.16},
                               {-0.72, 0.075, 0.195},
                               {-0.34, 0.075, 0.195},
                               {-0.24, 0.06, 0.11},
                               {-0.12, 0.06, 0.11}};
  constexpr double kMiddle = -0.04;
  constexpr double kBevel = 0.03;
  RingTube body(std::size(kProfile), 8);
  for (const auto& [z, x, y] : kProfile) {
    Ring ring = {{x, -y + kBevel, z},  {x, y - kBevel, z},  {x - kBevel, y, z},
                 {-x + kBevel, y, z},  {-x, y - kBevel, z}, {-x, -y + kBevel, z},
                 {-x + kBevel, -y, z}, {x - kBevel, -y, z}};
    for (Vector3D& point : ring) point.x += kMiddle;
    body.Append(ring);
  }
  body.CloseBack({kMiddle, 0, kProfile[0].z});
  body.CloseFront({kMiddle, 0, kProfile[4].z});
  return body.Take();
}

}  // namespace

PolyMesh MakeProbeMesh(double scale) {
  PolyMesh probe = MakeHead();
  AppendPolyMesh(MakeBody(), probe);
  for (Vector3D& point : probe.points) point = scale * point;
  return probe;
}

}  // namespace kavel
