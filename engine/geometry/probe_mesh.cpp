#include "engine/geometry/probe_mesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

#include "engine/geometry/ring_tube.h"

namespace kavel {
namespace {

constexpr int kSides = 16;
constexpr double kHeadRadius = 0.25;

// A horizontal cross-section of the meter: a rounded rectangle.
struct Slice {
  double z = 0;
  double half_width = 0;  // along y
  double back = 0;        // along x
  double front = 0;
};

// From the lower end of the body up to its neck.
constexpr Slice kBody[] = {{-0.75, 0.17, -0.09, 0.01},  {-0.73, 0.195, -0.11, 0.03},
                           {-0.42, 0.195, -0.11, 0.03}, {-0.36, 0.18, -0.11, 0.03},
                           {-0.3, 0.125, -0.1, 0.02},   {-0.24, 0.11, -0.1, 0.02}};
constexpr int kHeadSlices = 10;

// The head is a disc whose lowest 30 degrees are inside the neck.
Slice HeadSlice(int i) {
  const double from_top = (kHeadSlices - i) * std::numbers::pi / 12;
  return {kHeadRadius * std::cos(from_top), kHeadRadius * std::sin(from_top), -0.137, 0.04};
}

// The sensor dome bulges from the front of the head.
Ring MakeRing(const Slice& slice, std::span<const Point2> circle) {
  Ring ring;
  const double middle = (slice.back + slice.front) / 2;
  for (const Point2& at : circle) {
    const double y = -slice.half_width * at.x;
    const double from_centre = std::hypot(y, slice.z) / kHeadRadius;
    const double dome = 0.063 * std::max(0.0, 1 - from_centre * from_centre);
    const double end = at.y > 0 ? slice.front + dome : slice.back;
    ring.push_back({middle + (end - middle) * std::min(1.0, 2 * std::fabs(at.y)), y, slice.z});
  }
  return ring;
}

// Caps the first ring with strips across the body.
void CloseLowerEnd(PolyMesh& probe) {
  constexpr int kHalf = kSides / 2;
  probe.faces.push_back({1, 0, kSides - 1, kSides - 1});
  for (int i = 1; i < kHalf - 1; ++i) {
    probe.faces.push_back({i + 1, i, kSides - i, kSides - i - 1});
  }
  probe.faces.push_back({kHalf, kHalf - 1, kHalf + 1, kHalf + 1});
}

}  // namespace

PolyMesh MakeProbeMesh(double scale) {
  const std::vector<Point2> circle = UnitCircle(kSides);
  RingTube tube(std::size(kBody) + kHeadSlices, kSides);
  for (const Slice& slice : kBody) tube.Append(MakeRing(slice, circle));
  for (int i = 0; i < kHeadSlices; ++i) tube.Append(MakeRing(HeadSlice(i), circle));
  tube.CloseFront({-0.05, 0, kHeadRadius});
  PolyMesh probe = tube.Take();
  CloseLowerEnd(probe);
  for (Vector3D& point : probe.points) point = scale * point;
  return probe;
}

}  // namespace kavel
