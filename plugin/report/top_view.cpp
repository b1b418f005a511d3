/*
 * Places a camera above the installation so that everything of interest fits into the frame. The
 * bounds come from the projectors and their targets, else from the objects in the scene, else from
 * a default box. The camera's distance then follows from these bounds, the fixed optics and the
 * aspect of the picture. Each framing also overwrites one diagnostic text, which the self-test can
 * read afterwards.
 */
#include "plugin/report/top_view.h"

#include <algorithm>
#include <numbers>
#include <optional>

#include "engine/report/tables.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

constexpr Param<double> FOCAL_LENGTH{.id = host::CAMERA_FOCUS};
constexpr Param<double> APERTURE{.id = host::CAMERA_APERTURE};
constexpr double kFocalLength = 100;  // mm
constexpr double kAperture = 36;
// Half of the visible width at distance 1: 36 / 2 / 100 = 0.18, so from 1000 away the camera sees
// 180 to each side. It holds only while the camera has the two optics above.
constexpr double kHalfWidthPerDistance = kAperture / 2 / kFocalLength;

constexpr std::int32_t kStageObject = 5136;
constexpr std::int32_t kTypesWithoutExtent[] = {
    host::Olight,      host::Ocamera,     host::Ofloor, host::Osky, host::Oenvironment,
    host::Oforeground, host::Obackground, kStageObject, host::Onull};

std::string last_diagnostic;

struct Bounds {
  host::Vector low;
  host::Vector high;
};

void Extend(std::optional<Bounds>& bounds, const host::Vector& p) {
  // The first point serves as both corners, so the bounds never include an origin that nobody
  // asked for.
  const Bounds b = bounds.value_or(Bounds{p, p});
  bounds = {{std::min(b.low.x, p.x), std::min(b.low.y, p.y), std::min(b.low.z, p.z)},
            {std::max(b.high.x, p.x), std::max(b.high.y, p.y), std::max(b.high.z, p.z)}};
}

std::optional<Bounds> ProjectorBounds(const host::BaseDocument& document) {
  std::optional<Bounds> bounds;
  for (const host::BaseObject* projector : CollectSceneProjectors(&document)) {
    const host::BaseContainer& data = projector->Data();
    Extend(bounds, GetOr(data, COMPUTED_LENS_POINT, projector->GetMg().off));
    if (Get(data, COMPUTED_HAS_TARGET)) {
      Extend(bounds, Get(data, COMPUTED_TARGET));
    } else if (const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(projector)) {
      // Without a target, the point at distance d_scr from the cone's origin, against its v3 axis,
      // stands in for it.
      Extend(bounds, cone->world.off - cone->world.v3 * cone->d_scr);
    }
  }
  if (!bounds) return std::nullopt;
  const host::Vector extent = bounds->high - bounds->low;
  // The border is 15% of the extent on each side, but at least 200: an extent of 2000 gets 300,
  // one of 1000 gets 200 instead of 150. Height gets none, as it only decides where the camera's
  // distance starts.
  const host::Vector border = {std::max(0.15 * extent.x, 200.0), 0,
                               std::max(0.15 * extent.z, 200.0)};
  return Bounds{bounds->low - border, bounds->high + border};
}

std::optional<Bounds> CollectSceneBounds(host::BaseObject* first) {
  std::optional<Bounds> bounds;
  for (const host::BaseObject& object : SceneWalk(first)) {
    if (std::ranges::count(kTypesWithoutExtent, object.GetType()) > 0) continue;
    const host::Vector radius = object.GetRad();
    // An object without any size would only add its position. Written as a negation, the test also
    // skips radii that are not numbers.
    if (!(radius.x > 0 || radius.y > 0 || radius.z > 0)) continue;
    const host::Matrix world = object.GetMg();
    for (int corner = 0; corner < 8; ++corner) {
      // The three bits of `corner` choose the signs, so 0 to 7 give all eight corners; 5, for
      // example, is +x, -y, +z. Each is transformed singly because a rotated box has other extents
      // in the world.
      const host::Vector offset = {corner & 1 ? radius.x : -radius.x,
                                   corner & 2 ? radius.y : -radius.y,
                                   corner & 4 ? radius.z : -radius.z};
      Extend(bounds, world * (object.GetMp() + offset));
    }
  }
  return bounds;
}

Bounds BoundsToShow(const host::BaseDocument& document) {
  if (const std::optional<Bounds> bounds = ProjectorBounds(document)) return *bounds;
  return CollectSceneBounds(document.GetFirstObject())
      .value_or(Bounds{host::Vector(-500), host::Vector(500)});
}

std::string FormatReportVector(const host::Vector& v) {
  return "(" + RbFixed(v.x, 0) + ", " + RbFixed(v.y, 0) + ", " + RbFixed(v.z, 0) + ")";
}

std::string ReadBack(const host::BaseObject& camera, const Param<double>& param) {
  const host::BaseContainer* data = camera.GetDataInstance();
  return data == nullptr ? "?" : RbFixed(Get(*data, param), 1);
}

}  // namespace

host::Matrix LookingDown() {
  return host::HPBToMatrix({0, -std::numbers::pi / 2, 0});
}

void FrameTopView(const host::BaseDocument& document, double aspect, host::BaseObject& camera) {
  if (host::BaseContainer* data = camera.GetDataInstance()) {
    Set(*data, FOCAL_LENGTH, kFocalLength);
    Set(*data, APERTURE, kAperture);
  }
  const Bounds bounds = BoundsToShow(document);
  const host::Vector centre = (bounds.low + bounds.high) * 0.5;
  const host::Vector half = (bounds.high - bounds.low) * (1.08 * 0.5);
  // Width and depth each ask for a distance, and the larger one wins. With half.x and half.z both
  // 540 and an aspect of 1.5, the width needs 540 / 0.18 = 3000 and the depth 540 / 0.12 = 4500.
  // The lower limits keep a tiny scene from pulling the camera in and a tiny aspect from pushing
  // it far out.
  const double distance =
      std::max(std::max(half.x, 50.0) / kHalfWidthPerDistance,
               std::max(half.z, 50.0) / (kHalfWidthPerDistance / std::max(aspect, 0.1)));
  host::Matrix place = LookingDown();
  // The distance counts from the top of the bounds. What lies lower is farther away and appears
  // smaller, so it fits too.
  place.off = {centre.x, bounds.high.y + distance, centre.z};
  camera.SetMg(place);

  last_diagnostic = "bounds " + FormatReportVector(bounds.low) + " to " +
                    FormatReportVector(bounds.high) + ", centre " + FormatReportVector(centre) +
                    ", camera at " + FormatReportVector(place.off) + " (" + RbFixed(distance, 0) +
                    " cm back)" + ", focal read back " + ReadBack(camera, FOCAL_LENGTH) +
                    " mm, aperture " + ReadBack(camera, APERTURE) + " mm, looking along " +
                    FormatReportVector(place.v3 * 100.0);
}

std::string LastTopViewDiagnostic() {
  return last_diagnostic;
}

}  // namespace kavel
