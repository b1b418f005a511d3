/*
 * Decides what a left press in a view does, and which cursor announces it. EffectAt turns a pixel
 * and the modifier keys into an Effect, asking the projectors' parts first, then the luma legend,
 * then the scene. MouseInput carries out the action and CursorAt takes only the cursor, so both
 * follow the same decision. Between presses, `last_click_` remembers a click on a shift handle.
 */
#include "plugin/interaction/viewport_input.h"

#include <utility>

#include "host/loop/events.h"
#include "plugin/base/undo_step.h"
#include "plugin/interaction/pointer_state.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// Counted from the end of the first click's drag to the next press.
constexpr double kDoubleClickMs = 400;
// The host sets this qualifier bit with the second press of a double click.
constexpr std::int32_t kDoubleClickQualifier = 1 << 15;

constexpr PlacedOverlay kHud = {PrefsHudPlacement, StoreHudPlacement, HudBlockRectFor};
constexpr PlacedOverlay kLegend = {PrefsLegendPlacement, StoreLegendPlacement, LumaLegendLayout};

enum class Action { kLeaveToHost, kNothing, kSelect, kShiftLens, kPlaceOverlay, kMoveProjector };

// What a press does.
struct Effect {
  // A default Effect swallows the press under a normal cursor. Panels rely on this to keep a press
  // from reaching what lies behind them.
  Action action = Action::kNothing;
  std::optional<host::ViewCursor> cursor = host::CURSOR_NORMAL;  // nullopt leaves it to the host
  host::BaseObject* projector = nullptr;
  const PlacedOverlay* overlay = nullptr;
  OverlayHit hit = OverlayHit::kNone;
};

Effect PlaceOverlay(const PlacedOverlay& overlay, OverlayHit hit) {
  return {.action = Action::kPlaceOverlay,
          .cursor = hit == OverlayHit::kGrip ? host::CURSOR_TWO_WAY_ARROW : host::CURSOR_MOVE,
          .overlay = &overlay,
          .hit = hit};
}

// Leaves the press to the host's own selecting and moving, and to the projectors' handles.
Effect LeaveToHost(std::optional<Handle> handle = std::nullopt) {
  // The host handles these presses too, but for the two gauge handles the cursor is still chosen
  // here.
  Effect effect = {.action = Action::kLeaveToHost, .cursor = std::nullopt};
  if (handle == Handle::kGaugeDrag) effect.cursor = host::CURSOR_MOVE;
  if (handle == Handle::kGaugeResize) effect.cursor = host::CURSOR_TWO_WAY_ARROW;
  return effect;
}

Effect EffectOnScene(const host::BaseDraw& view, Pixel at, std::int32_t qualifier) {
  const host::BaseDocument& document = view.GetDocument();
  // Moving a projector takes Shift or Ctrl together with the Move tool. Picking comes last, once
  // both are certain.
  if ((qualifier & (host::QSHIFT | host::QCTRL)) == 0 ||
      document.GetActiveTool() != host::kMoveTool) {
    return LeaveToHost();
  }
  host::BaseObject* projector = PickGeneratorAt(document, view, at.x, at.y);
  if (projector == nullptr) return LeaveToHost();
  return {.action = Action::kMoveProjector, .cursor = std::nullopt, .projector = projector};
}

Effect EffectOnPart(const TouchedPart& touched, const host::BaseDraw& view, Pixel at,
                    std::int32_t qualifier) {
  const auto& [projector, part, handle] = touched;
  const bool on_dock = part == ProjectorPart::kDock || part == ProjectorPart::kDockGrip;
  // The order of the tests in this function matters. Ctrl on the dock comes first, so the overlay
  // can be placed whatever the tool or the selection.
  if (on_dock && (qualifier & host::QCTRL) != 0) {
    return PlaceOverlay(kHud,
                        part == ProjectorPart::kDockGrip ? OverlayHit::kGrip : OverlayHit::kBox);
  }
  // Ahead of the tests for tool and selection, so the lens can be shifted while the meter is
  // active or the projector is not selected.
  if (handle == Handle::kShiftDrag) {
    return {.action = Action::kShiftLens, .cursor = host::CURSOR_MOVE, .projector = projector};
  }
  const bool on_panel = on_dock || part == ProjectorPart::kGauge;
  // The meter reads the surface behind an icon, but not the one behind a panel.
  if (view.GetDocument().GetActiveTool() == kLuxMeterTool) {
    return on_panel ? Effect() : LeaveToHost();
  }
  // On an inactive projector, a press on a handle or outside the panels only selects it. A panel
  // spot without a handle falls through and is swallowed below.
  if (!projector->GetBit(host::BIT_ACTIVE) && (handle || !on_panel)) {
    return {.action = Action::kSelect, .projector = projector};
  }
  if (!handle) return {};
  // The lens point can also start a move of the projector. With no modifier, or with another tool,
  // EffectOnScene hands the press to the host.
  return part == ProjectorPart::kLensPoint ? EffectOnScene(view, at, qualifier)
                                           : LeaveToHost(handle);
}

