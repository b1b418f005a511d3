/*
 * Works out where a projector's handles are and how they may move. GetProjectorHandle answers in
 * the object's space. HudHandleAnchors makes icon places of this: by projection in an ordinary
 * view, or around the centre of a view that looks through the projector. What has no place travels
 * as an empty optional or as a handle of type kNone, and so ends up without an icon. Hiding and
 * spreading come last, for both kinds of view.
 */
#include "plugin/projector/view/handles.h"

#include <algorithm>
#include <cmath>

#include "engine/math/finite.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/beam_model.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

using host::HandleConstraint;

constexpr host::Vector kAhead = {0, 0, 1};
// Above the centre of a view through the projector, in pixels.
constexpr double kWidthIconHeight = 110;
// In dial radii; far enough for the direction to span some pixels.
constexpr double kBankProbeLength = 10;

host::HandleInfo FreeHandle(const host::Vector& position, const host::Vector& direction) {
  return {.position = position, .direction = direction, .type = HandleConstraint::kFree};
}

// The stored target of a free projector stays behind when it is turned, so the handle keeps to its
// axis.
host::Vector TargetInObjectSpace(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  // Without an aimed target a point straight ahead at the nominal distance takes its place, so
  // this handle has a position either way.
  return Inverse(object.GetMg()) *
         AimedTarget(hold, object).value_or(PointAhead(hold, object, NominalDistance(data)));
}

// The horizontal unit vector to the right of a direction; the x axis for a vertical one.
host::Vector LevelRightOf(const host::Vector& direction) {
  // Perpendicular to the direction and without height: (0, 0, 1) gives (1, 0, 0). For a vertical
  // direction it shrinks to nothing and could not be normalized, hence the fixed axis below.
  const host::Vector right = {direction.z, 0, -direction.x};
  return SquaredLength(right) < 1e-9 ? host::Vector(1, 0, 0) : Normalized(right);
}

host::Vector WidthHandleDirection(const Placement& placement) {
  const host::Vector lens = LensPoint(placement.hold, placement.object);
  // Without a target this is zero, for which LevelRightOf returns the world's x axis.
  const host::Vector aim = placement.hold.target.value_or(lens) - lens;
  return Normalized(TransformDirection(Inverse(placement.object.GetMg()), LevelRightOf(aim)));
}

// In the middle of the picture's top edge.
host::HandleInfo WidthHandle(const Placement& placement, const ProjectorSettings* record) {
  const BeamModel beam = ReadBeamModel(placement, record);
  const HostCorners picture = beam.Picture();
  // The corners are in the beam's frame, so the point goes through world space to reach the
  // object's.
  const host::Vector in_world = beam.frame * Lerp(picture[0], picture[1], 0.5);
  return {.position = Inverse(placement.object.GetMg()) * in_world,
          .direction = WidthHandleDirection(placement),
          .type = HandleConstraint::kLinear};
}

host::HandleInfo BankHandle(const Placement& placement, const ProjectorSettings* record) {
  const std::optional<BankDial> dial = LensAxisFrame(placement, record);
  if (!dial) return {};
  return {.position = dial->handle,
          .direction = dial->frame.v3,
          .center = dial->frame.off,
          .radius = dial->radius,
          .type = HandleConstraint::kRadial};
}

host::HandleInfo AxisCentreHandle(const Placement& placement) {
  const std::optional<AimAxis> axis = BasePivotAndMidpoint(placement.hold, placement.object);
  if (!axis) return {};
  return FreeHandle(Inverse(placement.object.GetMg()) * axis->midpoint, kAhead);
}

HudAnchor IfFinite(Point2 point) {
  return IsFinite(point) ? HudAnchor(point) : std::nullopt;
}

HudAnchor Project(const host::Projection& projection, const host::Vector& point) {
  const host::Vector place = projection.WorldToScreen(point);
  // At or behind the camera the projected x and y would not show where the point is, so it gets no
  // place.
  return place.z > 0 ? IfFinite({place.x, place.y}) : std::nullopt;
}

