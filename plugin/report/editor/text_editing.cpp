/*
 * Edits the strings of the report in place. The open edit holds a field reference, byte offsets
 * for caret and anchor, and a backup; the string is looked up again on each use. Keys run through
 * a KeyPress on a copy that is then written back, while pointer positions become offsets through
 * FieldLines, which also serves the drawing. Since each key changes the report at once, ending an
 * edit just drops its state, and cancelling puts the backup back.
 */
#include "plugin/report/editor/text_editing.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "engine/base/text.h"
#include "engine/display/text_edit.h"
#include "engine/display/text_measure.h"
#include "host/dialogs/messages.h"
#include "host/system/prompts.h"

namespace kavel {
namespace {

// The texts that belong to the report itself and are found without a section or block number.
constexpr std::pair<EditorField, std::string Report::*> kHeaderTexts[] = {
    {EditorField::kTitle, &Report::title},     {EditorField::kVenue, &Report::venue},
    {EditorField::kClient, &Report::client},   {EditorField::kDates, &Report::dates},
    {EditorField::kVersion, &Report::version}, {EditorField::kSummary, &Report::summary}};

std::string* EditedText(const ReportEditor& editor) {
  return editor.text_edit ? FindEditedText(editor, editor.text_edit->target) : nullptr;
}

// Needs an open edit. The width comes from the edit's box, so that the lines break where they do
// on the sheet.
FieldLines EditedLines(const ReportEditor& editor, std::string_view text) {
  return {editor, editor.text_edit->target.type, text, editor.text_edit->box.w};
}

void MoveCaretTo(ReportEditor& editor, std::string_view text, Point2 point) {
  TextEdit& edit = *editor.text_edit;
  const FieldLines field = EditedLines(editor, text);
  const Point2 origin = TextOrigin(edit.box);
  const int line =
      static_cast<int>(std::clamp(std::floor((point.y - origin.y) / field.LineHeight()), 0.0,
                                  static_cast<double>(field.Lines().size() - 1)));
  // A one-line field is drawn shifted left by its scroll, which is added back here.
  edit.caret = field.OffsetAt(line, point.x - origin.x + edit.scroll_x);
  // Where a line wraps, one offset can be both the end of a line and the start of the next. The
  // flag keeps the caret on the line that was clicked.
  edit.at_line_end = edit.caret == field.Lines()[line].end;
}

// One key press. It works on a copy of the text, which the caller writes back.
class KeyPress {
 public:
  KeyPress(const ReportEditor& editor, const std::string& text, std::int32_t qualifiers)
      : field_(EditedLines(editor, text)),
        caret_line_(field_.CaretLine(*editor.text_edit)),
        multiline_(LookOf(editor.text_edit->target.type).multiline),
        qualifiers_(qualifiers) {
    edit_.Open(text);
    // Placing the anchor first and then extending to the caret rebuilds the selection together
    // with its direction.
    edit_.MoveCaret(editor.text_edit->anchor, false);
    edit_.MoveCaret(editor.text_edit->caret, true);
  }

  const InlineTextEdit& Result() const { return edit_; }
  bool CaretIsAtLineEnd() const { return at_line_end_; }

  // Returns whether the key was handled.
  bool Apply(std::int32_t key, std::string_view typed) {
    const TextLine line = field_.Lines()[caret_line_];
    switch (key) {
      case host::KEY_ENTER:
        InsertTypedText("\n");
        return true;
      case host::KEY_UP:
      case host::KEY_DOWN:
        MoveCaretVertically(key == host::KEY_UP ? -1 : 1);
        return true;
      case host::KEY_HOME:
        // Leaves the line-end flag off, so the caret stays at the start of this line even if the
        // line above ends at the same offset.
        MoveCaret(line.start);
        return true;
      case host::KEY_END:
        MoveCaretInLine(caret_line_, line.end);
        return true;
    }
    // The order matters: editing keys come first, then shortcuts, so that a letter pressed with
    // the command key is not typed. An unknown shortcut is reported as not handled.
    if (edit_.HandleKey(key, qualifiers_, {})) return true;
    if ((qualifiers_ & kQualifierCommand) != 0) return UseClipboard(key);
    InsertTypedText(typed);
    return !typed.empty();
  }

 private:
  void MoveCaret(int offset) { edit_.MoveCaret(offset, (qualifiers_ & kQualifierShift) != 0); }

  void MoveCaretInLine(int line, int offset) {
    MoveCaret(offset);
    at_line_end_ = offset == field_.Lines()[line].end;
  }

  void MoveCaretVertically(int direction) {
    const int target = caret_line_ + direction;
    // Up from the first line goes to the start of the text, and down from the last line to its
    // end.
    if (target < 0) {
      MoveCaret(0);
    } else if (target >= std::ssize(field_.Lines())) {
      MoveCaret(static_cast<int>(edit_.text.size()));
    } else {
      // The horizontal position is taken from the present caret each time, so passing through a
      // short line moves the caret left for the lines after it.
      MoveCaretInLine(target, field_.OffsetAt(target, field_.XOf(caret_line_, edit_.caret)));
    }
  }

