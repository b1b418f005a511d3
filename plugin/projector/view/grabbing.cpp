/*
 * Runs a drag from the press to the release. The grab in the view state owns the drag, together
 * with the pointer's place and the lens request at its start. A step hands the drag the whole
 * movement since then, and the release ends the drag, clears the grab and renames the projector.
 * The host may move a handle by pointer or by position; either way a step that finds no grab for
 * its handle starts one, so a press need not have come first.
 */
#include "plugin/projector/view/grabbing.h"

#include <cmath>
#include <utility>

#include "engine/math/finite.h"
#include "host/loop/events.h"
#include "host/system/input.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/rules/moved_pictures.h"
#include "plugin/projector/rules/naming.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/gauge_drags.h"
#include "plugin/projector/view/handles.h"
#include "plugin/projector/view/picking.h"
#include "plugin/projector/view/picture_drags.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

constexpr double kDoubleClickMilliseconds = 400;

void AnnounceChange(host::BaseObject& object) {
  object.SetDirty(host::DIRTYFLAGS_DATA);
  host::EventAdd();
}

// The drags that need no view.
std::unique_ptr<Drag> BeginPictureDrag(const ViewedProjector& projector, Handle handle) {
  switch (handle) {
    case Handle::kWidthDrag:
      return BeginWidthDrag(projector.data);
    case Handle::kShiftDrag:
      return BeginShiftDrag(projector.data, projector.state.shift_pixels_per_unit);
    case Handle::kBankDrag:
      return BeginBankDrag(projector.data);
    default:
      return nullptr;
  }
}

std::unique_ptr<Drag> BeginDrag(const ViewedProjector& projector, const host::BaseDraw& view,
                                Handle handle, Point2 pointer, const MoveOptions& options) {
  const TrGaugeCache& gauge = projector.state.gauge;
  const bool anchored = projector.hold.lens_anchor.has_value();
  const bool free = Get(projector.data, PROJECTOR_FREE_FROM_TARGET);
  switch (handle) {
    case kBodyHandle:
      return BeginBodyDrag(projector, view, options);
    // A free projector is moved by its body here. One held to its target needs a lens anchor, and
    // without one there is no drag.
    case Handle::kAxisCentre:
      if (free) return BeginBodyDrag(projector, view, options);
      return anchored ? BeginAxisCentreDrag(projector, view, options) : nullptr;
    case Handle::kTarget: {
      // Without an anchor the grab stays empty and MoveProjectorHandle returns false. The host
      // then moves the handle by position, which ends in SlideTarget.
      if (!anchored && !free) return nullptr;
      const host::HandleInfo info =
          GetProjectorHandle(projector, projector.cache.Current(), handle);
      return BeginTargetDrag(projector.object, projector.object.GetMg() * info.position, view);
    }
    case Handle::kBankDrag:  // the toolbar offers it also while there is no dial
      return HasBankDial(projector.data) ? BeginBankDrag(projector.data) : nullptr;
    case Handle::kRatioDrag:
      return gauge.valid ? BeginRatioDrag(projector, projector.cache, gauge, pointer) : nullptr;
    case Handle::kGaugeDrag:
      return gauge.valid ? BeginGaugeDrag(gauge, FrameOf(view)) : nullptr;
    case Handle::kGaugeResize:
      return gauge.valid ? BeginGaugeResize(gauge, FrameOf(view)) : nullptr;
    default:
      return BeginPictureDrag(projector, handle);
  }
}

void SetGrab(ViewState& state, Grab grab) {
  // Cleared first, so a handle that refuses a drag does not leave the former grab in place. A grab
  // that is set thus holds a drag that is not null, and StepDrag and ReleaseGrab rely on that
  // without a test.
  state.grab.reset();
  if (grab.drag != nullptr) state.grab = std::move(grab);
}

