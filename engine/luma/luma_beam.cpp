/*
 * Turns a projector's light source into a beam in its own frame, tests whether points or boxes may
 * reach it, and hashes it so that changes can be noticed. MayTouchBox passes its corners to
 * MayTouchPoints, which combines their OutCode bits. The tests use the pinhole picture, while the
 * aperture and slopes describe the section that the flux covers.
 */
#include "engine/luma/luma_beam.h"

#include <array>

#include "engine/base/change_hash.h"

namespace kavel {
namespace {

// One bit for each of the beam's five planes that the point lies beyond.
unsigned OutCode(const LumaBeam& beam, const Vector3D& point) {
  const auto [x, y, z] = beam.world_to_beam.TransformPoint(point);
  const double half_width = 0.5 * beam.width_per_depth;
  const double half_height = 0.5 * beam.height_per_depth;
  // With depth = -z, the second bit means x > depth * (half_width + shift_u), beyond one side of
  // the picture; the third is the opposite side, and the last two do the same for y.
  return (z >= -kNearestLitDepth ? 1 : 0) | (z * (half_width + beam.shift_u) + x > 0 ? 2 : 0) |
         (z * (half_width - beam.shift_u) - x > 0 ? 4 : 0) |
         (z * (half_height + beam.shift_v) + y > 0 ? 8 : 0) |
         (z * (half_height - beam.shift_v) - y > 0 ? 16 : 0);
}

}  // namespace

bool LumaBeam::MayTouchPoints(std::span<const Vector3D> points) const {
  if (!valid) return false;
  // Starts with all five bits set. A bit that survives every point is a plane with all of them
  // beyond it, so their hull is outside too. Without points nothing clears the bits, and the
  // answer is false.
  unsigned shared = 31;
  for (const Vector3D& point : points) {
    shared &= OutCode(*this, point);
    if (shared == 0) return true;
  }
  return false;
}

bool LumaBeam::MayTouchBox(const BoundingBox& box) const {
  std::array<Vector3D, 8> corners;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    corners[i] = {(i & 1) != 0 ? box.max.x : box.min.x, (i & 2) != 0 ? box.max.y : box.min.y,
                  (i & 4) != 0 ? box.max.z : box.min.z};
  }
  return MayTouchPoints(corners);
}

LumaBeam MakeLumaBeam(const ProjectorLightSource& source) {
  LumaBeam beam = {.valid = source.HasPicture(),
                   .world_to_beam = source.cone_world.Inverse(),
                   .origin = source.cone_world.Translation(),
                   .lumens = source.lumens};
  if (!beam.valid) return beam;

  const double width = source.screen_width;
  const double height = width * source.aspect;
  // A shift is a part of the picture's width per metre: 96 of 1920 pixels on a picture 2 m wide at
  // 4 m gives a shift_u of -0.025. Without a usable distance the shifts stay 0.
  if (source.nominal_distance > 1e-6) {
    const double shift_base = source.shift_base_is_height ? height : width;
    beam.shift_u = -(source.lens_shift_h / source.matrix_width) * width / source.nominal_distance;
    beam.shift_v = source.lens_shift_v / source.matrix_width * shift_base / source.nominal_distance;
  }
  // The section grows linearly from a square at the lens to the full picture at the screen: from
  // 0.1 to 2.1 m over 4 m, width_slope is 0.5.
  beam.aperture = beam.height_base = std::max(0.0, source.aperture_width);
  beam.width_slope = (width - beam.aperture) / source.screen_distance;
  beam.height_slope = (height - beam.aperture) / source.screen_distance;
  beam.width_per_depth = width / source.screen_distance;
  beam.height_per_depth = height / source.screen_distance;
  return beam;
}

std::uint64_t HashLumaBeam(const LumaBeam& beam) {
  ChangeHash hash;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 4; ++column) hash.Mix(beam.world_to_beam(row, column));
  }
  // The origin is left out because MakeLumaBeam takes it from the same frame as the matrix.
  for (const double value :
       {beam.shift_u, beam.shift_v, beam.aperture, beam.width_slope, beam.height_base,
        beam.height_slope, beam.width_per_depth, beam.height_per_depth, beam.lumens}) {
    hash.Mix(value);
  }
  return hash.Mix(beam.valid).Value();
}

}  // namespace kavel
