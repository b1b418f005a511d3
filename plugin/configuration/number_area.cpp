/*
 * Runs the editing session and the sideways drag that the number gadgets build on. OpenEditor
 * remembers the selection; each input event and each timer tick first compares it with the current
 * one, and closes the editor without sending if they differ. Input then goes to the virtual
 * methods Press, TypeKey and Commit, and CloseEditor hands back the number that was typed.
 */
#include "plugin/configuration/number_area.h"

#include <cmath>

#include "engine/display/number_entry.h"
#include "plugin/configuration/selected_projectors.h"
#include "plugin/interface/area_action.h"

namespace kavel {
namespace {

constexpr int kPollMilliseconds = 60;  // for the focus and the pointer
constexpr int kBlinkMilliseconds = 480;

std::vector<host::BaseLink> LinksToSelection() {
  const std::vector<host::BaseObject*> selected = CollectSelectedProjectors();
  return {selected.begin(), selected.end()};
}

}  // namespace

NumberArea::NumberArea() : editor_(*this, kBlinkMilliseconds) {}

bool NumberArea::Init() {
  SetTimer(kPollMilliseconds);
  return PaintedArea::Init();
}

bool NumberArea::InputEvent(const host::BaseContainer& message) {
  DropEditOfOtherSelection();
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
  DropEditOfOtherSelection();
  // The focus is polled here, so its loss is noticed at the next tick, about 60 milliseconds later
  // at most when the timer runs on time.
  if (editor_.LostFocus()) return Commit();
  editor_.Blink();
}

void NumberArea::OpenEditor(std::string text) {
  edited_ = LinksToSelection();
  editor_.Open(std::move(text));
}

std::optional<double> NumberArea::CloseEditor() {
  if (!editor_.IsOpen()) return std::nullopt;
  // Unchanged text counts as no entry, so opening and leaving the editor does not write back a
  // rounded number. The text is copied before Close.
  const std::string text = editor_.HasChanged() ? editor_.Edit().text : std::string();
  editor_.Close();
  return ReadNumberEntry(text);
}

// Its number would go to whatever is selected now.
void NumberArea::DropEditOfOtherSelection() {
  if (editor_.IsOpen() && edited_ != LinksToSelection()) editor_.Close();
}

bool NumberArea::Message(const host::BaseContainer& message, host::BaseContainer& result) {
  const std::optional<host::PixelPoint> at = CursorRequest(*this, message);
  if (at && !editor_.IsOpen() && OffersDrag(*at)) return AnswerCursor(result, host::MOUSE_ARROW_H);
  return PaintedArea::Message(message, result);
}

NumberArea::ColumnDrag NumberArea::FollowPointerColumn(int start,
                                                       const std::function<void(int)>& moved) {
  ColumnDrag drag;
  double x = start;
  while (const std::optional<host::MouseDragStep> step = MouseDrag()) {
    // x keeps fractions, so small steps add up: from 100, two steps with dx = -0.4 give 100.4,
    // still column 100, and then 100.8, column 101.
    x -= step->dx;
    const int column = static_cast<int>(std::lround(x));
    if (column == drag.last.value_or(start)) continue;
    drag.last = column;
    moved(column);
  }
  drag.escaped = !MouseDragEnd();
  return drag;
}

}  // namespace kavel
