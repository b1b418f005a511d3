/*
 * Paints the whole list for one draw and reports the clickable rectangles through add_hit.
 * PaintList builds a ListPainter from a copy of the canvas; Paint walks the rows downwards, then
 * adds the drop line and badge of a drag, and last the column header. Each visible row goes as a
 * Line to the group or projector routine, which places its cells with ColumnLayout and draws them
 * with DrawSymbol. Row indices passed to add_hit refer to content.rows, so they hold only while
 * that vector is unchanged.
 */
#include "plugin/manager/list_painter.h"

#include <algorithm>
#include <string>

namespace kavel {
namespace {

using host::Rect;

constexpr int kIconSize = 11;  // in digit units

// One row and its place.
struct Line {
  // A reference into content.rows, which must not change while the line is in use.
  const ManagerRow& row;
  int index = 0;
  Rect rect;
};

Rect LastPixelRow(const Rect& rect) {
  return {rect.x, rect.Bottom() - 1, rect.width, 1};
}

class ListPainter : private ListCanvas {
 public:
  ListPainter(const ListCanvas& canvas, ListContent& content)
      : ListCanvas(canvas), content_(content) {
    // Looked up once per draw. If FindRow gives nothing, no line matches and no field appears.
    if (content.rename) renamed_ = FindRow(content.rows, content.rename->Row());
  }

  void Paint() {
    if (content_.rows.empty()) DrawEmptyNote();
    DrawRows();
    if (content_.drag && content_.drag->pointer) {
      if (IsDropTarget("")) DrawDropLine();
      DrawDragBadge(*content_.drag);
    }
    // Comes last to cover the part of a row that is scrolled under the header.
    DrawColumnHeader();
  }

 private:
  bool IsDropTarget(const std::string& group) const {
    return content_.drag && content_.drag->target && content_.drag->target->group == group;
  }

  IconPlace PlaceIn(const Column& column, const Line& line) const {
    return {area, columns.Cell(column.action, line.rect).Centre(), unit(kIconSize)};
  }

  // At the left edge of `cell`, centred vertically. Returns where the text ends.
  int DrawText(const Rect& cell, std::string_view text, const Colour& colour) const {
    return UserAreaDrawText(area, {cell.x, CentredTextY(area, cell.y, cell.height)},
                            FitTextToWidth(area, text, cell.width), {colour});
  }

  void DrawCentredText(const Rect& cell, std::string_view text, const Colour& colour) const {
    const int x = cell.x + (cell.width - UserAreaTextWidth(area, text)) / 2;
    UserAreaDrawText(area, {x, CentredTextY(area, cell.y, cell.height)}, text, {colour});
  }

  void DrawEmptyNote() const {
    DrawCentredText({0, heights.header, area.GetWidth(), area.GetHeight() - heights.header},
                    "No projector in this scene.", colours.text_faint);
  }

  void DrawColumnHeader() const {
    const Rect header = {0, 0, area.GetWidth(), heights.header};
    FillRect(area, header, colours.panel_deep);
    FillRect(area, LastPixelRow(header), colours.rule);
    const Rect titles = {0, 0, header.width, header.height - 1};
    DrawText(columns.NameCell(titles), "PROJECTOR", colours.text_dim);
    for (const Column& column : kColumns) {
      DrawCentredText(columns.Cell(column.action, titles), column.title, colours.text_dim);
    }
    // Sets the three columns that are dragged apart from the switches and the colour.
    const int divider = columns.Cell(kFocusProjector, header).x - unit(1);
    FillRect(area, {divider, unit(3), 1, header.height - unit.Digit()}, colours.rule);
  }

  void DrawRows() {
    // The first row may start above the area. With a header of 16, rows of 18 and a scroll of 40,
    // rows begin at -24, -6 and 12; the first two end above 16 and are skipped, and the third is
    // drawn.
    int y = heights.header - scroll;
    for (int index = 0; index < std::ssize(content_.rows) && y < area.GetHeight(); ++index) {
      const ManagerRow& row = content_.rows[index];
      const Line line = {row, index, {0, y, columns.Width(), heights.Of(row)}};
      // Advanced before the test, so that skipped rows still take up their height.
      y = line.rect.Bottom();
      if (y <= heights.header) continue;
      row.IsGroup() ? DrawGroupRow(line) : DrawProjectorRow(line);
    }
  }

  // Returns false if the line is not being renamed.
  bool DrawRenameField(const Line& line, const Rect& name) {
    // An empty renamed_ equals no index, so this also covers the case that nothing is being
    // renamed.
    if (renamed_ != line.index) return false;
    content_.rename->DrawEditField({name.x, name.y + unit(1), name.width, name.height - unit(3)},
                                   colours);
    return true;
  }

