/*
 * Edits a line of UTF-8 text held as a string with two byte offsets, the caret and the anchor.
 * HandleKey maps keys to the other methods. Typing and both deletions end in InsertText, which
 * replaces whatever is selected and then lets MoveCaret bring both offsets together behind the new
 * text.
 */
#include "engine/display/text_edit.h"

#include <algorithm>

#include "engine/base/text.h"

namespace kavel {
namespace {

int Length(std::string_view text) {
  return static_cast<int>(text.size());
}

bool IsPrintable(std::string_view typed) {
  // Read as unsigned, since the bytes of non-ASCII characters would be negative in a signed char
  // and fail the test.
  return !typed.empty() && static_cast<unsigned char>(typed.front()) >= ' ';
}

}  // namespace

int PreviousCodePointBoundary(std::string_view text, int offset) {
  // In "aé", whose é fills bytes 1 and 2, offset 3 starts at 2 and steps back to 1.
  int boundary = std::min(offset, Length(text)) - 1;
  while (boundary > 0 && ContinuesCharacter(text[boundary])) --boundary;
  return std::max(boundary, 0);
}

int NextCodePointBoundary(std::string_view text, int offset) {
  int boundary = std::max(offset, 0) + 1;
  while (boundary < Length(text) && ContinuesCharacter(text[boundary])) ++boundary;
  return std::min(boundary, Length(text));
}

void InlineTextEdit::Open(std::string initial) {
  editing = true;
  text = std::move(initial);
  SelectAll();
}

bool InlineTextEdit::HandleKey(std::int32_t key, std::int32_t qualifiers, std::string_view typed) {
  if (!editing) return false;
  const bool shift = (qualifiers & kQualifierShift) != 0;
  // An arrow without Shift goes to the selection's edge on its side instead of one step further.
  const bool collapses = HasSelection() && !shift;
  switch (key) {
    case kKeyDelete:
      DeleteForward();
      return true;
    case kKeyBackspace:
      DeleteBackward();
      return true;
    case kKeyLeft:
      MoveCaret(collapses ? std::min(caret, anchor) : PreviousCodePointBoundary(text, caret),
                shift);
      return true;
    case kKeyRight:
      MoveCaret(collapses ? std::max(caret, anchor) : NextCodePointBoundary(text, caret), shift);
      return true;
    case kKeyHome:
      MoveCaret(0, shift);
      return true;
    case kKeyEnd:
      MoveCaret(Length(text), shift);
      return true;
  }
  // Comes before the insertion so that a shortcut's letter is not typed into the text.
  if ((qualifiers & kQualifierCommand) != 0) {
    if (key != 'A' && key != 'a') return false;
    SelectAll();
    return true;
  }
  if (!IsPrintable(typed)) return false;
  InsertText(typed);
  return true;
}

void InlineTextEdit::InsertText(std::string_view inserted) {
  const int start = std::min(caret, anchor);
  const int end = start + Length(inserted);
  text.replace(start, Selection().size(), inserted);
  // Has to follow the replacement, because it clamps to the new length.
  MoveCaret(end, false);
}

void InlineTextEdit::DeleteBackward() {
  // Moves the caret alone, which selects the code point for InsertText to remove. At the start of
  // the text nothing gets selected.
  if (!HasSelection()) caret = PreviousCodePointBoundary(text, caret);
  InsertText("");
}

void InlineTextEdit::DeleteForward() {
  if (!HasSelection()) caret = NextCodePointBoundary(text, caret);
  InsertText("");
}

void InlineTextEdit::MoveCaret(int offset, bool extend) {
  caret = std::clamp(offset, 0, Length(text));
  if (!extend) anchor = caret;
}

void InlineTextEdit::SelectAll() {
  anchor = 0;
  caret = Length(text);
}

std::string_view InlineTextEdit::BeforeSelection() const {
  return std::string_view(text).substr(0, std::min(caret, anchor));
}

std::string_view InlineTextEdit::Selection() const {
  return std::string_view(text).substr(std::min(caret, anchor), std::abs(caret - anchor));
}

std::string_view InlineTextEdit::AfterSelection() const {
  return std::string_view(text).substr(std::max(caret, anchor));
}

}  // namespace kavel
