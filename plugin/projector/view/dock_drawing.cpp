/*
 * Draws one projector's dock panel in pixels, in two passes. DrawDockPanel lays out the cell from
 * the seat in the view state, draws the whole panel and notes there which view and scale it used.
 * DrawDockHandles lays out the same cell again, so its second drawing of the lens shift falls
 * exactly on the first. The seat must have been taken before either runs. A lens without a shift
 * region gets a circle in the first pass and nothing in the second.
 */
#include "plugin/projector/view/dock_drawing.h"

#include <span>
#include <string>

#include "engine/base/text.h"
#include "engine/display/automatic_names.h"
#include "engine/placement/rig_fit.h"
#include "engine/placement/stack_fit.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

constexpr host::Vector kLimitColour = {1.0, 0.8, 0.0};
constexpr host::Vector kOneMachineColour = {0.78, 0.78, 0.78};  // its limit, in a stack
constexpr host::Vector kUnshiftedColour = {0.3, 0.3, 0.3};
constexpr host::Vector kPictureColour = {1.0, 0.4, 0.7};
constexpr host::Vector kDraggedPictureColour = {1.0, 0.6, 0.1};
constexpr host::Vector kHeldToolBackground = {44 / 255.0, 60 / 255.0, 78 / 255.0};
constexpr host::Vector kHeldToolTint = {87 / 255.0, 165 / 255.0, 234 / 255.0};
constexpr int kStandInSegments = 16;

// A negative amount shrinks the box.
ScreenBox Grown(const ScreenBox& box, double by) {
  return {box.x0 - by, box.y0 - by, box.x1 + by, box.y1 + by};
}

// Takes as many edges as there are corners, the last one leading back to the first, so the outline
// need not repeat its starting point. Corners are in the inset's units until ToScreen.
void DrawRegionEdges(host::BaseDraw& view, std::span<const Point2> outline,
                     const ShiftInset& inset) {
  for (std::size_t i = 0; i < outline.size(); ++i) {
    DrawSegment(view, inset.ToScreen(outline[i]), inset.ToScreen(NextCorner(outline, i)));
  }
}

void DrawShiftRegion(host::BaseDraw& view, const host::BaseContainer& data,
                     const RecordCache& cache, const ShiftInset& inset) {
  const std::vector<Point2> offsets =
      TileOffsets(ReadRigSettings(data, cache.Current()).Grid(), FlooredWidth(data));
  const std::vector<Polygon> rig_limits = RigShiftLimitOutlines(cache.shift_region, offsets);
  // The limit colour goes to the limit that counts. For a single machine that is the lens's own
  // region; once the rig has limits of its own, the region steps back to grey and the rig's
  // outlines are drawn over it.
  view.SetPen(rig_limits.empty() ? kLimitColour : kOneMachineColour);
  DrawRegionEdges(view, cache.shift_region.polygon, inset);
  if (rig_limits.empty()) return;
  view.SetPen(kLimitColour);
  for (const Polygon& limit : rig_limits) DrawRegionEdges(view, limit, inset);
}

void DrawShiftInsetImage(host::BaseDraw& view, const ShiftInset& inset, Point2 shift,
                         bool dragged) {
  view.SetPen(kUnshiftedColour);
  // One pixel smaller than the picture without shift, so that both outlines stay visible when the
  // stored shift is zero.
  DrawBoxOutline(view, Grown(inset.PictureAt({}), -1));
  view.SetPen(dragged ? kDraggedPictureColour : kPictureColour);
  DrawBoxOutline(view, inset.PictureAt(shift));
}

void DrawInset(host::BaseDraw& view, const ViewedProjector& projector, const ShiftInset& inset) {
  // A shift can be dragged in two ways, which leave their marks in different places: one in the
  // view state, the other in the projector's hold.
  const bool dragged =
      projector.state.shift_drag_start || projector.hold.mode == HoldMode::kShiftDrag;
  DrawShiftRegion(view, projector.data, projector.cache, inset);
  DrawShiftInsetImage(view, inset, StoredShift(projector.data), dragged);
}

// The cell must have an inset. The backdrop goes first because it would cover the rest.
void DrawInsetPanel(host::BaseDraw& view, const ViewedProjector& projector, const DockCell& cell) {
  DrawPanelBackdrop(view, cell.Backdrop());
  DrawInset(view, projector, *cell.inset);
  if (cell.HasName()) DrawPanelOutline(view, cell.Backdrop());
}

