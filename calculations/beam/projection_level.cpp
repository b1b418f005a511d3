// Level L4: the geometry of a projected picture, of the light and the camera that stand for it, and
// the illuminance in its beam. Metres, Z up.
#include <stdexcept>
#include <vector>

#include "calculations/beam/cone_json.h"
#include "calculations/beam/picture_window.h"
#include "calculations/beam/scene_dump.h"
#include "calculations/beam/union_area.h"
#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/point_json.h"
#include "calculations/scratch/objects.h"
#include "calculations/vector_json.h"
#include "engine/beam/projection_light.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/optics/stack_footprint.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/scene/cameras.h"
#include "plugin/projector/scene/gate_box.h"

namespace kavel {
namespace {

// Either shift may be left out and then counts as 0.
Point2 ReadShift(const Json& input) {
  return {input.value("shift_h", 0.0), input.value("shift_v", 0.0)};
}

// Without a screen width.
ProjectionParams ReadFrustum(const Json& input) {
  const Point2 shift = ReadShift(input);
  // Throw ratio and aspect are required: a missing key throws instead of falling back to a
  // default.
  return {.throw_ratio = JsonNumberAt(input, "throw_ratio"),
          .aspect = JsonNumberAt(input, "aspect"),
          .shift_h = shift.x,
          .shift_v = shift.y};
}

// Adds the one length that ReadFrustum leaves at its default, for answers that depend on the
// picture's real size.
ProjectionParams ReadPicture(const Json& input) {
  ProjectionParams picture = ReadFrustum(input);
  picture.screen_width = JsonNumberAt(input, "screen_width");
  return picture;
}

// Starts from an explicit array, so that an empty list is written as [] and not as null.
template <class Items, class Write>
Json ListToJson(const Items& items, const Write& write) {
  Json list = Json::array();
  for (const auto& item : items) list.push_back(write(item));
  return list;
}

Json WindowToJson(const ImageWindow& window) {
  return {{"x0", window.x0},
          {"x1", window.x1},
          {"y0", window.y0},
          {"y1", window.y1},
          {"tan_half_h", window.tan_half_h},
          {"tan_half_v", window.tan_half_v}};
}

// Sends the input through a settings container: the lens centre and the stored shift are written
// as parameters, and ShiftWithLensCentre reads them back from there. The container is local, so no
// object in a scene is touched.
Json AnswerPhysicalShift(const Json& input) {
  host::BaseContainer data;
  Set(data, COMPUTED_CENTER_LENS_X, JsonNumberAt(input, "center_lens_x"));
  Set(data, COMPUTED_CENTER_LENS_Y, JsonNumberAt(input, "center_lens_y"));
  StoreShift(data, {JsonNumberAt(input, "stored_h"), JsonNumberAt(input, "stored_v")});
  const Point2 shift = ShiftWithLensCentre(data);
  return {{"h", shift.x}, {"v", shift.y}};
}

// The rectangle function is a template argument and not a parameter, so that each instance has the
// plain signature that the kCalculations table needs.
template <auto RectAt>
Json AnswerRect(const Json& input) {
  const ProjectionParams picture = ReadPicture(input);
  return ProjectedRectToJson(RectAt(picture, JsonNumberAt(input, "distance")));
}

// A picture at a distance from a placed projector, in centimetres.
struct PlacedPicture {
  // The basis, the picture's screen width and the distance must share one unit, because a point
  // computed from the last two is multiplied by the first.
  host::Matrix basis;
  ProjectionParams picture;
  double distance = 0;

