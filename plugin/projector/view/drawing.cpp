/*
 * Draws a projector into one view, once for each pass. The object pass shows the light, the bank
 * dial and the dock panel; another pass puts the handles and the dock's tools on top. In the
 * active view the object pass first resets what the last redraw left in the view state, then fills
 * it again with the gauge, the dock's view and the seat. Each part sets the matrix for its own
 * space before it draws, and DrawProjector clears it at the end.
 */
#include "plugin/projector/view/drawing.h"

#include <optional>

#include "plugin/base/luma_map_switch.h"
#include "plugin/projector/optics/viewport_gauge.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/beam_drawing.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/dock_drawing.h"
#include "plugin/projector/view/gauge_drawing.h"
#include "plugin/projector/view/handles.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

constexpr host::Vector kDialColour = {0.2, 0.7, 1.0};
constexpr int kDialSegments = 48;
constexpr std::int32_t kInFrontOfEverything = -1000;

struct Pass {
  host::BaseDraw& view;
  bool in_active_view = false;  // only that one shows the dock and the gauge
  // Empty when nothing is held. HoldMode::kNone cannot say that, because it is the body handle.
  std::optional<Handle> held;   // by the pointer
};

// Lays out the gauge and leaves it in the view state. Without a safe frame it stops early, and the
// gauge stays invalid as the pass began.
void DrawGauge(const ViewedProjector& projector, host::BaseDraw& view, const LensRange& range) {
  ViewState& state = projector.state;
  const std::optional<host::ViewFrame> frame = view.GetSafeFrame();
  if (!frame) return;
  // The lenses' ranges depend on the width, so the axis would slide away under the pointer.
  const RatioSpan held_axis = state.IsDragging(Handle::kRatioDrag)
                                  ? RatioSpan{state.gauge.axis_min, state.gauge.axis_max}
                                  : RatioSpan();
  state.gauge = LayoutTrGauge(range.candidates,
                              {.frame = {frame->left, frame->top, frame->right, frame->bottom},
                               .tr = FlooredThrowRatio(projector.data),
                               .editable = ViewportTrEditable(projector.data),
                               .custom_range = held_axis});
  state.gauge_view = &view;
  if (state.gauge.valid) DrawTrGauge(view, state.gauge, Get(projector.data, PROJECTOR_LENS));
}

void DrawLight(const ViewedProjector& projector, const Pass& pass) {
  const host::BaseObject& object = projector.object;
  const host::BaseContainer& data = projector.data;
  const ProjectorSettings* record = projector.cache.Current();
  const BeamModel beam = ReadBeamModel(projector, record);
  // The picture and the screen are tested separately because they can differ in size. This comes
  // before the first drawing call, so a beam with broken numbers shows nothing at all, not even
  // its aim line.
  if (!IsFinite(beam.frame) || !IsFinite(beam.Picture()) || !IsFinite(beam.Screen())) return;

  const host::BaseDocument& document = pass.view.GetDocument();
  // In a view that shows the luma map the beam is drawn without its glow, even if the projector
  // throws light.
  const bool glows = ThrowsLight(&object) && !IsLumaMapShownInView(&document, &pass.view);
  const BeamDrawing drawing = {pass.view, object, record, beam, glows};
  // From here on points are in beam space, with the lens at the origin.
  pass.view.SetMatrix_Matrix(&object, beam.frame);
  if (const auto target = AimedTarget(projector.hold, object)) DrawAimLine(drawing, *target);
  if (Get(data, DISPLAY_SCREEN)) DrawScreen(drawing);

  const bool shows_beam = Get(data, DISPLAY_BEAM);
  const bool shows_range = Get(data, DISPLAY_THROW_RANGE);
  // Saves the search through the lenses when nothing below would use it.
  if (!shows_beam && !shows_range) return;
  const LensRange range = ReadLensRange(data, record);
  if (shows_beam && range.covered) DrawBeam(drawing, range);
  if (shows_range && range.covered) DrawRangeFrames(drawing, range);
  // Does not ask for `covered`: when no lens gives the ratio, the beam and its range vanish but
  // the gauge remains. The document has at most one active object, so several selected projectors
  // do not draw their gauges over each other.
  if (shows_range && pass.in_active_view && !range.candidates.empty() &&
      object.GetBit(host::BIT_ACTIVE) && document.GetActiveObject() == &object) {
    DrawGauge(projector, pass.view, range);
  }
}