// For a lens whose shift region is unknown.
void DrawStandInPanel(host::BaseDraw& view, const ViewedProjector& projector,
                      const DockCell& cell) {
  const Point2 centre = cell.panel.centre;
  DrawPanelBackdrop(view, cell.Backdrop());
  view.SetPen(kLimitColour);
  DrawCircle(view, {.off = {centre.x, centre.y, 0}}, cell.Radius(), kStandInSegments);

  // An inset made by hand, so that PictureAt can serve here too. With offset and centre both in
  // the panel's middle, a zero shift is drawn there. The scale makes the picture as wide as the
  // panel's size: at 100 pixels, a 16:9 picture reaches about 57 from the centre, inside the
  // circle of 65.
  const ShiftInset inset = {
      .scale = cell.panel.size,
      .offset = centre,
      .centre = centre,
      .aspect = MatrixSizeOf(projector.data, projector.cache.Current()).Aspect()};
  view.SetPen(kPictureColour);
  DrawBoxOutline(view, inset.PictureAt(StoredShift(projector.data)));
}

void DrawToolbar(host::BaseDraw& view, const InsetToolbar& toolbar, std::optional<Handle> held) {
  // Has to be a named object: it lasts until the function ends, and a temporary would be gone
  // before the first tile.
  const Unlit unlit(view);
  DrawTile(view, IcSolidTile(), toolbar.Row());
  for (std::int32_t slot = 0; slot < kInsetToolCount; ++slot) {
    const InsetTool& tool = kInsetTools[static_cast<std::size_t>(slot)];
    // The slot picks both the tool and its box, so the order of kInsetTools is the order on the
    // screen.
    const ScreenBox box = toolbar.IconBox(slot);
    // Drawn before the icon, which it would otherwise hide, and 2 pixels larger on each side. With
    // nothing held, the empty optional equals no handle.
    if (held == tool.handle) DrawFilledRect(view, Grown(box, 2), kHeldToolBackground);
    DrawTintedIcon(view, tool.icon, box, held == tool.handle ? kHeldToolTint : host::Vector(1));
  }
}

// The band is narrow and shows a name's end, so the lens of an automatic name is left out.
host::String BandName(const ViewedProjector& projector) {
  const std::string automatic = Get(projector.data, PROJECTOR_AUTO_NAME).Utf8();
  // What follows the head of the automatic name is taken to be the lens. It is removed wherever it
  // occurs in the object's current name: if the head is "P1" and the rest " L2", then "P1 L2 left"
  // becomes "P1 left". A name without that text stays whole.
  const std::string lens = automatic.substr(SplitAutoName(automatic).head.size());
  return ReplaceAll(projector.object.GetName().Utf8(), lens, "");
}

}  // namespace

void DrawDockPanel(host::BaseDraw& view, const ViewedProjector& projector) {
  ViewState& state = projector.state;
  const DockCell cell = LayOutDockCell(projector.data, projector.cache, view, state.seat);
  // DrawProjector clears this at the start of the pass, so it is set only while the panel is
  // really on show.
  state.dock_view = &view;
  view.SetMatrix_Screen();
  if (cell.inset) {
    state.shift_pixels_per_unit = cell.inset->scale;
    DrawInsetPanel(view, projector, cell);
  } else {
    DrawStandInPanel(view, projector, cell);
  }
  if (cell.HasName()) {
    DrawTextLabel(view, state.name_band, BandName(projector), cell.NameBand());
  }
  // The dock has a single grip, so only its first panel draws it.
  if (cell.panel.index == 0) DrawResizeGrip(view, cell.HudPanelCorner());
}

void DrawDockHandles(host::BaseDraw& view, const ViewedProjector& projector,
                     std::optional<Handle> held) {
  // Laid out anew rather than kept from the object pass, so it rests on the seat being unchanged
  // between the two.
  const DockCell cell = LayOutDockCell(projector.data, projector.cache, view, projector.state.seat);
  if (!cell.inset) return;
  view.SetMatrix_Screen();
  DrawInset(view, projector, *cell.inset);
  if (cell.HasToolbar()) DrawToolbar(view, cell.Toolbar(true), held);
}

}  // namespace kavel
