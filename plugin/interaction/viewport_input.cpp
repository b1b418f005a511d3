#include "plugin/interaction/viewport_input.h"

#include <utility>

#include "host/loop/events.h"
#include "plugin/base/undo_step.h"
#include "plugin/interaction/pointer_state.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

constexpr double kDoubleClickMs = 400;
// The host sets this qualifier bit with the second press of a double click.
constexpr std::int32_t kDoubleClickQualifier = 1 << 15;

constexpr PlacedOverlay kHud = {PrefsHudPlacement, StoreHudPlacement, HudBlockRectFor};
constexpr PlacedOverlay kLegend = {PrefsLegendPlacement, StoreLegendPlacement, LumaLegendLayout};

struct TouchedOverlay {
  PlacedOverlay overlay;
  OverlayHit hit;
};

std::optional<TouchedOverlay> OverlayAt(const LumaMapOverlay& luma_map, const host::BaseDraw& view,
                                        Pixel at) {
  const OverlayHit on_legend = LumaLegendHitTest(luma_map, &view, at.x, at.y);
  if (on_legend != OverlayHit::kNone) return TouchedOverlay{kLegend, on_legend};
  const OverlayHit on_hud = HitTestGeneratorHud(view.GetDocument(), view, at.x, at.y);
  if (on_hud != OverlayHit::kNone) return TouchedOverlay{kHud, on_hud};
  return std::nullopt;
}

void ResetShiftUndoably(host::BaseDocument& document, host::BaseObject& projector) {
  UndoStep step(document);
  step.Change(projector);
  ResetLensShift(&projector);
  host::EventAdd();
}

bool PressProjector(const DragStart& press, bool ctrl) {
  const host::BaseDocument& document = press.view.GetDocument();
  if (document.GetActiveTool() != host::kMoveTool) return false;
  const Pixel at = PixelUnder(press.pointer);
  host::BaseObject* projector = PickGeneratorAt(document, press.view, at.x, at.y);
  return projector != nullptr && GeneratorHandleDrag(press, *projector, ctrl);
}

}  // namespace

bool ViewportInput::MouseInput(host::BaseDraw& view, host::EditorWindow& window,
                               const host::BaseContainer& message) {
  if (message.GetInt32(host::BFM_INPUT_CHANNEL) != host::BFM_INPUT_MOUSELEFT ||
      message.GetInt32(host::BFM_INPUT_VALUE, 1) == 0) {
    return false;
  }
  const DragStart press = {
      view, window, {message.GetFloat(host::BFM_INPUT_X), message.GetFloat(host::BFM_INPUT_Y)}};
  const std::int32_t qualifier = message.GetInt32(host::BFM_INPUT_QUALIFIER);

  if ((qualifier & host::QCTRL) != 0) {
    const std::optional<TouchedOverlay> touched =
        OverlayAt(luma_map_, view, PixelUnder(press.pointer));
    return touched ? OverlayDrag(press, touched->overlay, touched->hit)
                   : PressProjector(press, true);
  }
  const bool double_click =
      message.GetBool(host::BFM_INPUT_DOUBLECLICK) || (qualifier & kDoubleClickQualifier) != 0;
  if (PressShiftHandle(press, double_click)) return true;
  return (qualifier & host::QSHIFT) != 0 && PressProjector(press, false);
}

bool ViewportInput::PressShiftHandle(const DragStart& press, bool double_click) {
  host::BaseDocument& document = press.view.GetDocument();
  const Pixel at = PixelUnder(press.pointer);
  host::BaseObject* projector = FindGeneratorAtHandle(document, press.view, at.x, at.y);
  if (projector == nullptr) return false;

  const host::BaseLink link(projector);
  const std::optional<Click> last = std::exchange(last_click_, std::nullopt);
  if (double_click || (last && last->projector == link &&
                       host::GeGetMilliSeconds() - last->milliseconds < kDoubleClickMs)) {
    ResetShiftUndoably(document, *projector);
    return true;
  }
  const ShiftDragResult result = LensShiftDrag(press, *projector);
  if (result == ShiftDragResult::kUnchanged) last_click_ = Click{link, host::GeGetMilliSeconds()};
  return result != ShiftDragResult::kDeclined;
}

std::optional<host::ViewCursor> ViewportInput::CursorAt(const host::BaseDraw& view,
                                                        Point2 pointer) const {
  const Pixel at = PixelUnder(pointer);
  if ((HeldQualifier() & host::QCTRL) != 0) {
    if (const std::optional<TouchedOverlay> touched = OverlayAt(luma_map_, view, at)) {
      return touched->hit == OverlayHit::kGrip ? host::CURSOR_TWO_WAY_ARROW : host::CURSOR_MOVE;
    }
  }
  if (FindGeneratorAtHandle(view.GetDocument(), view, at.x, at.y) == nullptr) return std::nullopt;
  return host::CURSOR_MOVE;
}

}  // namespace kavel
