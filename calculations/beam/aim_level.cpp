// Level L3: aiming a projector and keeping its picture upright and on its axis.
#include "calculations/beam/axis_rebuild.h"
#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/vector_json.h"
#include "engine/beam/aim.h"
#include "engine/beam/beam_frame.h"
#include "plugin/base/frame_conversions.h"

namespace kavel {
namespace {

Vector3D VectorAt(const Json& input, const char* key) {
  return ParseVec3Json(input.at(key));
}

// Derives the valid flag from the edge's squared length: a zero edge gives 0 and is invalid, a
// unit edge gives 1 and is valid. The threshold of 0.25 corresponds to a length of 0.5, far from
// both, so rounding in the input does not matter.
AimState AimStateFromJson(const Json& value) {
  AimState state = {.edge = VectorAt(value, "edge"),
                    .inverted = JsonFlagAt(value, "inverted"),
                    .sweep = JsonNumberAt(value, "sweep")};
  // A remembered edge is a unit vector; "valid" is output only.
  state.valid = SquaredLength(state.edge) > 0.25;
  return state;
}

// The output can serve as the input state of a later call; the valid flag is then worked out again
// from the edge.
Json AimStateToJson(const AimState& state) {
  return {{"edge", Vec3ToJson(state.edge)},
          {"inverted", state.inverted},
          {"sweep", state.sweep},
          {"valid", state.valid}};
}

// Takes the three axes as given, without normalizing them or checking that they are perpendicular.
BeamFrame BeamFrameFromJson(const Json& value) {
  BeamFrame frame;
  frame.right = VectorAt(value, "right");
  frame.up = VectorAt(value, "up");
  frame.forward = VectorAt(value, "forward");
  return frame;
}

Json BeamFrameToJson(const BeamFrame& frame) {
  return {{"forward", Vec3ToJson(frame.forward)},
          {"right", Vec3ToJson(frame.right)},
          {"up", Vec3ToJson(frame.up)}};
}

// ResolveAimUp works on the local state, so it has to run before the state is written out.
// Returning both lets a caller chain a series of aim directions by passing each state on to the
// next call.
Json ResolveUp(const Json& input) {
  AimState state = AimStateFromJson(input.at("state"));
  const Vector3D up = ResolveAimUp(VectorAt(input, "aim_dir"), state);
  return {{"up", Vec3ToJson(up)}, {"state", AimStateToJson(state)}};
}

// The bank is in radians, as in the other calculations that take a bank_rad.
Json MakeFrame(const Json& input) {
  const Vector3D forward = VectorAt(input, "forward");
  const Vector3D up = VectorAt(input, "up_ref");
  return BeamFrameToJson(MakeBeamFrame(forward, up, JsonNumberAt(input, "bank_rad")));
}

Json UpReference(const Json& input) {
  return {{"up", Vec3ToJson(BeamUpReference(VectorAt(input, "proj_dir_body")))}};
}

Json BodyFrame(const Json& input) {
  return BeamFrameToJson(BodyBeamFrame(VectorAt(input, "proj_dir_body")));
}

// The beam and the up vector are in world space, but the projection direction is in body space;
// the resulting rotation takes body vectors to world space.
Json BodyRotation(const Json& input) {
  const Vector3D beam = VectorAt(input, "beam_world");
  const Vector3D up = VectorAt(input, "up_world");
  const Vector3D body = VectorAt(input, "proj_dir_body");
  const Matrix4x4 turn = AimBodyRotation(beam, up, body, JsonNumberAt(input, "bank_rad"));
  return {{"rotation", Matrix4x4ToJson(turn)}};
}

Json BankAngle(const Json& input) {
  const BeamFrame actual = BeamFrameFromJson(input.at("actual"));
  return {{"bank_rad", BankAngleFromFrame(actual, VectorAt(input, "level_up"))}};
}

// The only calculation here that converts to the host's convention.
Json HoldAxis(const Json& input) {
  // Positions and directions have separate conversions, so each key below must go through the one
  // that fits its meaning.
  const auto point = [&input](const char* key) { return FromDreulPoint(VectorAt(input, key)); };
  const auto direction = [&input](const char* key) { return FromDreulDir(VectorAt(input, key)); };

  AxisRebuild rebuild;
  // A null target means that the projector has none; the optional then stays empty and the rebuild
  // is solved without one.
  if (!input.at("target_world").is_null()) rebuild.target = point("target_world");
  rebuild.beam = BeamFrameToHostMatrix(BeamFrameFromJson(input.at("aim_world")));
  // The values before and after the rebuild are in body space, whereas the base is the world
  // position from before the rebuild. Mixing up the two spaces would still compile, as the types
  // do not tell them apart.
  rebuild.before.direction = direction("proj_dir_old");
  rebuild.before.position = point("base_body_old");
  rebuild.base = point("base_world_old");
  rebuild.after.direction = direction("proj_dir_new");
  rebuild.after.position = point("base_body_new");
  rebuild.aim_state = AimStateFromJson(input.at("state"));
  rebuild.roll = JsonNumberAt(input, "bank_rad");

  // The pose comes back in the host's convention, so every part is converted back before it is
  // returned, with the same split between points and directions as on the way in.
  const RebuildPose pose = KeepAxisOnRebuild(rebuild);
  return {{"lens_world", Vec3ToJson(ToDreulPoint(pose.lens))},
          {"base_world", Vec3ToJson(ToDreulPoint(pose.base))},
          {"axis_dir", Vec3ToJson(ToDreulDir(pose.axis))},
          {"body_rotation", Matrix4x4ToJson(HostTurnToDreul(pose.body))}};
}

}  // namespace

// Looks up the handler by the name in the request. The strings are what callers send and need not
// match the handler: HoldAxisOnBuildChange runs HoldAxis. A new entry needs a function that takes
// and returns Json.
Json ParityLevelL3(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"ResolveAimUp", ResolveUp},         {"MakeBeamFrame", MakeFrame},
      {"BeamUpReference", UpReference},    {"BodyBeamFrame", BodyFrame},
      {"AimBodyRotation", BodyRotation},   {"BankAngleFromFrame", BankAngle},
      {"HoldAxisOnBuildChange", HoldAxis},
  };
  return Calculate(kCalculations, "unknown or Blender-only function: ", name, input);
}

}  // namespace kavel