Effect EffectAt(const LumaMapOverlay& luma_map, const host::BaseDraw& view, Pixel at,
                std::int32_t qualifier) {
  const bool ctrl = (qualifier & host::QCTRL) != 0;
  // The host draws the objects over the luma map.
  if (const auto touched = FindTouchedPart(view, PixelAt(at.x, at.y), ctrl)) {
    return EffectOnPart(*touched, view, at, qualifier);
  }
  const OverlayHit hit = LumaLegendHitTest(luma_map, &view, at.x, at.y);
  if (hit == OverlayHit::kNone) return EffectOnScene(view, at, qualifier);
  // Without Ctrl the legend still swallows the press, so nothing behind it is selected by
  // accident.
  return ctrl ? PlaceOverlay(kLegend, hit) : Effect();
}

void ResetShiftUndoably(host::BaseDocument& document, host::BaseObject& projector) {
  UndoStep step(document);
  // The change is announced before the reset, so that the undo holds the old shift.
  step.Change(projector);
  ResetLensShift(&projector);
  host::EventAdd();
}

}  // namespace

bool ViewportInput::MouseInput(host::BaseDraw& view, host::EditorWindow& window,
                               const host::BaseContainer& message) {
  // Only a left press goes on. A value of 0 is a release, and a message without a value counts as
  // a press.
  if (message.GetInt32(host::BFM_INPUT_CHANNEL) != host::BFM_INPUT_MOUSELEFT ||
      message.GetInt32(host::BFM_INPUT_VALUE, 1) == 0) {
    return false;
  }
  const DragStart press = {
      view, window, {message.GetFloat(host::BFM_INPUT_X), message.GetFloat(host::BFM_INPUT_Y)}};
  const std::int32_t qualifier = message.GetInt32(host::BFM_INPUT_QUALIFIER);

  // The hit tests get the truncated pixel, while `press` keeps the fractions for the drags.
  const Effect effect = EffectAt(luma_map_, view, PixelUnder(press.pointer), qualifier);
  switch (effect.action) {
    case Action::kLeaveToHost:
      return false;
    case Action::kNothing:
      return true;
    case Action::kSelect:
      view.GetDocument().SetActiveObject(effect.projector);
      host::EventAdd();
      return true;
    case Action::kShiftLens:
      PressShiftHandle(
          press, *effect.projector,
          message.GetBool(host::BFM_INPUT_DOUBLECLICK) || (qualifier & kDoubleClickQualifier) != 0);
      return true;
    case Action::kPlaceOverlay:
      // The drag itself decides whether the press counts as handled.
      return OverlayDrag(press, *effect.overlay, effect.hit);
    case Action::kMoveProjector:
      return GeneratorHandleDrag(press, *effect.projector, (qualifier & host::QCTRL) != 0);
  }
  return false;
}

void ViewportInput::PressShiftHandle(const DragStart& press, host::BaseObject& projector,
                                     bool double_click) {
  // A link rather than a pointer, because the projector may be deleted before the next press.
  const host::BaseLink link(&projector);
  // Emptied at every press. After a double click resets the shift, a third quick press therefore
  // starts afresh and does not count as another double click, unless the host reports one.
  const std::optional<Click> last = std::exchange(last_click_, std::nullopt);
  if (double_click || (last && last->projector == link &&
                       host::GeGetMilliSeconds() - last->milliseconds < kDoubleClickMs)) {
    return ResetShiftUndoably(press.view.GetDocument(), projector);
  }
  const ShiftDragResult result = LensShiftDrag(press, projector);
  // Only a drag that changed nothing counts as a click. If it ends at 1000 ms, a press on the same
  // projector at 1399 ms resets the shift, and one at 1400 ms starts a new drag.
  if (result == ShiftDragResult::kUnchanged) last_click_ = Click{link, host::GeGetMilliSeconds()};
}

std::optional<host::ViewCursor> ViewportInput::CursorAt(const host::BaseDraw& view,
                                                        Point2 pointer) const {
  // No message comes with a hover, so the modifier keys are read from the keyboard, and the cursor
  // follows them as a press would.
  return EffectAt(luma_map_, view, PixelUnder(pointer), HeldQualifier()).cursor;
}

}  // namespace kavel
