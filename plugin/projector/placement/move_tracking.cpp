#include "plugin/projector/placement/move_tracking.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <variant>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// Squared differences up to which nothing has changed.
constexpr double kStillPosition = 1e-8;
constexpr double kStillBuiltAxis = 1e-10;
constexpr double kStillTrackedAxis = 1e-12;

// The cosine above which the object counts as pointing along a line.
constexpr double kAimed = 0.99999;

bool Differs(const host::Vector& a, const host::Vector& b, double squared_tolerance) {
  return SquaredLength(a - b) > squared_tolerance;
}

bool AxesDiffer(const host::Matrix& a, const host::Matrix& b, double squared_tolerance) {
  return Differs(a.v1, b.v1, squared_tolerance) || Differs(a.v2, b.v2, squared_tolerance) ||
         Differs(a.v3, b.v3, squared_tolerance);
}

bool IsSamePlace(const host::Matrix& a, const host::Matrix& b) {
  return !Differs(a.off, b.off, kStillPosition) && !AxesDiffer(a, b, kStillTrackedAxis);
}

bool HasLength(const host::Vector& v) {
  return SquaredLength(v) > kShortestAim * kShortestAim;
}

ParentPlace ParentPlaceOf(const host::BaseObject& object) {
  const host::BaseObject* parent = object.GetUp();
  return {parent != nullptr ? parent->GetGUID() : 0, object.GetUpMg()};
}

// Returns where the parent stood at the last evaluation. What is remembered of one parent holds for
// another only in the same place.
ParentPlace FollowParent(MoveTracker& moves, const ParentPlace& parent) {
  const ParentPlace before = std::exchange(moves.parent, parent).value_or(parent);
  if (before.guid != parent.guid && !IsSamePlace(before.world, parent.world)) {
    moves.parent_move.reset();
  }
  return before;
}

// Takes target and lens along a way through the world.
void CarryAim(const Placement& placement, const host::Matrix& way) {
  const auto& [object, data, hold, moves, built] = placement;
  for (std::optional<host::Vector>* point :
       {&hold.target, &hold.lens_anchor, &moves.last_world_position}) {
    if (point->has_value()) *point = way * **point;
  }
}

// `aim` after that way. The picture's remembered right vector is level.
AimState CarriedAimState(AimState aim, const host::Matrix& way) {
  const bool mirrored = Dot(way.v1, Cross(way.v2, way.v3)) < 0;
  const bool toppled = way.v2.y < 0;
  host::Vector edge = TransformDirection(way, FromDreulDir(aim.edge));
  edge.y = 0;
  if (HasLength(edge)) aim.edge = ToDreulDir(Normalized(mirrored == toppled ? edge : -edge));
  return aim;
}

host::Vector BeamOf(const Placement& placement) {
  const std::optional<host::Vector> target = AimedTarget(placement.hold, placement.object);
  return target ? *target - LensPoint(placement.hold, placement.object) : host::Vector();
}

// The beam of the last build.
host::Vector BuiltBeam(const host::BaseContainer& data) {
  return Get(data, COMPUTED_TARGET) - Get(data, COMPUTED_LENS_POINT);
}

// The aim after the parent has taken `beam` along `way` and then straight to `end`. A level picture
// does not pass the vertical, so that it stays upright for as long as it can.
AimState RolledAimState(AimState aim, const host::Matrix& way, const host::Vector& beam,
                        const host::Vector& end) {
  aim = CarriedAimState(aim, way);
  if (IsLevelAim(ToDreulDir(beam))) return aim;
  const host::Vector start = TransformDirection(way, beam);
  constexpr int kSteps = 64;  // fine enough to notice that the beam passes the vertical
  for (int step = 0; step < kSteps; ++step) {
    ResolveAimUp(ToDreulDir(Lerp(start, end, step / double{kSteps})), aim);
  }
  return aim;
}

const ParentStop* FindStop(const ParentMove& move, const host::Matrix& parent) {
  const auto stop = std::ranges::find_if(
      move.stops, [&](const ParentStop& each) { return IsSamePlace(each.parent, parent); });
  return stop != move.stops.end() ? &*stop : nullptr;
}

// Values that neither move the picture nor follow from its place.
constexpr std::int32_t kApartFromPicture[] = {
    PROJECTOR_SELECTION_STAMP.id, PROJECTOR_KEEPS_LIGHT.id,      COMPUTED_GATE_CLEARANCE.id,
    PROJECTOR_AUTO_NAME.id,       PROJECTOR_AUTO_NAME_KEY.id,    MANAGER_GROUP.id,
    PROJECTOR_SLIDE_MATERIAL.id,  PROJECTOR_LENS_ON_MATERIAL.id, PROJECTOR_AIM_DATA.id};

