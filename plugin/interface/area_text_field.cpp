/*
 * Shows an InlineTextEdit in a user area and adds the blinking caret, selection by mouse and
 * tracking of the focus. Changes to the text or caret go along with Change, which makes the caret
 * visible and asks for a redraw. Draw measures the caret stops that Press and CaretX look up, so a
 * newly opened field must be drawn before a press can place the caret.
 */
#include "plugin/interface/area_text_field.h"

#include "host/loop/events.h"

namespace kavel {

// HandleKey passes the host's codes on untranslated, so both sets must agree.
static_assert(int{kKeyBackspace} == host::KEY_BACKSPACE && int{kKeyDelete} == host::KEY_DELETE &&
              int{kKeyLeft} == host::KEY_LEFT && int{kKeyRight} == host::KEY_RIGHT &&
              int{kKeyHome} == host::KEY_HOME && int{kKeyEnd} == host::KEY_END &&
              kQualifierShift == host::QSHIFT && kQualifierCommand == host::QCTRL);

void CaretBlink::Restart() {
  since_ = host::GeGetMilliSeconds();
  visible_ = true;
}

bool CaretBlink::Tick() {
  const double now = host::GeGetMilliSeconds();
  if (now - since_ < period_) return false;
  // Counting from now keeps a late tick from causing several quick ones.
  since_ = now;
  visible_ = !visible_;
  return true;
}

void AreaTextField::Open(std::string text) {
  // Copied before the text is moved away below.
  opened_with_ = text;
  Change().Open(std::move(text));
  stops_ = {};
  area_.TakeFocus();
  had_focus_ = area_.HasFocus();
}

void AreaTextField::Close() {
  Change().Close();
  stops_ = {};
  had_focus_ = false;
}

InlineTextEdit& AreaTextField::Change() {
  blink_.Restart();
  area_.Redraw();
  return edit_;
}

bool AreaTextField::HandleKey(const host::InputMessage& key, std::string_view typed) {
  if (!edit_.HandleKey(key.channel, key.qualifier, typed)) return false;
  Change();
  return true;
}

void AreaTextField::Press(int x, bool extend) {
  // Polling also serves the redraw that measures a field which this same press has opened.
  std::optional<host::AreaPointer> pointer = area_.ReadPointer();
  if (!stops_.IsEmpty()) Change().MoveCaret(stops_.OffsetAt(x), extend);
  // Holds on until the button is released, extending the selection as the pointer moves.
  for (; pointer && pointer->held; pointer = area_.ReadPointer()) {
    const int offset = stops_.OffsetAt(pointer->at.x);
    if (offset == edit_.caret) {
      // Pauses while the caret stays put, so that the loop does not spin.
      host::GeSleep(1);
    } else {
      Change().MoveCaret(offset, true);
    }
  }
}

void AreaTextField::Blink() {
  if (IsOpen() && blink_.Tick()) area_.Redraw();
}

bool AreaTextField::LostFocus() {
  if (!IsOpen()) return false;
  // Focus counts as lost only after it has been seen, so a field that gains it some time after
  // Open is not reported too early.
  had_focus_ |= area_.HasFocus();
  return had_focus_ && !area_.HasFocus();
}

void AreaTextField::Draw(host::PixelPoint top_left, const TextColours& plain,
                         const TextColours& selected) {
  stops_ = CaretStops(edit_.text, top_left.x, MeasureIn(area_));
  int x = UserAreaDrawText(area_, top_left, edit_.BeforeSelection(), plain);
  x = UserAreaDrawText(area_, {x, top_left.y}, edit_.Selection(), selected);
  UserAreaDrawText(area_, {x, top_left.y}, edit_.AfterSelection(), plain);
}

std::optional<int> AreaTextField::CaretX() const {
  if (!IsOpen() || !blink_.IsVisible()) return {};
  return static_cast<int>(stops_.XOf(edit_.caret));
}

}  // namespace kavel
