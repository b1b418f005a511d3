#include "plugin/projector/view/aim_drags.h"

#include <cmath>
#include <utility>

#include "engine/beam/aim.h"
#include "engine/beam/beam_frame.h"
#include "host/scene/document.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/throw_distance.h"
#include "plugin/projector/rules/lens_choice.h"
#include "plugin/projector/view/beam_model.h"
#include "plugin/projector/view/picking.h"

namespace kavel {
namespace {

// Turns the pointer's movement into a world point. It keeps the view as it was at the press,
// because a view through the projector turns with it. There a point that lies in the camera moves
// as one at `depth_in_camera`.
class DraggedPoint {
 public:
  DraggedPoint(const host::Vector& start, const host::Projection& projection,
               const std::optional<host::Vector>& axis, double depth_in_camera = 0)
      : start_(start) {
    if (!axis) {
      double depth = std::abs(projection.WorldToCamera(start).z);
      if (depth < kShortestAim) depth = depth_in_camera;
      const double pixel = projection.PixelSize(depth);
      per_x_ = projection.Camera().v1 * pixel;
      per_y_ = projection.Camera().v2 * -pixel;
      return;
    }
    const Point2 gain = ScreenGainAlong(projection, start, *axis);
    if (const double squared = gain.x * gain.x + gain.y * gain.y; squared > 1e-12) {
      per_x_ = *axis * (gain.x / squared);
      per_y_ = *axis * (gain.y / squared);
    }
  }

  // Nullopt when the view gives no finite point.
  std::optional<host::Vector> At(Point2 moved) const {
    const host::Vector point = start_ + per_x_ * moved.x + per_y_ * moved.y;
    return IsFinite(point) ? std::optional(point) : std::nullopt;
  }

 private:
  host::Vector start_;
  host::Vector per_x_;  // per pixel
  host::Vector per_y_;
};

// The original goes on moving, so the copy stays where it was.
void DuplicateForDrag(host::BaseObject& object) {
  host::BaseDocument* document = object.GetDocument();
  host::Owned<host::BaseObject> copy = object.GetClone();
  if (document == nullptr || copy == nullptr) return;
  copy->DelBit(host::BIT_ACTIVE);
  document->AddUndo(host::UndoKind::kNewObject,
                    document->InsertObject(std::move(copy), object.GetUp(), &object, true));
}

// Takes lens and target along after the origin was moved. The stand goes with them.
void MoveAsOne(const Placement& placement, const host::Vector& by) {
  const auto& [object, data, hold, moves, built] = placement;
  if (hold.lens_anchor) *hold.lens_anchor += by;
  if (hold.target) *hold.target += by;
  moves.last_world_position = object.GetMg().off;
}

// Moves the object's origin; a derived class says what follows.
class OriginDrag : public Drag {
 public:
  OriginDrag(const Placement& placement, const host::BaseDraw& view, const MoveOptions& options)
      : origin_(placement.object.GetMg().off, view.GetProjection(), options.axis,
                NominalDistance(placement.data)),
        copy_pending_(options.leave_copy) {}

  void Move(const DragStep& step) final {
    host::BaseObject& object = step.placement.object;
    const std::optional<host::Vector> position = origin_.At(step.moved);
    if (!position) return;
    const host::Vector by = *position - object.GetMg().off;
    if (!(SquaredLength(by) > 1e-12)) return;
    if (std::exchange(copy_pending_, false)) DuplicateForDrag(object);

    object.SetAbsPos(*position);
    // The drag moves the target itself; the next build must not move it again.
    step.placement.moves.target_follows_move = false;
    // The picture of a free projector follows by itself.
    if (!Get(step.placement.data, PROJECTOR_FREE_FROM_TARGET)) Follow(step, by);
  }

 private:
  virtual void Follow(const DragStep& step, const host::Vector& by) = 0;

  DraggedPoint origin_;
  bool copy_pending_;
};

class BodyDrag final : public OriginDrag {
 public:
  using OriginDrag::OriginDrag;

 private:
  void Follow(const DragStep& step, const host::Vector& by) override {
    if (step.shift && step.placement.hold.target) return MoveAsOne(step.placement, by);
    RetargetDistance(step.placement);
    // The handle is the lens, which stays under the pointer.
    MountBestLensOnNewStand(step.placement, step.cache);
  }
};

class AxisCentreDrag final : public OriginDrag {
 public:
  using OriginDrag::OriginDrag;

 private:
  void Follow(const DragStep& step, const host::Vector& by) override {
    MoveAsOne(step.placement, by);
  }
};

// The angle of a picture to the horizon, which it keeps while its aim changes.
class HeldRoll {
 public:
  // Of an object that looks along its z axis.
  explicit HeldRoll(const host::Matrix& world) {
    const host::Matrix turn = PureRotation(world);
    const Vector3D aim = ToDreulDir(turn.v3);
    roll_ = BankAngleFromFrame(
        {.forward = aim, .right = ToDreulDir(turn.v1), .up = ToDreulDir(turn.v2)},
        ResolveAimUp(aim, state_));
  }

  host::Matrix Along(const host::Vector& aim) {
    return FrameFromDirection(aim, FromDreulDir(ResolveAimUp(ToDreulDir(aim), state_)), roll_);
  }

 private:
  AimState state_;  // so that the picture does not spin where the aim passes the vertical
  double roll_ = 0;
};

class TargetDrag final : public Drag {
 public:
  TargetDrag(const host::BaseObject& object, const host::Vector& start, const host::BaseDraw& view)
      : target_(start, view.GetProjection(), std::nullopt), free_roll_(object.GetMg()) {}

  void Move(const DragStep& step) override {
    const auto& [object, data, hold, moves, built] = step.placement;
    const std::optional<host::Vector> target = target_.At(step.moved);
    if (!target) return;
    AimLensAt(step.placement, *target);
    const host::Vector aim = *target - LensPoint(hold, object);
    host::Matrix rotation;
    if (hold.lens_anchor) {
      // The origin stands at the target and looks back at the lens.
      object.SetAbsPos(*target);
      moves.last_world_position = target;
      rotation = FrameFromDirection(-aim, kWorldUp, 0);
    } else {
      rotation = free_roll_.Along(aim);
    }
    if (Length(aim) > kShortestAim) ApplyWorldRotation(step.placement, rotation);
    RetargetDistance(step.placement);
    MountBestLens(step.placement, step.cache, Kept::kBody);
  }

 private:
  DraggedPoint target_;
  HeldRoll free_roll_;
};

}  // namespace

std::unique_ptr<Drag> BeginBodyDrag(const Placement& placement, const host::BaseDraw& view,
                                    const MoveOptions& options) {
  return std::make_unique<BodyDrag>(placement, view, options);
}

std::unique_ptr<Drag> BeginAxisCentreDrag(const Placement& placement, const host::BaseDraw& view,
                                          const MoveOptions& options) {
  return std::make_unique<AxisCentreDrag>(placement, view, options);
}

std::unique_ptr<Drag> BeginTargetDrag(const host::BaseObject& object, const host::Vector& start,
                                      const host::BaseDraw& view) {
  return std::make_unique<TargetDrag>(object, start, view);
}

}  // namespace kavel