HandleIcons IconsInScene(const Placement& placement, const ProjectorSettings* record,
                         const host::BaseDraw& view) {
  const host::Projection projection = view.GetProjection();
  const host::Matrix world = placement.object.GetMg();
  const auto place = [&](Handle handle) -> HudAnchor {
    const host::HandleInfo info = GetProjectorHandle(placement, record, handle);
    if (info.type == HandleConstraint::kNone) return std::nullopt;
    return Project(projection, world * info.position);
  };
  HandleIcons icons = {.anchors = {.target = place(Handle::kTarget),
                                   .bank = place(Handle::kBankDrag),
                                   .width = place(Handle::kWidthDrag),
                                   .axis_centre = place(Handle::kAxisCentre)},
                       .body = place(kBodyHandle)};
  if (const HudAnchor bank = icons.anchors.bank) {
    const host::HandleInfo dial = BankHandle(placement, record);
    // The factor of 11 goes beyond the handle, to a point 11 radii from the centre on the same
    // line. The way from the icon to its projection shows where outwards is on the screen.
    const host::Vector probe = Lerp(dial.center, dial.position, 1 + kBankProbeLength);
    // A probe behind the camera falls back to the icon's own place. The direction is then zero,
    // and the angle keeps its default.
    const Point2 outside = Project(projection, world * probe).value_or(*bank);
    const Point2 outwards = {outside.x - bank->x, outside.y - bank->y};
    // Screen y grows downwards, so it is negated: outwards to the top gives 0, and outwards to the
    // right a quarter turn clockwise.
    if (LongEnoughOnScreen(outwards)) icons.bank_angle = std::atan2(outwards.x, -outwards.y);
  }
  return icons;
}

// The projector's camera banks with the picture, so the icon is placed as a level camera would see
// it: only then does it show the bank.
void RollHandleInCameraView(HandleIcons& icons, const Placement& placement, const BankDial& dial,
                            const host::BaseDraw& view) {
  const AimHold& hold = placement.hold;
  const host::Matrix world = placement.object.GetMg();
  const host::Vector handle = world * dial.handle;
  // Unless there are both an anchor and a target, the handle itself is the aim. Its offset below
  // is then zero, which puts the icon in the centre of the view.
  const host::Vector aim = hold.lens_anchor && hold.target ? *hold.target : handle;
  const host::Vector sight = aim - hold.lens_anchor.value_or(view.GetCameraMatrix().off);
  // The world length of one pixel at the distance of the aim. It is a divisor below, so a
  // vanishing one ends the function and leaves the bank icon without a place; the negated test
  // does the same for NaN.
  const double pixel = view.PixelSize(Length(sight));
  if (!(Length(sight) >= kShortestAim && pixel >= 1e-9)) return;

  const host::Vector forward = Normalized(sight);
  const host::Vector right = LevelRightOf(forward);
  // With forward (0, 0, 1) and right (1, 0, 0) this is (0, -1, 0), so it grows downwards as screen
  // y does.
  const host::Vector down = Cross(right, forward);
  const Point2 centre = FrameOf(view).Centre();
  // At 0.5 units per pixel, a handle 50 units to the right of the aim gets its icon 100 pixels
  // right of the centre.
  icons.anchors.bank = IfFinite(
      {centre.x + Dot(handle - aim, right) / pixel, centre.y + Dot(handle - aim, down) / pixel});
  const host::Vector outwards = TransformDirection(world, dial.handle - dial.frame.off);
  icons.bank_angle = std::atan2(Dot(outwards, right), -Dot(outwards, down));
}

// The picture is in the middle of the view, so its handles get fixed places.
HandleIcons IconsThroughProjector(const Placement& placement, const ProjectorSettings* record,
                                  const host::BaseDraw& view) {
  const Point2 centre = FrameOf(view).Centre();
  // The body and the axis centre stay empty, so in such a view neither can be hit.
  HandleIcons icons;
  icons.anchors.target = centre;
  icons.anchors.width = Point2{centre.x, centre.y - kWidthIconHeight};
  if (const std::optional<BankDial> dial = LensAxisFrame(placement, record)) {
    RollHandleInCameraView(icons, placement, *dial, view);
  }
  return icons;
}

}  // namespace

