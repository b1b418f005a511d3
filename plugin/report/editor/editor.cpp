/*
 * Paints the report editor and turns pointer input into scrolling, text selection and commands. A
 * paint leaves its scale, view height, fonts and hit regions in the ReportEditor, and the input
 * functions read them back, so input finds nothing to hit until a sheet has been painted. A press
 * either runs a command at once or leaves a drag in `editor.drag`, which DragReportEditor follows
 * until EndEditorDrag clears it. The scroll offsets set here go through ScrollTo, which keeps them
 * in range.
 */
#include "plugin/report/editor/editor.h"

#include <algorithm>
#include <utility>

#include "plugin/report/editor/commands.h"
#include "plugin/report/editor/text_editing.h"
#include "plugin/report/editor/views.h"
#include "plugin/report/editor/widgets.h"

namespace kavel {
namespace {

constexpr double kWheelStep = 48;

// Uses the scale of the last paint: at scale 2, pixel 300 is unit 150.
Point2 ToUnits(const ReportEditor& editor, Point2 pixel) {
  return {pixel.x / editor.scale, pixel.y / editor.scale};
}

// Returns whether the offset changed.
bool ScrollTo(ReportEditor& editor, EditorMode view, double offset) {
  ViewScroll& scroll = editor.ScrollOf(view);
  const double before = scroll.offset;
  // std::clamp is undefined when the upper bound lies below the lower, so ScrollRange must not be
  // negative.
  scroll.offset = std::clamp(offset, 0.0, ScrollRange(scroll, editor.view_height));
  return scroll.offset != before;
}

// Returns whether the sheet had to scroll.
bool ScrollToCaret(ReportEditor& editor) {
  constexpr double kMargin = 8;
  // Without the `follows_caret` test, each paint would pull the sheet back to the caret after the
  // user had scrolled away.
  if (!editor.text_edit || !editor.text_edit->follows_caret) return false;
  const ReportBox caret = editor.text_edit->caret_box.Inset(0, -kMargin);
  const double from_top = caret.y - kTopBarHeight;
  const double past_bottom = caret.Bottom() - kTopBarHeight - editor.view_height;
  // Negative for a caret above the view, positive for one below, zero inside. With a view height
  // of 400, a padded caret bottom at 464 gives 464 - 44 - 400 = 20, so the sheet moves up by 20.
  const double step = from_top < 0 ? from_top : std::max(past_bottom, 0.0);
  return ScrollTo(editor, EditorMode::kEdit, editor.edit_scroll.offset + step);
}

// Maps the thumb's place on its track to an offset. With a travel of 200, a range of 600 and a
// grab of 10, y = 104 gives a share of (104 - 10 - 44) / 200 = 0.25 and an offset of 150.
bool DragThumb(ReportEditor& editor, const ScrollbarDrag& drag, double y) {
  const ViewScroll& scroll = editor.ScrollOf(drag.view);
  const double share = (y - drag.grab - kTopBarHeight) / ThumbOf(scroll, editor.view_height).travel;
  return ScrollTo(editor, drag.view, share * ScrollRange(scroll, editor.view_height));
}

// A press beside the thumb first centres it under the pointer.
void PressScrollbar(ReportEditor& editor, EditorMode view, double y) {
  const auto thumb = [&] { return ThumbOf(editor.ScrollOf(view), editor.view_height); };
  // Computed anew at each call, because centring moves the thumb; near the ends of the track
  // clamping keeps it off centre, and the stored grab must hold the real distance.
  const auto grab = [&] { return y - kTopBarHeight - thumb().position; };
  if (grab() < 0 || grab() >= thumb().length) DragThumb(editor, {view, thumb().length / 2}, y);
  editor.drag = ScrollbarDrag{view, grab()};
}

}  // namespace

void AttachReportEditor(ReportEditor& editor, Report* report, const ReportScene* scene,
                        const ReportRender* render_store, ReportEditorListener* listener) {
  editor.report = report;
  editor.scene = scene;
  editor.render_store = render_store;
  editor.listener = listener;
  EndTextEdit(editor);
}

void DropPageImages(ReportEditor& editor) {
  editor.page_cache.images.clear();
  editor.page_cache.stale = true;
}

void DrawReportEditor(ReportEditor& editor, ReportCanvas& canvas, double width, double height,
                      double scale) {
  editor.fonts = &canvas.Fonts();
  editor.scale = scale;
  editor.regions.clear();
  EditorPaint paint(editor, canvas);
  const ReportBox area = {0, 0, width / scale, height / scale};
  paint.Fill(editor.palette.background, area);
  // The regions are already cleared, so clicks on an editor without a report or scene hit nothing.
  if (editor.report == nullptr || editor.scene == nullptr) return;

  editor.view_height = std::max(area.h - kTopBarHeight, 0.0);
  const ReportBox view = {0, kTopBarHeight, area.w, editor.view_height};
  // The height or content may have changed since the offset was last clamped, so the same offset
  // is clamped again.
  ScrollTo(editor, editor.mode, editor.ScrollOf(editor.mode).offset);
  if (editor.mode == EditorMode::kPages) {
    DrawPagesView(paint, view);
  } else {
    DrawEditView(paint, view);
    // Only a drawn sheet tells where the caret stands and how far it can scroll.
    if (ScrollToCaret(editor)) {
      // The first pass recorded regions at the old offset; left in, they would answer clicks in
      // the wrong places.
      editor.regions.clear();
      DrawEditView(paint, view);
    }
  }
  // Drawn after the view, to lie over sheet content scrolled under the bar; the tooltip comes
  // last, above both.
  DrawEditorTopBar(paint, area.w);
  DrawEditorTooltip(paint, area);
}

bool UpdateEditorHover(ReportEditor& editor, std::optional<Point2> pixel) {
  editor.pointer = pixel ? std::optional(ToUnits(editor, *pixel)) : std::nullopt;
  const EditorHitRegion* button =
      pixel ? EnabledButtonAt(editor.regions, *editor.pointer) : nullptr;
  const auto hovered = button != nullptr ? std::optional(button->command) : std::nullopt;
  // std::exchange yields the previous command, so moving within one button asks for no repaint.
  return std::exchange(editor.hovered, hovered) != hovered;
}

bool ScrollReportEditor(ReportEditor& editor, double notches) {
  if (editor.text_edit) editor.text_edit->follows_caret = false;
  return ScrollTo(editor, editor.mode, editor.ScrollOf(editor.mode).offset - notches * kWheelStep);
}

bool HandleReportEditorClick(ReportEditor& editor, bool double_click, Point2 pixel, bool extend) {
  const Point2 point = ToUnits(editor, pixel);
  const EditorHitRegion* hit = RegionAt(editor.regions, point);
  // Runs before the early return below, so a press on empty space or a disabled control also ends
  // the edit.
  if (editor.text_edit && (hit == nullptr || hit->field != editor.text_edit->target)) {
    EndTextEdit(editor);
  }
  if (hit == nullptr || hit->disabled) return false;

  const EditorHitRegion region = *hit;  // a listener may paint, which replaces the regions
  switch (region.kind) {
    case EditorRegionKind::kTextField:
      // An edit still open here belongs to the pressed field. Extending into another field
      // therefore starts a new edit instead.
      if (extend && editor.text_edit) {
        ExtendSelection(editor, point);
      } else {
        if (!editor.text_edit) BeginTextEdit(editor, region);
        PlaceCaret(editor, point, double_click);
      }
      editor.drag = SelectionDrag();
      return true;
    case EditorRegionKind::kEditScrollbar:
      PressScrollbar(editor, EditorMode::kEdit, point.y);
      return true;
    case EditorRegionKind::kPagesScrollbar:
      PressScrollbar(editor, EditorMode::kPages, point.y);
      return true;
    case EditorRegionKind::kDropdown:
      ShowEditorPopupMenu(editor, region.command);
      return false;
    default:
      RunEditorCommand(editor, region.command);
      return false;
  }
}

bool DragReportEditor(ReportEditor& editor, Point2 pixel) {
  const Point2 point = ToUnits(editor, pixel);
  if (const auto* drag = std::get_if<ScrollbarDrag>(&editor.drag)) {
    return DragThumb(editor, *drag, point.y);
  }
  return std::holds_alternative<SelectionDrag>(editor.drag) && ExtendSelection(editor, point);
}

void EndEditorDrag(ReportEditor& editor) {
  // Empty braces select std::monostate, after which DragReportEditor returns false.
  editor.drag = {};
}

std::optional<Point2> FindRegionPointByName(const ReportEditor& editor, std::string_view name,
                                            int index) {
  const std::optional<Point2> point = FindRegionPoint(editor.regions, name, index);
  if (!point) return std::nullopt;
  return Point2{point->x * editor.scale, point->y * editor.scale};
}

}  // namespace kavel