void StepDrag(const ViewedProjector& projector, Point2 pointer, bool shift) {
  const Grab& grab = *projector.state.grab;
  const Point2 moved = {pointer.x - grab.pointer.x, pointer.y - grab.pointer.y};
  projector.hold.mode = HoldModeFor(projector.data, grab.handle);
  if (moved != Point2()) projector.state.bank_click_time.reset();  // it was no click
  // What a limit took away on the way comes back where the lens allows it again.
  if (grab.handle != Handle::kShiftDrag) RestoreRigRequest(projector.data, grab.rig);
  // A movement that is not finite is dropped here, so it does not get into the calculations of a
  // drag.
  if (IsFinite(moved)) grab.drag->Move({projector, projector.cache, moved, shift});
}

bool IsSecondBankClick(ViewState& state) {
  const double now = host::GeGetMilliSeconds();
  // The stored time is taken out in any case, so two clicks use each other up. Clicks at 0, 300
  // and 600 milliseconds give a double click at 300 and a new first click at 600. A click that
  // comes too late counts as a first one again.
  const std::optional<double> first = std::exchange(state.bank_click_time, std::nullopt);
  if (first && now - *first < kDoubleClickMilliseconds) return true;
  state.bank_click_time = now;
  return false;
}

void Press(const ViewedProjector& projector, const host::BaseDraw& view, Handle handle,
           Point2 pointer, bool control) {
  // The bank is reset before the grab below, so the new drag is made from data that already hold
  // the zero.
  if (handle == Handle::kBankDrag && IsSecondBankClick(projector.state)) {
    Set(projector.data, PROJECTOR_BANK, 0);
  }
  // The hold is settled before the grab, because BeginDrag chooses the drag by the lens anchor in
  // it.
  SetAxisHoldMode(projector, handle, projector.cache.Current());
  GrabHandle(projector, view, handle, pointer, {.axis = std::nullopt, .leave_copy = control});
  AnnounceChange(projector.object);
}

// Without an anchor the target can only slide along the object's axis.
void SlideTarget(const ViewedProjector& projector, const host::Vector& position) {
  // The position is in the object's space, where the lens lies at minus the body offset. A z of
  // 500 with an offset of 20 is thus 520 from the lens.
  const double distance = position.z + projector.hold.body_offset.z;
  // The comparison is negated so that it refuses NaN too, which would pass a plain test for being
  // too small. Infinity needs a test of its own.
  if (projector.hold.lens_anchor || !(distance > kShortestAim) || std::isinf(distance)) return;
  StoreTargetDistance(projector.data, distance);
  RefreshOptics(projector, projector.cache);
  // Placed by the distance read back from the data and not by the requested one, so target and
  // data agree even where the two differ.
  projector.hold.target =
      PointAhead(projector.hold, projector.object, NominalDistance(projector.data));
}

std::optional<Point2> MousePosition() {
  host::BaseContainer mouse;
  if (!host::GetInputState(host::BFM_INPUT_MOUSE, host::BFM_INPUT_MOUSELEFT, mouse)) {
    return std::nullopt;
  }
  return Point2{mouse.GetFloat(host::BFM_INPUT_X), mouse.GetFloat(host::BFM_INPUT_Y)};
}

// After the drag, since Escape takes it back only then.
void TellMovedPictureLater(const host::BaseObject& object, Point2 shift) {
  // The job runs later, when the object may be gone. It therefore keeps a link and not the
  // address, and does nothing if the link no longer finds a projector.
  PostMainThreadJob([link = host::BaseLink(&object), shift] {
    const host::BaseList2D* projector = link.GetLink(host::GetActiveDocument(), kProjectorObject);
    if (projector == nullptr) return;
    TellMovedPicture(static_cast<const host::BaseObject&>(*projector), shift);
  });
}