// Up to rounding: the optics may have been solved again since. Texts follow from the figures.
bool IsSameValue(const host::GeData& a, const host::GeData& b) {
  if (const auto* point = std::get_if<host::Vector>(&a.Stored())) {
    return Length(*point - b.GetVector()) <= kParamTolerance;
  }
  if (const auto* number = std::get_if<double>(&a.Stored())) {
    return std::abs(*number - b.GetFloat()) <= 1e-9 * std::fmax(1, std::abs(*number));
  }
  return std::holds_alternative<host::String>(a.Stored()) || a == b;
}

bool IsSamePlan(host::BaseContainer a, host::BaseContainer b) {
  for (host::BaseContainer* data : {&a, &b}) {
    CopyParameters(kApartFromPicture, host::BaseContainer(), *data);
  }
  return a.Size() == b.Size() && std::ranges::all_of(a.Entries(), [&](const auto& entry) {
           const host::GeData* other = b.Find(entry.id);
           return other != nullptr && IsSameValue(entry.value, *other);
         });
}

// Starts again from where the parent began to move, unless the projector was edited since.
ParentMove& BeginParentMove(const Placement& placement) {
  std::optional<ParentMove>& move = placement.moves.parent_move;
  if (move && move->after && IsSamePlan(placement.data, *move->after)) {
    const host::BaseContainer now = std::exchange(placement.data, move->before);
    CopyParameters(kApartFromPicture, now, placement.data);
  } else {
    move = {.before = placement.data,
            .began_upside_down = ReadAimUpState(placement.data).inverted &&
                                 IsLevelAim(ToDreulDir(BuiltBeam(placement.data)))};
  }
  move->after.reset();
  return *move;
}

// Lets the picture follow its parent, which stood at `before` in the last build. A steep one rolls
// on from there, and lies as it did where the parent has stood already.
void MoveWithParent(const Placement& placement, const host::Matrix& before) {
  const ParentStop last = {before, ReadAimUpState(placement.data)};
  const host::Vector last_beam = BuiltBeam(placement.data);
  ParentMove& move = BeginParentMove(placement);
  if (!IsLevelAim(ToDreulDir(last_beam)) && FindStop(move, before) == nullptr) {
    move.stops.push_back(last);
  }

  const host::Matrix parent = placement.object.GetUpMg();
  const host::Vector beam = BeamOf(placement);
  AimState aim = {.inverted = move.began_upside_down};
  if (!IsLevelAim(ToDreulDir(beam))) {
    const ParentStop* stop = FindStop(move, parent);
    aim = stop != nullptr ? stop->aim
                          : RolledAimState(last.aim, parent * Inverse(before), last_beam, beam);
  }
  ResolveAimUp(ToDreulDir(beam), aim);
  StoreAimUpState(placement.data, aim);
}

// Whether the picture moves with the object as one piece, and the stand with them.
bool PictureMovesAlong(const Placement& placement) {
  const HoldMode mode = placement.hold.mode;
  return Get(placement.data, PROJECTOR_FREE_FROM_TARGET) || mode == HoldMode::kAxisCentre ||
         (mode < HoldMode::kTarget && placement.moves.target_follows_move);
}

// Returns whether the distance from the lens to the target may have changed.
bool FollowMove(const Placement& placement, const host::Vector& delta) {
  AimHold& hold = placement.hold;
  if (!hold.target) return false;
  if (hold.mode < HoldMode::kTarget) {
    if (placement.moves.target_follows_move) *hold.target += delta;
    return !placement.moves.target_follows_move;
  }
  if (!hold.lens_anchor) return false;
  if (hold.mode == HoldMode::kTarget) {
    AimLensAt(placement, *hold.target + delta);
    const host::Vector to_lens = *hold.lens_anchor - *hold.target;
    if (HasLength(to_lens)) ApplyWorldRotation(placement, FrameFromDirection(to_lens, kWorldUp, 0));
    return true;
  }
  if (hold.mode == HoldMode::kAxisCentre) {
    *hold.target += delta;
    *hold.lens_anchor += delta;
  }
  return false;
}

}  // namespace

bool MovedSinceBuild(const LastBuild& built, const host::BaseObject& object) {
  if (!built.world) return false;
  const host::Matrix world = object.GetMg();
  return Differs(world.off, built.world->off, kStillPosition) ||
         AxesDiffer(world, *built.world, kStillBuiltAxis);
}

void RestoreHoldState(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  if (std::exchange(moves.hold_state_restored, true)) return;
  SetIfChanged(data, PROJECTOR_PLACEMENT_MODE, PlacementMode::kBase);
  moves.last_world_position = object.GetMg().off;

  const std::optional<HoldAnchor> saved = ReadHoldAnchor(data);
  if (!saved) return;
  hold.mode = HoldModeFor(data, saved->mode);
  moves.restored_position = saved->position;
  if (saved->target) hold.target = saved->target;
  if (saved->lens_anchor && !Get(data, PROJECTOR_FREE_FROM_TARGET)) {
    hold.lens_anchor = saved->lens_anchor;
    hold.body_offset = {0, 0, NominalDistance(data) / (hold.mode == HoldMode::kAxisCentre ? 2 : 1)};
  }
}