  void DrawGroupRow(const Line& line) {
    const bool is_target = IsDropTarget(line.row.name);
    FillRect(area, line.rect, is_target ? Mix(colours.raised, kAccentBlue, 0.35) : colours.raised);
    FillRect(area, LastPixelRow(line.rect), colours.rule);
    if (is_target) UserAreaDrawRoundRectOutline(area, line.rect, kLightBlue);

    const Rect name = columns.NameCell(line.rect);
    const int arrow = unit(9);
    DrawFoldArrow({area, {columns.TreeX() - unit(2) + arrow / 2, line.rect.Centre().y}, arrow},
                  line.row.folded, colours.text_normal);
    add_hit({0, name.y, name.x, name.height}, kFoldGroup, line.index);

    if (!DrawRenameField(line, name)) DrawGroupName(line.row, name, is_target);
    add_hit(name, kSelectRow, line.index);

    for (const Column& column : kColumns) {
      // Leaves only the active and lamp columns, the ones whose switch has a group member.
      if (!column.toggle || column.toggle->group == nullptr) continue;
      const TriState state = line.row.switches.*column.toggle->group;
      if (state == TriState::kMixed) DrawMixedDash(PlaceIn(column, line), colours.text_faint);
      if (state == TriState::kAll) DrawSymbol(line, column, true);
      // Added in the off state too, where nothing is drawn, so that the group can be switched on.
      add_hit(columns.Cell(column.action, line.rect), column.action, line.index);
    }
  }

  void DrawGroupName(const ManagerRow& row, const Rect& cell, bool is_target) const {
    // Kept free of the name, so a long one is cut short and the count still shows.
    const int count_room = unit(30);
    area.DrawSetFont(host::FONT_BOLD);
    const int end =
        DrawText({cell.x, cell.y, cell.width - count_room, cell.height}, row.name, colours.ink);
    // The other rows draw in this font and do not select it themselves.
    area.DrawSetFont(host::FONT_STANDARD);
    DrawText({end + unit(6), cell.y, count_room, cell.height}, std::to_string(row.member_count),
             is_target ? colours.ink : colours.text_faint);
  }

  void DrawProjectorRow(const Line& line) {
    const ManagerRow& row = line.row;
    const Rect& rect = line.rect;
    if (row.selected) FillRect(area, rect, colours.selection);
    FillRect(area, LastPixelRow(rect), Mix(colours.background, colours.ink, 0.07));
    if (row.state.solo) FillRect(area, {0, rect.y, unit(2), rect.height - 1}, kSoloPurple);

    Rect name = columns.NameCell(rect);
    if (row.InGroup()) {
      DrawTreeLines(line);
      // The start moves right and the width shrinks by the same amount, so the right edge of the
      // name cell stays where it was.
      name.x += unit(12);
      name.width -= unit(12);
    }
    if (!DrawRenameField(line, name)) DrawProjectorName(row, name);
    add_hit({0, rect.y, columns.Cell(kColumns[0].action, rect).x, rect.height}, kSelectRow,
            line.index);

    for (const Column& column : kColumns) {
      DrawCell(line, column);
      // With param_lock set the icon is drawn faint and cannot be grabbed.
      if (column.action == kDragBanking && row.state.param_lock) continue;
      add_hit(columns.Cell(column.action, rect), column.action, line.index);
    }
  }

  void DrawTreeLines(const Line& line) const {
    const int x = columns.TreeX() + unit(2);
    const int half = line.rect.height / 2;
    // The last member's line stops halfway, at its branch, and closes the tree; the others run the
    // full height to meet the next row.
    FillRect(area, {x, line.rect.y, 1, line.row.last_in_group ? half : line.rect.height},
             colours.rule);
    FillRect(area, {x, line.rect.y + half, unit(6), 1}, colours.rule);
  }

  void DrawProjectorName(const ManagerRow& row, const Rect& cell) const {
    const bool active = row.state.active;
    const int end = DrawText(cell, row.name, active ? colours.text_strong : colours.text_faint);
    const int room = cell.Right() - end;
    // Details are left out unless more than 24 units remain after the name.
    if (row.details.empty() || room <= unit(24)) return;
    DrawText({end, cell.y, room, cell.height}, row.details,
             active ? colours.text_faint : Mix(colours.background, colours.ink, 0.26));
  }

  // What is off shows nothing, or a faint preview under the pointer.
  void DrawCell(const Line& line, const Column& column) const {
    const ManagerRow& row = line.row;
    // Columns without a switch have no value and count as on, so their symbols show; the camera
    // column then goes by is_camera instead.
    bool on = row.Switch(column.action).value_or(true);
    if (column.action == kToggleCamera) on = row.is_camera;
    // A lamp that is switched on still shows as off while its projector is inactive.
    if (column.action == kToggleLamp) on &= row.state.active;
    if (on || IsHovered(line, column)) DrawSymbol(line, column, on);
  }

