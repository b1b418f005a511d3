// A one-line text field that its owner draws itself. Texts are UTF-8 and positions are byte
// offsets; the caret moves over whole code points. Plain values; any thread.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace kavel {

// The host's codes of the keys that edit a text.
enum EditKey : std::int32_t {
  kKeyBackspace = 0xF108,
  kKeyDelete = 0xF17F,
  kKeyLeft = 0xF182,
  kKeyRight = 0xF183,
  kKeyHome = 0xF186,
  kKeyEnd = 0xF187,
};
enum EditQualifier : std::int32_t { kQualifierShift = 1, kQualifierCommand = 2 };

// The nearest code-point boundary before or after `offset`, within the text.
int PreviousCodePointBoundary(std::string_view text, int offset);
int NextCodePointBoundary(std::string_view text, int offset);

// The selection lies between `caret` and `anchor`; both stay within the text.
struct InlineTextEdit {
  bool editing = false;
  std::string text;
  int caret = 0;
  int anchor = 0;

  // Starts editing with the whole text selected.
  void Open(std::string initial);
  void Close() { *this = {}; }

  // Returns whether the key was handled; never while the field is closed. Enter and Escape are the
  // owner's business. `typed` may be filtered by the owner.
  bool HandleKey(std::int32_t key, std::int32_t qualifiers, std::string_view typed);

  // Replaces the selection and puts the caret behind the new text.
  void InsertText(std::string_view inserted);
  // Both delete the selection if there is one, otherwise one code point.
  void DeleteBackward();
  void DeleteForward();

  // Clamps `offset` to the text. With `extend` the anchor stays.
  void MoveCaret(int offset, bool extend);
  void SelectAll();

  bool HasSelection() const { return caret != anchor; }
  std::string_view BeforeSelection() const;
  std::string_view Selection() const;
  std::string_view AfterSelection() const;
};

}  // namespace kavel
