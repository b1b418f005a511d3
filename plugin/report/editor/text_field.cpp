/*
 * Draws one text of the report as a field on the sheet, records it as a clickable region and
 * returns its height. If the field is being edited, painting also writes its box, scroll and caret
 * box back into the open edit. The editing code relies on the box and scroll to turn pointer
 * positions into offsets, so they must match what was last drawn.
 */
#include "plugin/report/editor/text_field.h"

#include <algorithm>

#include "plugin/report/editor/text_editing.h"

namespace kavel {
namespace {

constexpr Rgb kEditedFill = {1, 1, 1};
constexpr double kSelectedBreakWidth = 4;

// Scrolls a one-line field so that its caret shows.
void FollowCaret(TextEdit& edit, const FieldLines& field) {
  const double x = field.XOf(0, edit.caret);
  // The last 2 units leave space for the caret behind the text.
  const double room = edit.box.w - 2 * kFieldPadding - 2;
  // Scrolls no further than needed. With room for 100, a caret at 130 moves the scroll from 0 to
  // 30; going back to 20 then lowers it to 20.
  edit.scroll_x = std::min(std::max(edit.scroll_x, x - room), x);
}

void DrawSelection(EditorPaint& paint, const TextEdit& edit, const FieldLines& field,
                   Point2 origin) {
  const auto [start, end] = std::minmax(edit.caret, edit.anchor);
  if (start == end) return;
  for (int index = field.LineOf(start); index <= field.LineOf(end); ++index) {
    const TextLine& line = field.Lines()[index];
    const double left = field.XOf(index, std::clamp(start, line.start, line.end));
    const double right = field.XOf(index, std::min(end, line.end));
    paint.Fill(PaperPalette().hovered_active,
               {origin.x + left, origin.y + index * field.LineHeight(),
                right - left + (end > line.end ? kSelectedBreakWidth : 0), field.LineHeight()});
  }
}

ReportBox CaretBox(const TextEdit& edit, const FieldLines& field, Point2 origin) {
  const int line = field.CaretLine(edit);
  return {origin.x + field.XOf(line, edit.caret), origin.y + line * field.LineHeight() + 1, 1,
          field.LineHeight() - 2};
}

}  // namespace

double DrawEditorTextField(EditorPaint& paint, const EditorFieldRef& field, Point2 at,
                           double width) {
  ReportEditor& editor = paint.Editor();
  const std::string* stored = FindEditedText(editor, field);
  // A missing text is laid out as an empty one, so the field still has a height.
  const std::string_view text = stored != nullptr ? *stored : std::string_view();
  const FieldLines lines(editor, field.type, text, width);
  const double line_height = lines.LineHeight();
  // The extra 2 are one unit above the lines, as in TextOrigin, and one below.
  const ReportBox box = {at.x, at.y, width,
                         static_cast<double>(lines.Lines().size()) * line_height + 2};
  // Returns before anything is written, so measuring does not disturb the open edit.
  if (paint.IsMeasuring()) return box.h;

  paint.Record({.box = box, .kind = EditorRegionKind::kTextField, .field = field});
  const FieldLook look = LookOf(field.type);
  TextEdit* edit =
      editor.text_edit && editor.text_edit->target == field ? &*editor.text_edit : nullptr;
  Point2 origin = TextOrigin(box);
  if (edit != nullptr) {
    edit->box = box;
    // Must come before the origin is shifted, and the caret box after it, or the caret would lag
    // behind the scroll.
    if (!look.multiline) FollowCaret(*edit, lines);
    origin.x -= edit->scroll_x;
    edit->caret_box = CaretBox(*edit, lines, origin);
    paint.Fill(kEditedFill, box);
    paint.Outline(paint.Colours().accent, box);
  } else if (paint.PointerIsOver(box)) {
    paint.Outline(PaperColours::kRule, box);
  }

  // Starts after the outline, which lies outside it. One-line fields are clipped at the padding,
  // so that scrolled text stops short of the border.
  const EditorPaint::Clip clip(paint, box.Inset(look.multiline ? 1 : kFieldPadding, 1));
  // The selection goes under the text and the caret on top, hence the order from here on.
  if (edit != nullptr) DrawSelection(paint, *edit, lines, origin);
  if (edit == nullptr && text.empty()) {
    paint.Text(look.placeholder, look.style.In(PaperColours::kRule), origin.x, origin.y,
               line_height);
  }
  double y = origin.y;
  for (const TextLine& line : lines.Lines()) {
    paint.Text(line.Of(text), look.style, origin.x, y, line_height);
    y += line_height;
  }
  if (edit != nullptr && edit->caret_visible) paint.Fill(look.style.colour, edit->caret_box);
  return box.h;
}

}  // namespace kavel
