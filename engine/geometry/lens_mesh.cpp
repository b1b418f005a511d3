// Built in centimetres: the barrel starts on the body's face at the origin and leaves along +Z;
// bends turn towards +X.
#include "engine/geometry/lens_mesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/geometry/ring_tube.h"
#include "engine/math/finite.h"

namespace kavel {
namespace {

constexpr double kPi = std::numbers::pi;
constexpr int kMostSegments = 1000;

// Sizes in centimetres with both segment counts already clamped. SizesOf fills it once and the
// later steps only read it.
struct LensSizes {
  LensShape type;
  double diameter, radius, l1, l2, l3;
  int bend_segments;
  std::vector<Point2> circle;  // one point per side

  // A single bend segment gives a sharp corner made of one slanted ring instead of an arc of
  // rings.
  bool IsMitred() const { return bend_segments < 2; }
};

LensSizes SizesOf(const ProceduralLensGeometry& lens) {
  return {.type = lens.type,
          .diameter = 100 * lens.diameter,
          .radius = 100 * lens.diameter / 2,
          .l1 = 100 * lens.l1,
          .l2 = 100 * lens.l2,
          .l3 = 100 * lens.l3,
          .bend_segments = std::clamp(lens.bend_segments, 1, kMostSegments),
          .circle = UnitCircle(std::clamp(lens.segments, 3, kMostSegments))};
}

// Returns an error message for invalid sizes, or null.
const char* SizeError(const LensSizes& s) {
  const bool bent = s.type == kLensBent90 || s.type == kLensBent180;
  if (!IsLength(s.diameter)) return "lens diameter must be > 0";
  if (s.type == kLensStraight && !IsLength(s.l1)) return "straight lens: L1 must be > 0";
  if (bent && !IsLength(s.l2)) return "bent lens: L2 must be > 0";
  if (s.type == kLensBent180 && !IsLength(s.l1)) return "bent-180 lens: L1 must be > 0";
  // A mitred ring reaches back to L1 minus the radius, so a shorter L1 would put it behind the
  // face. With a diameter of 10 and an L1 of 4 its lowest point would be at z = -1.
  if (s.type == kLensBent90 && !(IsLength(s.l1) && s.l1 >= s.radius)) {
    return "bent-90 lens: L1 must be at least half the diameter";
  }
  // L2 is the distance between the axes of the outgoing and returning legs, so at one diameter or
  // less the two would touch or overlap.
  if (s.type == kLensBent180 && !(s.l2 > s.diameter && IsLength(s.l3))) {
    return "bent-180 lens: L2 must exceed the diameter and L3 be > 0";
  }
  return bent || s.type == kLensStraight ? nullptr : "unknown lens type";
}

// Offsetting each point along the barrel by its lateral position cuts the tube at 45 degrees.
Ring MakeMitredRing(const LensSizes& s, double x, double x_per_cos) {
  Ring ring;
  ring.reserve(s.circle.size());
  for (const Point2& at : s.circle) {
    // The side away from +X lies at -X on the first mitre and goes furthest along +Z. With a
    // radius of 5 its outermost point is at x = -5, z = L1 + 5.
    const double across = s.radius * at.x;
    ring.push_back({x + x_per_cos * across, -s.radius * at.y, s.l1 + across});
  }
  return ring;
}

// Builds a quarter turn in the XZ plane around `centre`, from angle `from` to `to`.
std::vector<Ring> MakeBendRings(const LensSizes& s, const Vector3D& centre, double bend_radius,
                                double from, double to) {
  // The tangent must follow the direction of travel, so it flips when the angle decreases. From pi
  // to pi/2 it turns from +Z to +X.
  const double sense = to >= from ? 1 : -1;
  std::vector<Ring> rings;
  // Both ends are included, giving one ring more than there are segments.
  for (int i = 0; i <= s.bend_segments; ++i) {
    const double t = from + static_cast<double>(i) / s.bend_segments * (to - from);
    const Vector3D outward{std::cos(t), 0, std::sin(t)};
    const Vector3D direction{-sense * std::sin(t), 0, sense * std::cos(t)};
    rings.push_back(MakeTubeRing(centre + bend_radius * outward, direction, s.circle, s.radius));
  }
  return rings;
}

// The end of the barrel. The glass is recessed at most `length` from `point`.
struct LensFront {
  Vector3D point;
  Vector3D direction;
  double length = 0;
};

// The section between the body and the front.
struct Barrel {
  std::vector<Ring> rings;
  LensFront front;
};

// Keeps the bend within one diameter and leaves at least 0.01 of straight tube before it where L1
// allows. A 180-degree lens has two bends sharing L2, so each gets less than half. Diameter 10, L1
// 30, L2 16 and L3 20 give 7.99.
double BendRadius(const LensSizes& s) {
  double radius = std::min(std::max(s.l1 - 0.01, 0.01), s.diameter);
  if (s.type == kLensBent180) {
    radius = std::min({radius, std::max(s.l3 - 0.01, 0.01), std::max(s.l2 / 2 - 0.01, 0.01)});
  }
  return radius;
}

Barrel MakeBarrel(const LensSizes& s) {
  if (s.type == kLensStraight) return {{}, {{0, 0, s.l1}, {0, 0, 1}, s.l1}};

  const double bend = BendRadius(s);
  Barrel barrel;
  if (s.IsMitred()) {
    barrel.rings.push_back(MakeMitredRing(s, 0, -1));
  } else {
    barrel.rings = MakeBendRings(s, {bend, 0, s.l1 - bend}, bend, kPi, kPi / 2);
  }
  if (s.type == kLensBent90) {
    // The bend ends at most one diameter from the first axis, so adding the diameter leaves at
    // least L2 of straight tube behind the front.
    barrel.front = {{s.diameter + s.l2, 0, s.l1}, {1, 0, 0}, s.l2};
    return barrel;
  }
  if (s.IsMitred()) {
    barrel.rings.push_back(MakeMitredRing(s, s.l2, 1));
  } else {
    for (Ring& ring : MakeBendRings(s, {s.l2 - bend, 0, s.l1 - bend}, bend, kPi / 2, 0)) {
      barrel.rings.push_back(std::move(ring));
    }
  }
  // The second corner uses up part of L3: the bend radius, or the tube's radius if mitred. The
  // rest can be negative when L3 is short, which BuildLensFront treats as zero.
  barrel.front = {{s.l2, 0, s.l1 - s.l3}, {0, 0, -1}, s.l3 - (s.IsMitred() ? s.radius : bend)};
  return barrel;
}

// Two rings for the widened rim, four for the edge and recess, and one for the glass.
constexpr std::size_t kMostFrontRings = 7;

// Builds the rim, recess and glass. Returns the index of the first glass face.
std::int32_t BuildLensFront(const LensSizes& s, const LensFront& front, RingTube& tube) {
  const auto append_ring = [&](double radius, double offset) {
    tube.Append(
        MakeTubeRing(front.point + offset * front.direction, front.direction, s.circle, radius));
  };
  const double length = std::max(front.length, 0.0);
  const double bevel = std::min(0.5 * length, 0.3 * s.diameter);
  // The lower limit keeps the recess from vanishing when no length is left. A length of 15 and a
  // diameter of 10 give a bevel of 3 and a recess of 1.
  const double recess = std::max(0.001, std::min(0.4 * length, 0.1 * s.diameter));
  double rim = s.radius;
  if (bevel > 1e-4) {
    rim = 1.1 * s.radius;
    // Two rings at the same position form a flat shoulder where the barrel widens by a tenth.
    // Without enough length for it, the rim keeps the barrel's radius.
    append_ring(s.radius, -bevel);
    append_ring(rim, -bevel);
  }
  append_ring(rim, 0);
  append_ring(0.88 * rim, 0);
  append_ring(0.84 * rim, -recess);
  append_ring(0.78 * rim, -recess);
  // Must be read before the dome's first ring is added, because the faces from here on count as
  // glass.
  const std::int32_t glass = tube.FaceCount();
  // The middle ring of the dome sits at 45 degrees on its profile. With a recess of 1 it lies
  // 0.434 behind the rim and the tip 0.2 behind, so the glass does not protrude.
  append_ring(0.7071 * 0.78 * rim, 0.7071 * 0.8 * recess - recess);
  tube.CloseFront(front.point - 0.2 * recess * front.direction);
  return glass;
}

void NameMaterials(std::int32_t glass, ModelMesh& mesh) {
  mesh.materialSlotNames = {"LensOff", "LensOn"};
  mesh.faceMaterials.assign(mesh.faces.size(), 1);
  // The glass index equals the number of faces before it, so exactly those are reset to the first
  // slot. This relies on the faces keeping their order during conversion.
  std::fill_n(mesh.faceMaterials.begin(), glass, 0);
}

}  // namespace

LensBuildResult BuildLensGeometry(const ProceduralLensGeometry& lens) {
  LensBuildResult result;
  const LensSizes sizes = SizesOf(lens);
  if (const char* error = SizeError(sizes)) {
    result.error = error;
    return result;
  }
  const Barrel barrel = MakeBarrel(sizes);
  RingTube tube(1 + barrel.rings.size() + kMostFrontRings, sizes.circle.size());
  tube.Append(MakeTubeRing({0, 0, 0}, {0, 0, 1}, sizes.circle, sizes.radius));
  for (const Ring& ring : barrel.rings) tube.Append(ring);
  tube.CloseBack({0, 0, 0});
  result.glassFirstFace = BuildLensFront(sizes, barrel.front, tube);

  result.mesh = FinishProceduralMesh(tube.Take(), 0.01);
  NameMaterials(result.glassFirstFace, result.mesh);
  const Vector3D& point = barrel.front.point;
  const Vector3D& direction = barrel.front.direction;
  // These values bypass FinishProceduralMesh, so they repeat its scaling and its negated z. The
  // direction is a unit vector and is only mirrored.
  result.exitPoint = {0.01 * point.x, 0.01 * point.y, -0.01 * point.z};
  result.exitDirection = {direction.x, direction.y, -direction.z};
  result.ok = true;
  return result;
}

}  // namespace kavel