// The first call only notes where the drag starts.
void FollowPointer(const ViewedProjector& projector, Handle handle, std::optional<Point2> pointer) {
  // A mouse that cannot be read skips the step and leaves a running drag as it was.
  if (!pointer) return;
  if (!projector.state.IsDragging(handle)) {
    // Only the width, shift and bank handles come here, and BeginPictureDrag has a case for each
    // of them. Another handle would leave the grab empty, which StepDrag below dereferences.
    SetGrab(projector.state, {handle, *pointer, ReadRigRequest(projector.data),
                              BeginPictureDrag(projector, handle)});
  }
  StepDrag(projector, *pointer, IsShiftHeld());
}

}  // namespace

std::optional<Handle> DetectProjectorHandle(const ViewedProjector& projector,
                                            const host::BaseDraw& view, Point2 pointer,
                                            std::int32_t qualifier) {
  const bool control = (qualifier & host::QCTRL) != 0;
  const std::optional<Handle> handle = FindHandleAt(projector, view, pointer, control);
  // Without a click this is a mere query, and neither the hold nor the grab changes.
  if (!handle || (qualifier & host::QCLICK) == 0) return handle;
  Press(projector, view, *handle, pointer, control);
  return handle;
}

void GrabHandle(const ViewedProjector& projector, const host::BaseDraw& view, Handle handle,
                Point2 pointer, const MoveOptions& options) {
  SetGrab(projector.state, {handle, pointer, ReadRigRequest(projector.data),
                            BeginDrag(projector, view, handle, pointer, options)});
}

bool MoveProjectorHandle(const ViewedProjector& projector, const host::BaseDraw& view,
                         Handle handle, Point2 pointer, std::int32_t qualifier) {
  if (!projector.state.IsDragging(handle)) GrabHandle(projector, view, handle, pointer);
  // The host's own move would turn the bank through SetHandle.
  if (!projector.state.grab) return handle == Handle::kBankDrag;
  StepDrag(projector, pointer, (qualifier & host::QSHIFT) != 0);
  AnnounceChange(projector.object);
  return true;
}

void SetProjectorHandle(const ViewedProjector& projector, Handle handle,
                        const host::Vector& position) {
  // Relies on the body handle having the lowest value and the gauge's resize handle the highest; a
  // handle added outside that range would be ignored.
  if (handle < kBodyHandle || handle > Handle::kGaugeResize) return;
  projector.hold.mode = HoldModeFor(projector.data, handle);
  switch (handle) {
    case kBodyHandle:
      return;
    case Handle::kTarget:
      SlideTarget(projector, position);
      break;
    case Handle::kWidthDrag:
      // This handle runs along a line, so its x stands in for the pointer. Only differences count:
      // a first x of 40 and a later one of 55 make a movement of 15.
      FollowPointer(projector, handle, Point2{position.x, 0});
      break;
    case Handle::kShiftDrag:
    case Handle::kBankDrag:
      FollowPointer(projector, handle, MousePosition());
      break;
    default:
      break;
  }
  AnnounceChange(projector.object);
}

void ReleaseGrab(host::BaseObject& object, ViewState& state) {
  // Stands before the early return, so it is cleared even when nothing is grabbed.
  state.shift_drag_start.reset();
  if (!state.grab) return;
  // The drag ends while the grab is still whole, since the handle and the starting shift are read
  // from it below. Only then may it be cleared.
  state.grab->drag->End();
  // A shift drag moves the picture on purpose, so only the other drags pass on the shift they
  // started with.
  if (state.grab->handle != Handle::kShiftDrag) {
    TellMovedPictureLater(object, state.grab->rig.shift);
  }
  state.grab.reset();
  AutoRenameProjector(object, Renaming::kOnlyWhenRemembered);
}

bool IsShiftHeld() {
  host::BaseContainer keyboard;
  return host::GetInputState(host::BFM_INPUT_KEYBOARD, 0, keyboard) &&
         (keyboard.GetInt32(host::BFM_INPUT_QUALIFIER) & host::QSHIFT) != 0;
}

}  // namespace kavel
