#include "plugin/projector/placement/parent_moves.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <variant>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/move_tracking.h"

namespace kavel {
namespace {

bool IsSamePlace(const host::Matrix& a, const host::Matrix& b) {
  return SquaredLength(a.off - b.off) <= kStillPosition && !AxesDiffer(a, b);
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
  if (!(Length(edge) > kShortestAim)) return aim;
  aim.edge = ToDreulDir(Normalized(mirrored == toppled ? edge : -edge));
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

// Only the user turns a level picture over: by a drag across the vertical.
bool IsUpsideDown(const host::BaseContainer& data) {
  return ReadAimUpState(data).inverted && IsLevelAim(ToDreulDir(BuiltBeam(data)));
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
    // Notes of the plug-in's own.
    PROJECTOR_SELECTION_STAMP.id, PROJECTOR_KEEPS_LIGHT.id, COMPUTED_GATE_CLEARANCE.id,
    PROJECTOR_AUTO_NAME.id, PROJECTOR_AUTO_NAME_KEY.id, PROJECTOR_SLIDE_MATERIAL.id,
    PROJECTOR_LENS_ON_MATERIAL.id, PROJECTOR_AIM_DATA.id, CASING_KEY_STORED.id, CASING_KEY_BODY.id,
    CASING_KEY_LENS.id, CASING_KEY_COLOUR.id,
    // Looks.
    PROJECTOR_BODY_COLOUR.id, PROJECTOR_SLIDE_IMAGE.id, PROJECTOR_SLIDE_STRENGTH.id,
    DISPLAY_BEAM.id, DISPLAY_HANDLES.id, DISPLAY_HUD.id, DISPLAY_TOOLBAR.id, DISPLAY_THROW_RANGE.id,
    DISPLAY_SCREEN.id, DISPLAY_UNSELECTED.id, DISPLAY_BANK_DIAL.id, DISPLAY_SLIDE.id,
    STACK_SHOW_OUTLINE.id,
    // The Projector Manager.
    MANAGER_ACTIVE.id, MANAGER_LAMP.id, MANAGER_SLIDE.id, MANAGER_COLOUR.id, MANAGER_LOCKED.id,
    MANAGER_SOLO.id, MANAGER_GROUP.id, MANAGER_MUTED.id};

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
    move = {.before = placement.data};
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
  AimState aim = {.inverted = IsUpsideDown(move.before)};
  if (!IsLevelAim(ToDreulDir(beam))) {
    const ParentStop* stop = FindStop(move, parent);
    aim = stop != nullptr ? stop->aim
                          : RolledAimState(last.aim, parent * Inverse(before), last_beam, beam);
  }
  ResolveAimUp(ToDreulDir(beam), aim);
  StoreAimUpState(placement.data, aim);
}

}  // namespace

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
  if (hold.lens_anchor || AxesDiffer(way, host::Matrix())) {
    CarryAim(placement, way);
  } else if (moves.last_world_position) {
    moves.last_world_position = way * *moves.last_world_position;
  }
  MoveWithParent(placement, before.world);
  const double distance = AimedDistance(hold, object);
  return std::abs(distance - Get(data, COMPUTED_SCENE_DISTANCE)) > kParamTolerance;
}

}  // namespace kavel
