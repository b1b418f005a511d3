// Level "adapter": conversions between the host's convention ("c4d") and the engine's ("dreul").
#include <cmath>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/vector_json.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/placement/projector_cone.h"

namespace kavel {
namespace {

// Parses without converting, so each caller decides whether the vector is treated as a point or as
// a direction.
host::Vector HostVectorAt(const Json& input, const char* key) {
  return ParseVectorJson(input.at(key));
}

// Goes to metres and back, so it checks the two scale factors against each other as well as the
// axes. The direction version below has no scale to undo.
Json RoundTripPoint(const Json& input) {
  const Vector3D point = ToDreulPoint(HostVectorAt(input, "c4d"));
  return {{"c4d", VectorToJson(FromDreulPoint(point))}};
}

Json RoundTripDirection(const Json& input) {
  const Vector3D direction = ToDreulDir(HostVectorAt(input, "c4d"));
  return {{"c4d", VectorToJson(FromDreulDir(direction))}};
}

// Negative for a mirrored frame.
double Determinant(const Matrix4x4& m) {
  // Expands along the first row of the upper left 3x3 block, so a translation has no influence.
  // For the diagonal 1, 1, -1 only the first product remains: 1 * (1 * -1 - 0) = -1, a mirrored
  // frame. Scaling changes the size of the result, so only its sign tells of mirroring.
  return m(0, 0) * (m(1, 1) * m(2, 2) - m(1, 2) * m(2, 1)) -
         m(0, 1) * (m(1, 0) * m(2, 2) - m(1, 2) * m(2, 0)) +
         m(0, 2) * (m(1, 0) * m(2, 1) - m(1, 1) * m(2, 0));
}

Json ToFrame(const Json& input) {
  const Matrix4x4 frame = HostMatrixToDreulFrame(ParseMatrixJson(input.at("c4d")));
  return {{"dreul", Matrix4x4ToJson(frame)}, {"det", Determinant(frame)}};
}

Json RoundTripFrame(const Json& input) {
  // Out and back in one call: a result that differs from the input by more than rounding means
  // that the two conversions are not inverses.
  const Matrix4x4 frame = HostMatrixToDreulFrame(ParseMatrixJson(input.at("c4d")));
  return {{"c4d", MatrixToJson(DreulFrameToHostMatrix(frame))}};
}

Json ToBasis(const Json& input) {
  Json basis;
  // Each axis is converted by itself and none is derived from the other two, so an input that is
  // not a proper basis is not corrected on the way.
  for (const char* axis : {"right", "up", "forward"}) {
    basis[axis] = Vec3ToJson(ToDreulDir(HostVectorAt(input, axis)));
  }
  return basis;
}

// Radians from `a` to `b` about `n`, for vectors of either convention.
template <class Vector>
double SignedAngleAroundAxis(const Vector& a, const Vector& b, const Vector& n) {
  // Both arguments carry the factor |a||b|, which cancels, so `a` and `b` need not be unit
  // vectors. `n` must be one, perpendicular to both, because its length scales only the sine. From
  // (1, 0, 0) to (0, 1, 0) about (0, 0, 1) this is atan2(1, 0), a quarter turn; with `n` reversed
  // it is minus that.
  return std::atan2(Dot(Cross(a, b), n), Dot(a, b));
}

Json SignedAngle(const Json& input) {
  const host::Vector a = HostVectorAt(input, "a");
  const host::Vector b = HostVectorAt(input, "b");
  const host::Vector n = HostVectorAt(input, "n");
  const double angle = SignedAngleAroundAxis(a, b, n);
  // `dreul` is measured afresh from the converted vectors, while `converted` follows from the
  // host's angle by the sign rule alone, so the two can be held against each other. Negating a
  // second time gives `back`.
  return {{"c4d", angle},
          {"dreul", SignedAngleAroundAxis(ToDreulDir(a), ToDreulDir(b), ToDreulDir(n))},
          {"converted", -angle},  // mirroring reverses the sense of rotation
          {"back", angle}};
}

// The rotation about the vertical keeps its sign: both conventions measure it from X to the other
// horizontal axis.
Json AimSweep(const Json& input) {
  const host::Vector a = HostVectorAt(input, "a");
  const host::Vector b = HostVectorAt(input, "b");
  // Uses only x and z, the host's horizontal axes, so the height of either direction has no effect
  // on this turn. From (1, 0, 0) to (0, 0, 1) it is atan2(1 * 1 - 0, 0), a quarter turn with a
  // positive sign.
  const double turn = std::atan2(a.x * b.z - a.z * b.x, a.x * b.x + a.z * b.z);
  const Vector3D vertical = {0, 0, 1};
  return {{"c4d_turn", turn},
          {"dreul_turn", SignedAngleAroundAxis(ToDreulDir(a), ToDreulDir(b), vertical)},
          {"converted", turn},
          {"back", turn}};
}

// The input is already in host centimetres and holds a whole host matrix, so nothing is scaled
// here. `ReadConeJson` differs in both: it starts from metres and from three separate axes.
Json LightSourceFromCone(const Json& input) {
  const ProjectorCone cone = {.world = ParseMatrixJson(input.at("cone_world_cm")),
                              .sw = JsonNumberAt(input, "sw_cm"),
                              .aspect = JsonNumberAt(input, "aspect"),
                              .tr = JsonNumberAt(input, "throw_ratio"),
                              .d_scr = JsonNumberAt(input, "d_scr_cm"),
                              .h = JsonNumberAt(input, "h_shift"),
                              .v = JsonNumberAt(input, "v_shift"),
                              .lumens = JsonNumberAt(input, "lumens"),
                              .aperture = JsonNumberAt(input, "aperture_width_cm")};
  const ProjectorLightSource source = ProjectorLightSourceFromCone(cone);
  return {{"cone_world", Matrix4x4ToJson(source.cone_world)},
          {"screen_width", source.screen_width},
          {"aspect", source.aspect},
          {"nominal_distance", source.nominal_distance},
          {"screen_distance", source.screen_distance},
          {"lens_shift_h", source.lens_shift_h},
          {"lens_shift_v", source.lens_shift_v},
          {"matrix_width", source.matrix_width},
          {"lumens", source.lumens},
          {"aperture_width", source.aperture_width},
          {"shift_base_is_height", source.shift_base_is_height}};
}

}  // namespace

Json ParityLevelAdapter(const std::string& name, const Json& input) {
  // A lambda added here must not capture anything, since the table is constexpr and needs entries
  // that are known at compile time.
  static constexpr Calculation kCalculations[] = {
      {"ToDreulPoint",
       [](const Json& in) -> Json {
         // A vector of length 100 has length 1 after this conversion, but keeps its 100 in the
         // direction conversion of the next entry.
         return {{"dreul", Vec3ToJson(ToDreulPoint(HostVectorAt(in, "c4d")))}};
       }},
      {"ToDreulDir",
       [](const Json& in) -> Json {
         return {{"dreul", Vec3ToJson(ToDreulDir(HostVectorAt(in, "c4d")))}};
       }},
      {"FromDreulPoint",
       [](const Json& in) -> Json {
         return {{"c4d", VectorToJson(FromDreulPoint(ParseVec3Json(in.at("dreul"))))}};
       }},
      {"FromDreulDir",
       [](const Json& in) -> Json {
         return {{"c4d", VectorToJson(FromDreulDir(ParseVec3Json(in.at("dreul"))))}};
       }},
      {"RoundTripPoint", RoundTripPoint},
      {"RoundTripDir", RoundTripDirection},
      {"ToDreulFrame", ToFrame},
      {"FromDreulFrame",
       [](const Json& in) -> Json {
         const Matrix4x4 frame = ParseMatrix4x4Json(in.at("dreul"));
         return {{"c4d", MatrixToJson(DreulFrameToHostMatrix(frame))}};
       }},
      {"FromDreulRot",
       [](const Json& in) -> Json {
         // Takes the same 4x4 form as `FromDreulFrame`, but sends it through the separate
         // conversion for rotations.
         const Matrix4x4 frame = ParseMatrix4x4Json(in.at("dreul"));
         return {{"c4d", MatrixToJson(DreulRotationToHostMatrix(frame))}};
       }},
      {"RoundTripFrame", RoundTripFrame},
      {"ToDreulBasis", ToBasis},
      {"SignedAngle", SignedAngle},
      {"AimSweep", AimSweep},
      {"ProjectorLightSourceFromCone", LightSourceFromCone},
  };
  return Calculate(kCalculations, "unknown function: ", name, input);
}

}  // namespace kavel
