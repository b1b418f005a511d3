/*
 * Translates beams between JSON and host types. Vectors come in through two readers: the one for
 * points also scales metres to centimetres, the one for directions only changes the axes. The
 * frame and cone readers build on these two. The vector writers undo the same conversions, whereas
 * light sources and rectangles are written with the numbers they hold.
 */
#include "calculations/beam/cone_json.h"

#include "calculations/calculation.h"
#include "calculations/vector_json.h"
#include "plugin/base/frame_conversions.h"

namespace kavel {

host::Vector HostPointAt(const Json& input, const char* key) {
  return FromDreulPoint(ParseVec3Json(input.at(key)));
}

host::Vector HostDirectionAt(const Json& input, const char* key) {
  return FromDreulDir(ParseVec3Json(input.at(key)));
}

Json HostPointToJson(const host::Vector& point) {
  return Vec3ToJson(ToDreulPoint(point));
}

Json HostDirectionToJson(const host::Vector& direction) {
  return Vec3ToJson(ToDreulDir(direction));
}

// Negating two of the three axes is a half turn about `up`, so the frame keeps its handedness.
// Lengths and right angles are not checked here.
host::Matrix ReadBeamAxesJson(const Json& input) {
  return {.off = {},
          .v1 = -HostDirectionAt(input, "right"),
          .v2 = HostDirectionAt(input, "up"),
          .v3 = -HostDirectionAt(input, "forward")};
}

host::Matrix ReadProjectorBasisJson(const Json& input) {
  // Read before the axes, so a missing `apex` is reported ahead of a missing axis.
  const host::Vector apex = HostPointAt(input, "apex");
  host::Matrix basis = ReadBeamAxesJson(input);
  basis.off = apex;
  return basis;
}

// Ratios, shifts and lumens are taken as they are, only lengths are scaled. Braced initialisers
// run in order, so the first bad member in this list is the one that throws.
ProjectorCone ReadConeJson(const Json& input) {
  return {.world = ReadProjectorBasisJson(input),
          .sw = InputMetresAsCentimetres(input, "screen_width"),
          .aspect = JsonNumberAt(input, "aspect"),
          .tr = JsonNumberAt(input, "throw_ratio"),
          .d_scr = InputMetresAsCentimetres(input, "screen_distance"),
          .h = JsonNumberAt(input, "shift_h"),
          .v = JsonNumberAt(input, "shift_v"),
          .lumens = JsonNumberAt(input, "lumens"),
          .aperture = InputMetresAsCentimetres(input, "aperture_width")};
}

Json ProjectorLightSourceToJson(const ProjectorLightSource& source) {
  return {{"apertureWidth", source.aperture_width},
          {"aspect", source.aspect},
          {"coneWorld", Matrix4x4ToJson(source.cone_world)},
          {"lensShiftH", source.lens_shift_h},
          {"lensShiftV", source.lens_shift_v},
          {"lumens", source.lumens},
          {"matrixWidth", source.matrix_width},
          {"nominalDistance", source.nominal_distance},
          {"screenDistance", source.screen_distance},
          {"screenWidth", source.screen_width},
          {"shiftBaseIsHeight", source.shift_base_is_height}};
}

Json ProjectedRectToJson(const ProjectedRect& rect) {
  return {{"cx", rect.centre_x},
          {"cy", rect.centre_y},
          {"half_w", rect.half_extent_x},
          {"half_h", rect.half_extent_y},
          {"distance", rect.distance}};
}

}  // namespace kavel
