#include "plugin/configuration/number_area.h"

#include "host/loop/events.h"
#include "plugin/interface/area_action.h"

namespace kavel {
namespace {

constexpr int kPollMilliseconds = 60;  // for the focus and the pointer
constexpr int kBlinkMilliseconds = 480;

}  // namespace

NumberArea::NumberArea() : editor_(*this, kBlinkMilliseconds) {}

bool NumberArea::Init() {
  SetTimer(kPollMilliseconds);
  return PaintedArea::Init();
}

bool NumberArea::InputEvent(const host::BaseContainer& message) {
  const auto input = host::InputMessage::From(message);
  if (input.IsMouse(host::BFM_INPUT_MOUSELEFT)) return Press(Global2Local(input.screen), input);
  if (!input.IsKey() || !editor_.IsOpen()) return false;
  if (input.IsKey(host::KEY_ENTER)) {
    Commit();
  } else if (input.IsKey(host::KEY_ESC)) {
    editor_.Close();
  } else {
    TypeKey(input);
  }
  return true;
}

void NumberArea::Timer() {
  if (editor_.LostFocus()) return Commit();
  editor_.Blink();
}

bool NumberArea::Message(const host::BaseContainer& message, host::BaseContainer& result) {
  const std::optional<host::PixelPoint> at = CursorRequest(*this, message);
  if (at && !editor_.IsOpen() && OffersDrag(*at)) return AnswerCursor(result, host::MOUSE_ARROW_H);
  return PaintedArea::Message(message, result);
}

std::optional<int> NumberArea::FollowPointerColumn(int start,
                                                   const std::function<void(int)>& moved) {
  std::optional<int> last;
  for (auto pointer = ReadPointer(); pointer && pointer->held; pointer = ReadPointer()) {
    if (pointer->at.x == last.value_or(start)) {
      host::GeSleep(1);
    } else {
      last = pointer->at.x;
      moved(*last);
    }
  }
  return last;
}

}  // namespace kavel
