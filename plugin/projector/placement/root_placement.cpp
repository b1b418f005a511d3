#include "plugin/projector/placement/root_placement.h"

#include <utility>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/placement/aim_data.h"

namespace kavel {
namespace {

// In the axes of the object's pure rotation.
struct BeamAim {
  host::Vector direction = {0, 0, 1};
  host::Vector up = {0, 1, 0};
  double bank = 0;
};

// Where the beam points while the target is on the lens: as it did before. In the world.
host::Vector LastDirection(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  const host::Matrix world = object.GetMg();
  if (built.world) return -TransformDirection(world, built.beam_frame.v3);
  // An origin at the target looks back at the lens.
  return hold.lens_anchor && hold.mode == HoldMode::kTarget ? -world.v3 : world.v3;
}

// The state for a beam that now points along `direction`, in the world.
AimState AimStateFor(const Placement& placement, const host::Vector& direction) {
  const host::Vector before =
      Get(placement.data, COMPUTED_TARGET) - Get(placement.data, COMPUTED_LENS_POINT);
  const bool typed = std::exchange(placement.moves.place_was_typed, false);
  // The way of a drag over the vertical is seen. After a typed place, the picture is upright.
  if (typed && IsLevelAim(ToDreulDir(direction)) && !IsLevelAim(ToDreulDir(before))) return {};
  return ReadAimUpState(placement.data);
}

BeamAim ResolveBeamAim(const Placement& placement, const host::Vector& lens) {
  BeamAim aim;
  if (Get(placement.data, PROJECTOR_FREE_FROM_TARGET)) return aim;
  aim.bank = Get(placement.data, PROJECTOR_BANK);

  const host::Matrix world = placement.object.GetMg();
  const host::Matrix turn = PureRotation(world);
  const host::Matrix to_local = Inverse(turn);
  host::Vector world_up = kWorldUp;
  const host::Vector line =
      placement.hold.target ? to_local * (*placement.hold.target - world * lens) : host::Vector();
  if (Length(line) > kShortestAim) {
    aim.direction = Normalized(line);
    AimState state = AimStateFor(placement, turn * aim.direction);
    world_up = FromDreulDir(ResolveAimUp(ToDreulDir(turn * aim.direction), state));
    StoreAimUpState(placement.data, state);
  } else if (placement.hold.target) {
    aim.direction = Normalized(to_local * LastDirection(placement));
  }
  aim.up = to_local * world_up;
  return aim;
}

BeamFrame FrameOf(const BeamAim& aim, double bank) {
  return MakeBeamFrame(ToDreulDir(aim.direction), ToDreulDir(aim.up), bank);
}

// A real machine cannot be scaled or mirrored, so what the parents add of that is taken out.
host::Matrix UnscalingOf(const host::Matrix& world) {
  return IsFlattened(world) ? host::Matrix() : Inverse(RotationPart(world)) * PureRotation(world);
}

void PublishAim(const Placement& placement, const host::Vector& lens) {
  const std::optional<host::Vector> target = AimedTarget(placement.hold, placement.object);
  Set(placement.data, COMPUTED_LENS_POINT, placement.object.GetMg() * lens);
  if (target) Set(placement.data, COMPUTED_TARGET, *target);
  Set(placement.data, COMPUTED_HAS_TARGET, target.has_value());
}

}  // namespace

void PlaceBuiltRoot(const Placement& placement, host::BaseObject& root,
                    const host::Vector& direction) {
  const auto& [object, data, hold, moves, built] = placement;
  const host::Vector lens = -GetBasePivot(hold, object);
  const BeamAim aim = ResolveBeamAim(placement, lens);
  const BeamFrame frame = FrameOf(aim, aim.bank);
  const host::Matrix unscale = UnscalingOf(object.GetMg());
  built.beam_frame = unscale * BeamFrameToHostMatrix(frame);
  built.unbanked_beam_frame = unscale * BeamFrameToHostMatrix(FrameOf(aim, 0));
  root.SetMl(unscale * DreulTurnToHost(BodyRotationForFrame(frame, ToDreulDir(direction))));
  PublishAim(placement, lens);

  const bool free = Get(data, PROJECTOR_FREE_FROM_TARGET);
  root.SetRelPos(free ? -hold.body_offset : lens);

  built.world = object.GetMg();
}

}  // namespace kavel