  void InsertTypedText(std::string_view typed) {
    std::string kept;
    for (const char byte : typed) {
      if (byte == '\n') {
        kept += multiline_ ? '\n' : ' ';
      } else if (byte == '\t') {
        // A tab becomes one space, and other bytes below a space, such as a carriage return, are
        // dropped. The cast matters where char is signed: the UTF-8 bytes of "é", 195 and 169,
        // would be negative and be dropped too.
        kept += ' ';
      } else if (static_cast<unsigned char>(byte) >= ' ') {
        kept += byte;
      }
    }
    // Inserting an empty text would delete the selection, so input of which nothing is kept must
    // not get that far.
    if (!kept.empty()) edit_.InsertText(kept);
  }

  bool UseClipboard(std::int32_t key) {
    const bool cuts = key == 'X' || key == 'x';
    if (cuts || key == 'C' || key == 'c') {
      // Without a selection, the clipboard keeps what it has.
      if (edit_.HasSelection()) host::CopyStringToClipboard(edit_.Selection());
      // Inserting nothing over the selection removes it.
      if (cuts) edit_.InsertText("");
      return true;
    }
    if (key != 'V' && key != 'v') return false;
    // Spreadsheets may end a row with a carriage return alone.
    std::string pasted = host::GetStringFromClipboard().value_or("").Utf8();
    // Pairs are replaced first, or "a\r\nb" would end up with two line breaks.
    pasted = ReplaceAll(ReplaceAll(std::move(pasted), "\r\n", "\n"), "\r", "\n");
    InsertTypedText(pasted);
    return true;
  }