// The dial's points are in the space of the object, not of the beam, hence the object's own matrix
// here.
void DrawBankDial(const ViewedProjector& projector, const Pass& pass) {
  const std::optional<BankDial> dial = LensAxisFrame(projector, projector.cache.Current());
  const host::Matrix world = projector.object.GetMg();
  if (!dial || !IsFinite(world)) return;
  host::BaseDraw& view = pass.view;
  view.SetMatrix_Matrix(&projector.object, world);
  view.SetPen(pass.held == Handle::kBankDrag ? host::GetViewColor(host::VIEWCOLOR_HIGHLIGHT)
                                             : kDialColour);
  DrawCircle(view, dial->frame, dial->radius, kDialSegments);
  // The dial usually lies on a wall, which must not hide its hand.
  view.SetDepth(false);
  view.LineZOffset(kInFrontOfEverything);
  view.DrawLine(dial->frame.off, dial->handle);
  // The view is shared with whatever is drawn next, so both settings are put back.
  view.LineZOffset(0);
  view.SetDepth(true);
}

void DrawHandles(const ViewedProjector& projector, const Pass& pass) {
  host::BaseDraw& view = pass.view;
  const HandleIcons icons = HudHandleAnchors(projector, projector.cache.Current(), view);
  if (icons.body) {
    view.SetMatrix_Matrix(&projector.object, projector.object.GetMg());
    view.SetPen(host::GetViewColor(pass.held == kBodyHandle ? host::VIEWCOLOR_HIGHLIGHT
                                                            : host::VIEWCOLOR_HANDLE));
    // The body's handle is a point in the object's space, whereas the icons below are placed in
    // pixels. That is why the matrix changes in between.
    view.DrawHandle(-GetBasePivot(projector.hold, projector.object));
  }
  view.SetMatrix_Screen();
  for (const SceneIcon& each : kSceneIcons) {
    // The table names the member of `anchors` that belongs to each icon. An empty anchor means
    // that the icon is not shown now.
    const HudAnchor& anchor = icons.anchors.*each.anchor;
    // Only the banking icon turns.
    const double angle = each.handle == Handle::kBankDrag ? icons.bank_angle : 0;
    if (anchor) DrawHudIcon(view, each.icon, *anchor, PrefsIconSize(), angle);
  }
}

}  // namespace

host::DrawResult DrawProjector(const ViewedProjector& projector, host::DrawPass draw_pass,
                               host::BaseDraw& view) {
  const std::optional<Grab>& grab = projector.state.grab;
  const Pass pass = {.view = view,
                     .in_active_view = view.GetDocument().GetActiveBaseDraw() == &view,
                     .held = grab ? std::optional(grab->handle) : std::nullopt};
  // Limited to the object pass, since a reset in the handle pass would wipe out what was just laid
  // out, and to the active view, since other views must not disturb its state. It stands before
  // the test for visibility, so that a projector that is no longer shown also gives up its gauge
  // and dock.
  if (draw_pass == host::DrawPass::kObject && pass.in_active_view) {
    // Neither takes a press unless it is drawn again.
    projector.state.gauge.valid = false;
    projector.state.dock_view = nullptr;
    // Also needed for a projector that is skipped below: a seat left marked as fresh would be
    // taken for current in the next redraw.
    TakeDockSeat(projector.object, projector.state);
  }
  if (!IsProjectorActive(&projector.object) || !IsShownInViews(projector.object)) {
    return host::DrawResult::kSkip;
  }

  const bool docked = pass.in_active_view && Get(projector.data, DISPLAY_HUD);
  if (draw_pass == host::DrawPass::kObject) {
    DrawLight(projector, pass);
    DrawBankDial(projector, pass);
    // After the light, so that the panel lies over the scene.
    if (docked) DrawDockPanel(view, projector);
  } else {
    DrawHandles(projector, pass);
    if (docked) DrawDockHandles(view, projector, pass.held);
  }
  // The parts above leave the view in screen space or in an object's space. The skip above needs
  // no such reset, as no matrix was set by then.
  view.SetMatrix_Matrix(nullptr, {});
  return host::DrawResult::kOk;
}

}  // namespace kavel