  static PlacedPicture Read(const Json& input) {
    PlacedPicture placed = {ReadProjectorBasisJson(input), ReadPicture(input),
                            InputMetresAsCentimetres(input, "distance")};
    // Only the screen width needs scaling, for example from 2 m to 200; throw ratio, aspect and
    // shifts are ratios. Without this step the picture would not match the distance, which is
    // already in centimetres.
    placed.picture.screen_width *= kHostUnitsPerMetre;
    return placed;
  }
  // `local` is in the projection frame.
  Json PointToJson(const Vector3D& local) const {
    // The projector's root has the projection frame's x mirrored, so x changes sign before the
    // basis places the point in the scene.
    return HostPointToJson(basis * host::Vector(-local.x, local.y, local.z));
  }
};

Json AnswerImagePoint(const Json& input) {
  // The projection frame expressed in itself: the beam runs along -z. With the lens at the origin,
  // ImagePoint returns a point local to the projector, as PointToJson expects.
  constexpr BeamFrame kProjectionFrame = {
      .forward = {0, 0, -1}, .right = {1, 0, 0}, .up = {0, 1, 0}};
  const PlacedPicture placed = PlacedPicture::Read(input);
  const Point2 uv = {JsonNumberAt(input, "u"), JsonNumberAt(input, "v")};
  return placed.PointToJson(ImagePoint({}, kProjectionFrame, placed.picture, placed.distance, uv));
}

// The corners stay in the order of ProjectedRectCorners. They are computed in centimetres in the
// projection frame and are mirrored and placed one by one.
Json AnswerProjectedCorners(const Json& input) {
  const PlacedPicture placed = PlacedPicture::Read(input);
  return ListToJson(ProjectedRectCorners(ProjectedRectAt(placed.picture, placed.distance)),
                    [&](const Vector3D& corner) { return placed.PointToJson(corner); });
}

// Every key is read whatever hold_distance says, so `distance` must be given even when the flag is
// false.
Json AnswerLensChangeFrames(const Json& input) {
  const ProjectionParams picture = ReadPicture(input);
  LensChange change;
  change.tr_min = JsonNumberAt(input, "tr_min");
  change.tr_max = JsonNumberAt(input, "tr_max");
  change.hold_distance = JsonFlagAt(input, "hold_distance");
  change.distance = JsonNumberAt(input, "distance");
  return ListToJson(LensChangeFrames(picture, change), ProjectedRectToJson);
}

Json AnswerStackUnitCone(const Json& input) {
  // The projector's root has the projection frame's x mirrored.
  const auto read = [](const Json& point) {
    const Vector3D p = ParseVec3Json(point);
    return host::Vector(-p.x, p.y, p.z);
  };
  // Negating x a second time undoes the mirroring done by `read`, so the answer is in the same
  // frame as the input.
  const auto write = [](const host::Vector& p) { return Vec3ToJson({-p.x, p.y, p.z}); };

  HostCorners shared;
  for (std::size_t i = 0; i < shared.size(); ++i) {
    // The host array sets the count: too few corners in the input throw, and further ones are not
    // read.
    shared[i] = read(input.at("shared_corners").at(i));
  }
  const host::Vector apex = read(input.at("apex_local"));
  const ProjectionParams frustum = ReadFrustum(input);
  const double distance = JsonNumberAt(input, "plane_distance");
  const bool falls_short = JsonFlagAt(input, "falls_short");
  const HostCorners corners = StackUnitCone(apex, shared, falls_short, frustum, distance);
  // A cone that falls short counts as reaching when StackUnitCone returns corners other than the
  // shared ones. The comparison is exact, so it relies on the shared corners coming back unchanged
  // otherwise. For a cone that does not fall short, the corners are not compared.
  return {{"corners", ListToJson(corners, write)}, {"reaches", !falls_short || corners != shared}};
}

Json AnswerTiltedCone(const Json& input) {
  const TiltedProjectionCone cone = FitTiltedProjectionCone(ReadFrustum(input));
  return {{"axis", Vec3ToJson(cone.axis)},
          {"max_u", cone.max_u},
          {"max_v", cone.max_v},
          {"tilt_x", Vec3ToJson(cone.tilt_x)},
          {"tilt_y", Vec3ToJson(cone.tilt_y)},
          {"tilt_z", Vec3ToJson(cone.tilt_z)}};
}

// Needs no screen width: the scale follows from the frustum's ratios and the clearance, which is
// passed on without conversion.
Json AnswerGateScale(const Json& input) {
  const ProjectionParams frustum = ReadFrustum(input);
  return ProjectionGateScale(frustum, JsonNumberAt(input, "clearance"));
}

Json AnswerCollarCorners(const Json& input) {
  const ProjectionParams frustum = ReadFrustum(input);
  const CollarCornerSet collar = CollarCorners(frustum, JsonNumberAt(input, "clearance"));
  // A collar that is not valid is answered with null, so that its corners are never mistaken for a
  // result.
  return collar.valid ? ListToJson(collar.corners, Vec3ToJson) : Json();
}

Json AnswerUntiltedTangent(const Json& input) {
  return FitUntiltedConeTangent(ReadFrustum(input));
}

// `side`, `u0` and `v0` belong to the same fit as the cone tangent and are only meaningful
// together with it.
Json AnswerGoboWindow(const Json& input) {
  const GoboWindowFit window = UntiltedGoboWindow(ReadFrustum(input));
  return {{"cone_tangent", window.cone_tangent},
          {"side", window.side},
          {"u0", window.u0},
          {"v0", window.v0}};
}

Json AnswerOpenBoxScale(const Json& input) {
  // The clearance is the plugin's own constant and not an input. OpenBoxCacheScale works in host
  // units, so its result is converted to metres here.
  return kMetresPerHostUnit *
         OpenBoxCacheScale(JsonNumberAt(input, "throw_ratio"), kGateBoxClearance);
}

Json AnswerGateClearance(const Json& input) {
  return ShadowGateClearanceFor(JsonNumberAt(input, "scene_reach"));
}

// Shows what a host camera holds after the write.
Json AnswerCameraIntrinsics(const Json& input) {
  // The intrinsics are written to a scratch camera and read back through its parameters, so that
  // the answer also covers ApplyCameraIntrinsics and not just the computed values.
  const auto camera = AllocScratchObject(host::Ocamera, "no camera");
  ApplyCameraIntrinsics(*camera, ProjectorCameraIntrinsics(ReadFrustum(input)));
  const auto held = [&](std::int32_t id) { return Get(*camera, Param<double>{id}); };
  // The vertical offset is reported with the opposite sign of the host's film offset, while the
  // horizontal one keeps its sign.
  return {{"focal_mm", held(host::CAMERA_FOCUS)},
          {"sensor_mm", held(host::CAMERA_APERTURE)},
          {"offset_x_widths", held(host::CAMERA_FILM_OFFSET_X)},
          {"offset_y_heights", -held(host::CAMERA_FILM_OFFSET_Y)}};
}

// Takes the same four keys that AnswerCameraIntrinsics returns, plus the aspect, so one answer can
// be fed into the other.
Json AnswerCullWindow(const Json& input) {
  CameraIntrinsics camera;
  camera.sensor_mm = JsonNumberAt(input, "sensor_mm");
  camera.focal_mm = JsonNumberAt(input, "focal_mm");
  camera.offset_x_widths = JsonNumberAt(input, "offset_x_widths");
  camera.offset_y_heights = JsonNumberAt(input, "offset_y_heights");
  return WindowToJson(CameraCullWindow(camera, JsonNumberAt(input, "aspect")));
}

Json AnswerLightSource(const Json& input) {
  return ProjectorLightSourceToJson(ProjectorLightSourceFromCone(ReadConeJson(input)));
}

Json AnswerIlluminance(const Json& input) {
  const ProjectorCone cone = ReadConeJson(input.at("source"));
  const std::optional<BeamLux> lit = IlluminanceAtPoint(cone, HostPointAt(input, "point"));
  // A point without a result is answered with null and not with 0 lux, which keeps it apart from a
  // very dim one.
  if (!lit) return nullptr;
  return {{"lux", lit->lux}, {"distance", lit->distance * kMetresPerHostUnit}};
}

// The light source is in the engine's frame, so the host point is converted with ToDreulPoint
// first. AnswerIlluminance skips that step because it works on the cone itself, which is in host
// space.
Json AnswerPixelSize(const Json& input) {
  const ProjectorLightSource source =
      ProjectorLightSourceFromCone(ReadConeJson(input.at("source")));
  const Vector3D point = ToDreulPoint(HostPointAt(input, "point"));
  return PixelSizeMmAtPoint(source, point, JsonIntegerAt(input, "pixel_columns"));
}

// All four keys must be present, also the diameter that the flags leave unused.
Json AnswerApertureWidth(const Json& input) {
  LensDiameters diameters;
  diameters.is_custom = JsonFlagAt(input, "is_custom");
  diameters.custom_diameter = JsonNumberAt(input, "custom_diameter");
  diameters.has_db_lens_geometry = JsonFlagAt(input, "has_db_lens_geometry");
  diameters.db_lens_diameter = JsonNumberAt(input, "db_lens_diameter");
  return LensApertureWidth(diameters);
}

Json AnswerImageWindow(const Json& input) {
  return WindowToJson(ProjectorImageWindow(ReadFrustum(input)));
}

Json AnswerSolidAngle(const Json& input) {
  // The half tangents keep their defaults, since the solid angle depends on the four edges alone.
  return RectangleSolidAngle({.x0 = JsonNumberAt(input, "x0"),
                              .x1 = JsonNumberAt(input, "x1"),
                              .y0 = JsonNumberAt(input, "y0"),
                              .y1 = JsonNumberAt(input, "y1")});
}

Json AnswerSlideMapping(const Json& input) {
  const SlideMapping mapping = ProjectorSlideMapping(ReadFrustum(input));
  return {{"norm_u", mapping.norm_u},
          {"centre_u", mapping.centre_u},
          {"norm_v", mapping.norm_v},
          {"centre_v", mapping.centre_v}};
}

Json AnswerUnionArea(const Json& input) {
  std::vector<Polygon> polygons;
  // Each polygon must be convex, because the union takes a single covered interval per polygon at
  // any x. Their winding does not matter.
  for (const Json& points : input.at("polys")) polygons.push_back(ReadPointListJson(points));
  return UnionAreaOfConvexPolygons(polygons);
}

// Calculate searches this table by name, so the strings are what callers must send and cannot be
// renamed on this side alone. They need not equal the name of the answering function. Entries are
// plain functions or lambdas without captures.
constexpr Calculation kCalculations[] = {
    {"PhysicalShift", AnswerPhysicalShift},
    {"ProjectedRectAt", AnswerRect<ProjectedRectAt>},
    {"ProjectedScreenAt", AnswerRect<ProjectedScreenAt>},
    {"ImagePoint", AnswerImagePoint},
    {"ProjectedCorners", AnswerProjectedCorners},
    {"LensChangeFrames", AnswerLensChangeFrames},
    {"StackUnitCone", AnswerStackUnitCone},
    {"FitTiltedProjectionCone", AnswerTiltedCone},
    {"ProjectionGateScale", AnswerGateScale},
    {"CollarCorners", AnswerCollarCorners},
    {"FitUntiltedConeTangent", AnswerUntiltedTangent},
    {"UntiltedGoboWindow", AnswerGoboWindow},
    {"OpenBoxCacheScale", AnswerOpenBoxScale},
    {"ShadowGateClearanceFor", AnswerGateClearance},
    {"ProjectorCameraIntrinsics", AnswerCameraIntrinsics},
    {"CameraCullWindow", AnswerCullWindow},
    {"MakeProjectorLightSource", AnswerLightSource},
    {"IlluminanceAtPoint", AnswerIlluminance},
    {"PixelSizeMmAtPoint", AnswerPixelSize},
    {"LensApertureWidth", AnswerApertureWidth},
    {"ProjectorImageWindow", AnswerImageWindow},
    {"RectangleSolidAngle", AnswerSolidAngle},
    {"ProjectorSlideMapping", AnswerSlideMapping},
    {"UnionAreaOfConvexPolygons", AnswerUnionArea},
    {"Scene", [](const Json& input) { return SceneProbeDump(JsonTextAt(input, "path")); }},
};

}  // namespace

Json GeneratorHookL4(const std::string& name, const Json& input) {
  // The result is dropped; the call is there for its exceptions. It runs before the name is looked
  // up, so a malformed shift is reported even for an unknown name.
  ReadShift(input);  // a malformed shift fails every name, also those that do not use it
  return Calculate(kCalculations, "unknown function: ", name, input);
}

}  // namespace kavel