  // Declared before `caret_line_`, whose initialiser uses it. Its lines describe the text before
  // the key press and do not follow changes in `edit_`.
  FieldLines field_;
  int caret_line_;
  bool at_line_end_ = false;
  bool multiline_;
  std::int32_t qualifiers_;
  InlineTextEdit edit_;
};

// Tab ends any edit. Enter ends a one-line field, and a multiline one only together with the
// command key; otherwise it breaks the line.
bool EndsEdit(const TextEdit& edit, std::int32_t key, std::int32_t qualifiers) {
  const bool breaks_line =
      LookOf(edit.target.type).multiline && (qualifiers & kQualifierCommand) == 0;
  return key == host::KEY_TAB || (key == host::KEY_ENTER && !breaks_line);
}

}  // namespace

std::string* FindEditedText(const ReportEditor& editor, const EditorFieldRef& field) {
  if (editor.report == nullptr || field.type == EditorField::kNone) return nullptr;
  Report& report = *editor.report;
  for (const auto& [type, text] : kHeaderTexts) {
    if (type == field.type) return &(report.*text);
  }
  if (field.type == EditorField::kSectionTitle) {
    ReportSection* section = FindReportSection(report, field.section);
    return section == nullptr ? nullptr : &section->title;
  }
  ReportBlock* block = FindReportBlock(report, field.block);
  if (block == nullptr) return nullptr;
  // Header fields and section titles have returned by now, which leaves the two texts of a block.
  return field.type == EditorField::kBlockText ? &block->text : &block->caption;
}

FieldLook LookOf(EditorField field) {
  switch (field) {
    case EditorField::kTitle:
      return {kTitleStyle, true, "Project title"};
    case EditorField::kSummary:
      return {kSummaryStyle, true, "Summary of the project…"};
    case EditorField::kSectionTitle:
      return {kHeadingStyle, false, "Section title"};
    case EditorField::kBlockText:
      return {kParagraphStyle, true, "Paragraph text…"};
    case EditorField::kBlockCaption:
      return {kCaptionStyle, false, "Caption…"};
    default:
      return {kHeaderValueStyle, true, "—"};
  }
}

// The text must outlive the object. A one-line field gets a single line over the whole text, even
// an empty one, because callers index the lines without checking. The padding is taken off both
// sides before wrapping.
FieldLines::FieldLines(const ReportEditor& editor, EditorField field, std::string_view text,
                       double field_width)
    : fonts_(*editor.fonts),
      style_(LookOf(field).style),
      text_(text),
      lines_(LookOf(field).multiline
                 ? fonts_.WrapText(text, style_, field_width - 2 * kFieldPadding)
                 : std::vector<TextLine>{{0, static_cast<int>(text.size())}}),
      line_height_(style_.LineHeight(editor.scale)) {}

int FieldLines::LineOf(int offset) const {
  const auto after = std::ranges::upper_bound(lines_, offset, {}, &TextLine::start);
  return static_cast<int>(after - lines_.begin()) - 1;
}

int FieldLines::CaretLine(const TextEdit& edit) const {
  const int line = LineOf(edit.caret);
  const bool ends_line_above = line > 0 && lines_[line - 1].end == edit.caret;
  return edit.at_line_end && ends_line_above ? line - 1 : line;
}

double FieldLines::XOf(int line, int offset) const {
  return fonts_.MeasureText(TextLine{lines_[line].start, offset}.Of(text_), style_);
}

int FieldLines::OffsetAt(int line, double x) const {
  const auto measure = [this](std::string_view part) { return fonts_.MeasureText(part, style_); };
  // The stops are counted within the line, so its start is added to get an offset in the text.
  return lines_[line].start + CaretStops(lines_[line].Of(text_), 0, measure).OffsetAt(x);
}

void BeginTextEdit(ReportEditor& editor, const EditorHitRegion& region) {
  // An earlier edit ends first and keeps what was typed.
  EndTextEdit(editor);
  const std::string* text = FindEditedText(editor, region.field);
  if (text == nullptr) return;
  const int end = static_cast<int>(text->size());
  // The region's box gives the wrapping width until the field is painted again.
  editor.text_edit = {
      .target = region.field, .backup = *text, .caret = end, .anchor = end, .box = region.box};
  if (editor.listener != nullptr) editor.listener->FocusEditor();
}

void EndTextEdit(ReportEditor& editor) {
  editor.text_edit.reset();
}

void CancelTextEdit(ReportEditor& editor) {
  std::string* text = EditedText(editor);
  // Decided before the edit ends, because the backup goes with it. The change is announced only if
  // the text differs, and after the edit is closed.
  const bool restores = text != nullptr && *text != editor.text_edit->backup;
  if (restores) *text = editor.text_edit->backup;
  EndTextEdit(editor);
  if (restores) editor.NotifyChanged();
}

bool ToggleCaretBlink(ReportEditor& editor) {
  // The result tells the caller whether there is still a caret to blink.
  if (editor.text_edit) editor.text_edit->caret_visible = !editor.text_edit->caret_visible;
  return editor.text_edit.has_value();
}

void PlaceCaret(ReportEditor& editor, Point2 point, bool select_word) {
  const std::string* text = EditedText(editor);
  if (text == nullptr) return;
  TextEdit& edit = *editor.text_edit;
  MoveCaretTo(editor, *text, point);
  edit.anchor = edit.caret;
  edit.caret_visible = true;
  edit.follows_caret = false;
  if (!select_word) return;
  // Only spaces and line breaks end a word, so punctuation counts as part of it: in "one two,
  // six", offset 5 selects 4 to 8, "two,". Stepping by bytes is fine in UTF-8, where neither byte
  // occurs inside a longer character.
  const auto is_in_word = [&](int offset) {
    return offset >= 0 && offset < std::ssize(*text) && (*text)[offset] != ' ' &&
           (*text)[offset] != '\n';
  };
  while (is_in_word(edit.anchor - 1)) --edit.anchor;
  while (is_in_word(edit.caret)) ++edit.caret;
}

bool ExtendSelection(ReportEditor& editor, Point2 point) {
  const std::string* text = EditedText(editor);
  if (text == nullptr) return false;
  // Beyond the view, the text moves on by a line at a time. Within it, the text must stay under the
  // pointer, or a shaky click at its edge would select line after line.
  const double y = std::clamp(point.y, kTopBarHeight, kTopBarHeight + editor.view_height);
  // The exchange stores the clamped height and returns the old one. In a view from 40 to 440, a
  // pointer at 470 is moved to 440 and counts as beyond.
  const bool is_beyond = std::exchange(point.y, y) != y;
  TextEdit& edit = *editor.text_edit;
  // The anchor stays put during a drag and needs no comparison.
  const auto state = [&] { return std::tuple(edit.caret, edit.at_line_end, edit.follows_caret); };
  const auto before = state();
  MoveCaretTo(editor, *text, point);
  edit.caret_visible = true;
  edit.follows_caret = is_beyond;
  return state() != before;
}

bool HandleReportEditorKey(ReportEditor& editor, std::int32_t key, std::int32_t qualifiers,
                           std::string_view typed) {
  std::string* text = EditedText(editor);
  // A text that is found implies an open edit, so EndsEdit may dereference it. If the text is
  // gone, the edit is closed but the key is left unhandled.
  if (text == nullptr || EndsEdit(*editor.text_edit, key, qualifiers)) {
    EndTextEdit(editor);
    return text != nullptr;
  }
  if (key == host::KEY_ESC) {
    CancelTextEdit(editor);
    return true;
  }
  KeyPress press(editor, *text, qualifiers);
  if (!press.Apply(key, typed)) return false;
  const InlineTextEdit& result = press.Result();
  editor.text_edit->caret = result.caret;
  editor.text_edit->anchor = result.anchor;
  editor.text_edit->at_line_end = press.CaretIsAtLineEnd();
  editor.text_edit->caret_visible = true;
  editor.text_edit->follows_caret = true;
  // Writes the new text and compares it with the old, so keys that only move the caret announce no
  // change.
  if (std::exchange(*text, result.text) != result.text) editor.NotifyChanged();
  return true;
}

}  // namespace kavel