  bool IsHovered(const Line& line, const Column& column) const {
    return content_.hover == HoveredCell{line.index, column.action};
  }

  void DrawSymbol(const Line& line, const Column& column, bool on) const {
    const ManagerRow& row = line.row;
    const IconPlace place = PlaceIn(column, line);
    const Colour& faint = colours.text_faint;
    // The colour behind the icon on a projector row. Group rows draw only the check mark and the
    // lamp, which do not use it.
    const Colour& ground = row.selected ? colours.selection : colours.background;
    switch (column.symbol) {
      case CellSymbol::kCamera:
        return DrawCameraIcon(place, on ? kLightBlue : faint, ground);
      case CellSymbol::kPadlock:
        return DrawPadlockIcon(place, on ? colours.text_dim : faint, on ? colours.raised : ground);
      case CellSymbol::kRingedDot:
        return DrawRingedDot({area, place.centre, unit(8)}, on ? kSoloRing : faint,
                             on ? kSoloPurple : ground);
      case CellSymbol::kCheckMark:
        return DrawCheckMark(area, place.centre, place.size, on ? kBestGreen : faint);
      case CellSymbol::kLamp:
        return DrawLampIcon(place, on && !row.state.muted ? colours.ink : faint);
      case CellSymbol::kSwatch:
        return DrawSwatch(place.centre, row.display_colour, IsHovered(line, column));
      case CellSymbol::kTarget:
        return DrawDragIcon(place, DragIcon::kTarget, true, ground);
      case CellSymbol::kWidth:
        return DrawDragIcon(place, DragIcon::kSize, true, ground);
      case CellSymbol::kBanking:
        return DrawDragIcon(place, DragIcon::kBanking, !row.state.param_lock, ground);
    }
  }

  void DrawSwatch(host::PixelPoint centre, const Colour& colour, bool hovered) const {
    const Rect swatch = {centre.x - unit(16) / 2, centre.y - unit(9) / 2, unit(16), unit(9)};
    UserAreaDrawRoundRect(area, swatch, colour);
    UserAreaDrawRoundRectOutline(area, swatch, hovered ? colours.text_faint : colours.rule);
  }

  // Each ColumnIcons holds one colour at a time. Sharing one between enabled and disabled icons
  // would remake the bitmaps whenever the two alternate within a draw.
  void DrawDragIcon(const IconPlace& place, DragIcon icon, bool enabled,
                    const Colour& ground) const {
    (enabled ? icons.enabled : icons.disabled)
        .DrawColumnIcon(place, icon, enabled ? colours.text_normal : colours.text_faint, ground);
  }

  // Above the projectors that are in no group, which come last.
  void DrawDropLine() const {
    const auto ungrouped = std::ranges::find_if(
        content_.rows, [](const ManagerRow& row) { return row.GroupName().empty(); });
    // Adds up the rows before the first ungrouped one; if there is none, that is all of them and
    // the line falls below the last. A header of 16, a group row of 20 and two members of 18 give
    // 72 when unscrolled.
    const int y = heights.header - scroll + heights.Of({content_.rows.begin(), ungrouped});
    FillRect(area, {0, std::max(heights.header, y - 1), columns.Width(), unit(2)}, kLightBlue);
  }

  void DrawDragBadge(const RowDrag& drag) const {
    const std::string text = drag.Badge(content_.rows);
    const int margin = unit(6);
    Rect badge = {.width = std::min(UserAreaTextWidth(area, text), unit(220)) + 2 * margin,
                  .height = area.DrawGetFontHeight() + unit(6)};
    // The outer maximum wins, so in an area narrower than the badge its left edge stays visible.
    // With one pixel per unit, an area of 300, a badge of 120 and the pointer at 250, x is
    // min(262, 180) = 180.
    badge.x = std::max(0, std::min(drag.pointer->x + unit(12), area.GetWidth() - badge.width));
    badge.y = std::max(heights.header,
                       std::min(drag.pointer->y + unit(6), area.GetHeight() - badge.height));
    FillRect(area, badge, colours.raised);
    UserAreaDrawRoundRectOutline(area, badge, drag.target ? kLightBlue : colours.text_faint);
    DrawText(badge.Inset(margin, 0), text, drag.target ? colours.ink : colours.text_dim);
  }

  ListContent& content_;
  std::optional<int> renamed_;
};

}  // namespace

void PaintList(const ListCanvas& canvas, ListContent& content) {
  ListPainter(canvas, content).Paint();
}

}  // namespace kavel
