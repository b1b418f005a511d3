// Level L18: keeping the optical axis when a projector is rebuilt, the gate box, and occlusion.
// Metres, Z up.
#include <cmath>
#include <optional>
#include <stdexcept>

#include "calculations/beam/axis_hold.h"
#include "calculations/beam/axis_rebuild.h"
#include "calculations/beam/cone_json.h"
#include "calculations/beam/occlusion_probe.h"
#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/scratch/objects.h"
#include "calculations/vector_json.h"
#include "engine/beam/shadow_ray.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_rays.h"
#include "plugin/projector/scene/gate_box.h"

namespace kavel {
namespace {

// `base_pivot` is required, while `mesh_shift` and `proj_dir` may be missing and then reach the
// key builder as nullopt, which is distinct from a zero vector. The inputs are in host axes and
// centimetres by then, so the key goes out through the host writers to become metres again.
Json AnswerBuildKey(const Json& input) {
  const auto optional = [&](const char* key, auto read) -> std::optional<Vector3D> {
    if (OptionalMember(input, key) == nullptr) return std::nullopt;
    return ToVector3D(read(input, key));
  };
  const Vector3D pivot = ToVector3D(HostPointAt(input, "base_pivot"));
  const std::optional<Vector3D> shift = optional("mesh_shift", HostPointAt);
  const AxisHoldBuildKey key =
      MakeAxisHoldBuildKey(pivot, shift, optional("proj_dir", HostDirectionAt));
  return {{"base_pivot", HostPointToJson(ToHostVector(key.base_pivot))},
          {"proj_dir", HostDirectionToJson(ToHostVector(key.proj_dir))}};
}

RebuildKey ReadBuildKey(const Json& key) {
  return {HostPointAt(key, "base_pivot"), HostDirectionAt(key, "proj_dir")};
}

Json AnswerBuildKeyChanged(const Json& input) {
  const auto read = [&](const char* name) {
    // The position takes the direction conversion too, which changes the axes but keeps
    // centimetres. With the point conversion both keys would be compared in metres, where the same
    // difference is a hundred times smaller.
    const RebuildKey key = ReadBuildKey(input.at(name));
    return AxisHoldBuildKey{ToDreulDir(key.position), ToDreulDir(key.direction)};
  };
  // Read in a statement of its own because C++ leaves the order of function arguments open. When
  // both keys are malformed, the error is the one from `before`.
  const AxisHoldBuildKey before = read("before");
  return {{"changed", BuildKeyChanged(before, read("after"))}};
}

Json AnswerChooseAxisHold(const Json& input) {
  const Json& guards = input.at("guards");
  // A missing guard takes its default. That is false, except for `proj_base_mode`, `from_database`
  // and `base_pivot_valid`, which count as true until the input says otherwise.
  const auto flag = [&](const char* key, bool absent = false) {
    return guards.contains(key) ? JsonFlagAt(guards, key) : absent;
  };
  // A build change counts only against a previous build. With `build_changed` true and
  // `previous_build` false or missing, the choice is made with false, and `build_changed` is not
  // even read.
  const AxisHoldPath path =
      ChooseAxisHold({.automatic_switch = flag("automatic_switch"),
                      .build_changed = flag("previous_build") && flag("build_changed"),
                      .previous_build = flag("previous_build"),
                      .previous_base_placed = flag("previous_base_placed"),
                      .proj_base_mode = flag("proj_base_mode", true),
                      .from_database = flag("from_database", true),
                      .target_handle_armed = flag("target_handle_armed"),
                      .free_from_target = flag("free_from_target"),
                      .base_pivot_valid = flag("base_pivot_valid", true)});
  return {{"path", AxisHoldPathName(path)}};
}

Json AnswerSlideLensAnchor(const Json& input) {
  const host::Matrix aim = ReadBeamAxesJson(input.at("aim_world"));
  const RebuildKey before = ReadBuildKey(input.at("before"));
  const RebuildKey after = ReadBuildKey(input.at("after"));
  const host::Vector anchor = HostPointAt(input, "lens_anchor_world");
  // `aim_world` is already in world axes, so a default matrix is passed as the outer frame.
  const std::optional<AnchorSlide> slid =
      SlideLensAnchorOnBuildChange({}, aim, before, after, anchor);
  // For a degenerate axis the anchor goes back as it came, with a default axis and both distances
  // 0. Only `slid` tells this apart from a real slide of zero length.
  const AnchorSlide slide = slid.value_or(AnchorSlide{.anchor = anchor, .axis = {}});
  return {{"lens_world", HostPointToJson(slide.anchor)},
          {"axis_dir", HostDirectionToJson(slide.axis)},
          {"along", slide.along * kMetresPerHostUnit},
          {"across_left_to_body", slide.across * kMetresPerHostUnit},
          {"slid", slid.has_value()}};
}

// A caller that names the clearance works in the host's unit, and is answered in it.
Json AnswerGateBox(const Json& input) {
  const bool in_host_units = input.contains("lamp_clearance");
  // The clearance is not passed on to the gate box, so a value other than the built-in one can't
  // be honoured and is refused. The negated comparison also refuses NaN, for which `<=` is false.
  if (in_host_units &&
      !(std::abs(JsonNumberAt(input, "lamp_clearance") - kGateBoxClearance) <= 1e-12)) {
    throw std::runtime_error("ProjectionGateBox: the C4D gate clearance is 5 cm");
  }
  const auto box = AllocScratchObject(kOpenBoxObject, "ProjectionGateBox: no OpenBox");
  // The answer is read back from the object's parameters, so this call has to come before the
  // first use of `length`.
  ProjectionGateBox(*box,
                    {.throw_ratio = JsonNumberAt(input, "throw_ratio"),
                     .aspect = JsonNumberAt(input, "aspect"),
                     .shift_h = JsonNumberAt(input, "offset_h"),
                     .shift_v = JsonNumberAt(input, "offset_v")},
                    false);
  // The object holds centimetres. A width of 20 is answered as 20 to a caller that named the
  // clearance, and as 0.2 to one that didn't.
  const auto length = [&](const Param<double>& param) {
    return Get(*box, param) * (in_host_units ? 1 : kMetresPerHostUnit);
  };
  // `scale` and `width` are one parameter under two names, so they are equal in every answer.
  return {{"scale", length(OPENBOX_WIDTH)},          {"width", length(OPENBOX_WIDTH)},
          {"height", length(OPENBOX_HEIGHT)},        {"depth", length(OPENBOX_DEPTH)},
          {"offset_right", length(OPENBOX_SHIFT_X)}, {"offset_up", length(OPENBOX_SHIFT_Y)}};
}

// The ray is built in host centimetres. Hit distances therefore go from metres to centimetres
// before they are tested, and the ray's own lengths go the other way in the answer.
Json AnswerOcclusionSegment(const Json& input) {
  const host::Vector from = HostPointAt(input, "from_point");
  const ShadowRay ray = OcclusionSegment(from, HostPointAt(input, "to_point"));
  Json blocks = Json::array();
  // `blocks` gets one entry per hit distance, in the same order. Without `hit_distances` it is an
  // empty array and not a missing member.
  for (const Json& distance : input.value("hit_distances", Json::array())) {
    blocks.push_back(ShadowRayBlockedAt(ray, distance.get<double>() * kHostUnitsPerMetre));
  }
  return {{"test", ray.test},
          {"origin", HostPointToJson(ToHostVector(ray.origin))},
          {"direction", HostDirectionToJson(ToHostVector(ray.direction))},
          {"length", ray.length * kMetresPerHostUnit},
          {"max_hit_distance", ray.max_hit_distance * kMetresPerHostUnit},
          {"blocks", blocks}};
}

Json AnswerOccluderShadows(const Json& input) {
  return {{"shadows", CastsShadow({.of_emitter = JsonFlagAt(input, "of_emitter"),
                                   .is_gate = JsonFlagAt(input, "is_gate"),
                                   .on_slide_face = JsonFlagAt(input, "on_slide_face")})}};
}

// The strings are the names that callers ask for, so renaming a function leaves them alone. They
// need not match the engine's names: `OccluderShadowsBeam` leads to `CastsShadow`.
constexpr Calculation kCalculations[] = {
    {"MakeAxisHoldBuildKey", AnswerBuildKey},
    {"BuildKeyChanged", AnswerBuildKeyChanged},
    {"ChooseAxisHold", AnswerChooseAxisHold},
    {"SlideLensAnchorOnBuildChange", AnswerSlideLensAnchor},
    {"ProjectionGateBox", AnswerGateBox},
    {"OcclusionSegment", AnswerOcclusionSegment},
    {"OccluderShadowsBeam", AnswerOccluderShadows},
    {"OcclusionScene", OcclusionSceneProbe},
};

}  // namespace

Json GeneratorHookL18(const std::string& name, const Json& input) {
  return Calculate(kCalculations, "unknown function: ", name, input);
}

}  // namespace kavel