bool PlaceAtRestoredPosition(const Placement& placement) {
  const std::optional<host::Vector> restored =
      std::exchange(placement.moves.restored_position, std::nullopt);
  if (!restored) return false;
  const std::optional<HoldAnchor> saved = ReadHoldAnchor(placement.data);
  const host::Vector position = saved ? saved->position : *restored;
  placement.object.SetAbsPos(position);
  placement.moves.last_world_position = position;
  return true;
}

void BringAimOfOriginal(const Placement& placement) {
  const std::optional<ParentPlace>& before = placement.moves.parent;
  const ParentPlace parent = ParentPlaceOf(placement.object);
  if (!before || before->guid == parent.guid || IsFlattened(parent.world)) return;
  const host::Vector place = placement.object.GetMl().off;
  host::Matrix way = PureRotation(parent.world) * Inverse(PureRotation(before->world));
  way.off = parent.world * place - way * (before->world * place);
  CarryAim(placement, way);
  StoreAimUpState(placement.data, CarriedAimState(ReadAimUpState(placement.data), way));
  FollowParent(placement.moves, parent);
  StoreAimData(placement);
}

bool TrackParent(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  const ParentPlace parent = ParentPlaceOf(object);
  if (IsFlattened(parent.world)) return false;  // as if unchanged, until it has a size again
  const ParentPlace before = FollowParent(moves, parent);
  const bool stood_still = built.world && !MovedSinceBuild(built, object);
  if (before.guid != parent.guid || before.world == parent.world || !AimedTarget(hold, object) ||
      stood_still) {
    return false;
  }
  const host::Matrix way = parent.world * Inverse(before.world);
  if (moves.last_world_rotation) {
    moves.last_world_rotation = PureRotation(way * *moves.last_world_rotation);
  }
  if (hold.lens_anchor || AxesDiffer(way, host::Matrix(), kStillTrackedAxis)) {
    CarryAim(placement, way);
  } else if (moves.last_world_position) {
    moves.last_world_position = way * *moves.last_world_position;
  }
  MoveWithParent(placement, before.world);
  const double distance = AimedDistance(hold, object);
  return std::abs(distance - Get(data, COMPUTED_SCENE_DISTANCE)) > kParamTolerance;
}

bool TrackMove(const Placement& placement) {
  MoveTracker& moves = placement.moves;
  const host::Vector position = placement.object.GetMg().off;
  if (!moves.last_world_position) {
    moves.last_world_position = position;
    return false;
  }
  const host::Vector delta = position - *moves.last_world_position;
  const bool moved = SquaredLength(delta) > kStillPosition;
  if (std::exchange(moves.ignore_next_move, false) && moved) return false;

  moves.last_world_position = position;
  if (!moved) return false;
  if (placement.hold.mode != HoldMode::kTarget && !PictureMovesAlong(placement)) {
    TakeStand(placement.data);
  }
  if (Get(placement.data, PROJECTOR_FREE_FROM_TARGET)) return false;
  if (!FollowMove(placement, delta)) return false;
  RetargetDistance(placement);
  return true;
}

void TrackRotation(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  if (Get(data, PROJECTOR_FREE_FROM_TARGET) || !hold.target) {
    moves.last_world_rotation.reset();
    return;
  }
  const host::Matrix world = object.GetMg();
  const host::Matrix rotation = PureRotation(world);
  const host::Matrix before = moves.last_world_rotation.value_or(rotation);
  moves.last_world_rotation = before;
  if (!AxesDiffer(rotation, before, kStillTrackedAxis)) return;
  const host::Matrix turn = rotation * Inverse(before);
  const auto turned = [&](const host::Vector& point) {
    return world.off + turn * (point - world.off);
  };
  hold.target = turned(*hold.target);
  if (hold.lens_anchor) hold.lens_anchor = turned(*hold.lens_anchor);
  moves.last_world_rotation = rotation;
}

void AimAtTarget(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  if (Get(data, PROJECTOR_FREE_FROM_TARGET)) return;
  EnsureTarget(placement);
  SyncSceneDistance(placement);
  // A target that is new follows the very next turn too.
  if (!moves.last_world_rotation) moves.last_world_rotation = PureRotation(object.GetMg());
  if (!hold.target || (hold.mode == HoldMode::kAxisCentre && hold.lens_anchor)) return;

  // While the lens is anchored the origin stands at the target and looks back at the lens.
  const host::Matrix world = object.GetMg();
  const host::Vector line = hold.lens_anchor.value_or(*hold.target) - world.off;
  if (!HasLength(line) || !(Dot(Normalized(world.v3), Normalized(line)) < kAimed)) return;

  host::Vector up = kWorldUp;
  if (!hold.lens_anchor) {
    AimState state = ReadAimUpState(data);
    up = FromDreulDir(ResolveAimUp(ToDreulDir(line), state));
  }
  ApplyWorldRotation(placement, FrameFromDirection(line, up, 0));
}

}  // namespace kavel