host::HandleInfo GetProjectorHandle(const Placement& placement, const ProjectorSettings* record,
                                    Handle handle) {
  switch (handle) {
    case kBodyHandle:
      return FreeHandle(-GetBasePivot(placement.hold, placement.object), kAhead);
    // The default result has type kNone, which IconsInScene takes to mean that there is no handle.
    case Handle::kBodyCentre:
      return {};
    case Handle::kTarget:
      return FreeHandle(TargetInObjectSpace(placement), kAhead);
    case Handle::kWidthDrag:
      return WidthHandle(placement, record);
    case Handle::kBankDrag:
      return BankHandle(placement, record);
    case Handle::kAxisCentre:
      return AxisCentreHandle(placement);
    case Handle::kShiftDrag:
    case Handle::kRatioDrag:
    case Handle::kGaugeDrag:
    case Handle::kGaugeResize:
      return FreeHandle(-placement.hold.body_offset, {1, 1, 0});
  }
  // A value without a case above still gets a valid answer: a free handle at the object's origin.
  return FreeHandle({}, {});
}

bool HasBankDial(const host::BaseContainer& data) {
  return Get(data, DISPLAY_BANK_DIAL) && !Get(data, PROJECTOR_FREE_FROM_TARGET);
}

std::optional<BankDial> LensAxisFrame(const Placement& placement, const ProjectorSettings* record) {
  const auto& [object, data, hold, moves, built] = placement;
  if (!HasBankDial(data)) return std::nullopt;
  const host::Matrix& axes = built.unbanked_beam_frame;
  // Axes this short have no dependable direction to scale to unit length. The negated test refuses
  // NaN as well.
  if (!(SquaredLength(axes.v1) >= 1e-12 && SquaredLength(axes.v2) >= 1e-12)) return std::nullopt;

  BankDial dial;
  dial.frame = WithUnitAxes(axes);
  // The dial is centred on the target. Without one it lies at the nominal distance from the lens,
  // which is at minus the body offset; the minus sign is there because the frame's third axis
  // points back along the beam.
  dial.frame.off = hold.target ? Inverse(object.GetMg()) * *hold.target
                               : axes.v3 * -NominalDistance(data) - hold.body_offset;
  const double shorter_side =
      FlooredWidth(data) * std::min(MatrixSizeOf(data, record).Aspect(), 1.0);
  // A quarter of the shorter side: a width of 200 with an Aspect() of 0.5 gives a side of 100 and
  // a radius of 25. The floor keeps the handle off the centre, where it would have no direction.
  dial.radius = std::max(shorter_side / 4, 1.0);
  const double bank = Get(data, PROJECTOR_BANK);
  // In the dial's own axes a bank of 0 puts the handle at the top, and a positive quarter turn at
  // (-radius, 0).
  dial.handle = dial.frame * (host::Vector(-std::sin(bank), std::cos(bank), 0) * dial.radius);
  return IsFinite(dial.handle) ? std::optional(dial) : std::nullopt;
}

bool LooksThroughProjector(const host::BaseDraw& view, const host::BaseObject& projector) {
  // Compares addresses, since the projector's camera is an object in its cache. If no scene camera
  // is set, the view is not looking through any projector.
  return view.GetSceneCamera(&view.GetDocument()) != nullptr &&
         &view.GetUsedCamera() == FindProjectorCamera(projector.GetCache());
}

HandleIcons HudHandleAnchors(const Placement& placement, const ProjectorSettings* record,
                             const host::BaseDraw& view) {
  HandleIcons icons = LooksThroughProjector(view, placement.object)
                          ? IconsThroughProjector(placement, record, view)
                          : IconsInScene(placement, record, view);
  // This switch covers the target and the width only. The bank icon has its own in HasBankDial,
  // and the axis centre and the body point stay.
  if (!Get(placement.data, DISPLAY_HANDLES)) {
    icons.anchors.target.reset();
    icons.anchors.width.reset();
  }
  // Spread only after the hiding, so an icon that is switched off does not push a visible one
  // aside.
  icons.anchors = SpreadHudIcons(icons.anchors, PrefsIconSize());
  return icons;
}

}  // namespace kavel
