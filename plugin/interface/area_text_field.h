// A one-line text field inside a user area: an InlineTextEdit with its caret's positions, blinking
// and dragging. The area draws the box around it and decides what Enter and Escape do. Main thread.
#pragma once

#include <string>

#include "engine/display/text_edit.h"
#include "plugin/interface/area_text.h"

namespace kavel {

// The phase of a caret, by the host's clock.
class CaretBlink {
 public:
  explicit CaretBlink(int milliseconds_per_phase) : period_(milliseconds_per_phase) {}

  bool IsVisible() const { return visible_; }
  // Shows the caret for a whole phase.
  void Restart();
  // For a timer. Returns whether the phase changed.
  bool Tick();

 private:
  int period_;
  double since_ = 0;
  bool visible_ = true;
};

class AreaTextField {
 public:
  AreaTextField(host::GeUserArea& area, int blink_milliseconds)
      : area_(area), blink_(blink_milliseconds) {}

  // Opens with the whole text selected and takes the keyboard focus. Both redraw the area.
  void Open(std::string text);
  void Close();
  bool IsOpen() const { return edit_.editing; }
  const InlineTextEdit& Edit() const { return edit_; }
  // Whether the text differs from the one that it opened with.
  bool HasChanged() const { return edit_.text != opened_with_; }
  // For edits that the area makes itself, such as pasting. Shows the caret and redraws.
  InlineTextEdit& Change();

  // `typed` is the key's text, or what the area lets through of it. Returns whether it was handled.
  bool HandleKey(const host::InputMessage& key, std::string_view typed);
  // A press at `x`: places the caret, then selects for as long as the button is held.
  void Press(int x, bool extend);

  // For the area's timer: lets the caret blink.
  void Blink();
  // True once the area has had the focus since Open and has lost it.
  bool LostFocus();

  // Draws the text in the area's current font and records where its characters are.
  void Draw(host::PixelPoint top_left, const TextColours& plain, const TextColours& selected);
  // After Draw. The caret's x, or nullopt while it is blinked off.
  std::optional<int> CaretX() const;

 private:
  host::GeUserArea& area_;
  InlineTextEdit edit_;
  std::string opened_with_;
  CaretStops stops_;
  CaretBlink blink_;
  bool had_focus_ = false;
};

}  // namespace kavel
