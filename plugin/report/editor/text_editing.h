// Editing a text of the report in place: the caret, the selection and the keys. The keys and the
// end of an edit are declared in editor.h. Main thread.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "plugin/report/editor/editor.h"

namespace kavel {

// Null when the report, the section or the block is gone.
std::string* FindEditedText(const ReportEditor& editor, const EditorFieldRef& field);

struct FieldLook {
  ReportTextStyle style;
  bool multiline = true;
  const char* placeholder = "";
};
FieldLook LookOf(EditorField field);

// A field's text as it is drawn, for drawing it and for mapping between points and offsets.
// Positions count from the start of the first line. It does not own the text.
class FieldLines {
 public:
  FieldLines(const ReportEditor& editor, EditorField field, std::string_view text,
             double field_width);

  const std::vector<TextLine>& Lines() const { return lines_; }
  double LineHeight() const { return line_height_; }
  // The last line that starts at or before the offset.
  int LineOf(int offset) const;
  int CaretLine(const TextEdit& edit) const;
  double XOf(int line, int offset) const;
  // The offset in the line that is nearest to `x`, the earlier of two.
  int OffsetAt(int line, double x) const;

 private:
  const ReportFonts& fonts_;
  ReportTextStyle style_;
  std::string_view text_;
  std::vector<TextLine> lines_;
  double line_height_;
};

// Where the first line starts in a field.
inline Point2 TextOrigin(const ReportBox& field) {
  return {field.x + kFieldPadding, field.y + 1};
}

// Puts the caret at the end. Does nothing if the region's text is gone.
void BeginTextEdit(ReportEditor& editor, const EditorHitRegion& region);
// Restores the text.
void CancelTextEdit(ReportEditor& editor);

// Both do nothing unless a text is being edited.
void PlaceCaret(ReportEditor& editor, Point2 point, bool select_word);
// Returns whether the caret moved or has to be scrolled to.
bool ExtendSelection(ReportEditor& editor, Point2 point);

}  // namespace kavel
