/*
 * Connects the host's events to the editor's state, which belongs to the caller and must outlive
 * this area. Input goes to the editor's functions, and their answer decides whether a redraw is
 * requested. A paint draws the editor into the canvas and then copies its bitmap to the screen. A
 * press that starts a drag stays in its own loop until the button is released.
 */
#include "plugin/report/preview_area.h"

#include <algorithm>
#include <utility>

#include "host/loop/events.h"
#include "plugin/interface/area_action.h"
#include "plugin/interface/area_text.h"

namespace kavel {
namespace {

// In layout units. The top bar needs this width, as do the sheet and the inspector together.
constexpr double kLeastWidth = 920;
constexpr double kLeastHeight = 480;
constexpr double kWheelNotch = 120;
constexpr double kMostNotches = 3;
// Each step of a pointer that rests beyond the view selects one more line.
constexpr int kRestingStepMs = 20;

Point2 ToPoint(host::PixelPoint pixel) {
  return {static_cast<double>(pixel.x), static_cast<double>(pixel.y)};
}

}  // namespace

void ReportPreviewArea::PicturesChanged() {
  DropPageImages(editor_);
  canvas_.ClearLayers();
  Redraw();
}

// Hover finds out whether the position is outside. Without a known pointer there is nothing to
// clear, so the position is not even read.
void ReportPreviewArea::NoticePointerLeaving() {
  if (!editor_.pointer) return;
  if (const std::optional<host::AreaPointer> pointer = ReadPointer()) Hover(pointer->at);
}

// Follows the host's font: a digit 7 pixels wide gives 1 and one of 14 gives 2, within 0.8 and 3.
double ReportPreviewArea::Scale() {
  return std::clamp(DigitUnit(*this).Digit() / 7.0, 0.8, 3.0);
}

host::Size ReportPreviewArea::GetMinSize() {
  const double scale = std::max(Scale(), 1.0);
  return {static_cast<int>(kLeastWidth * scale), static_cast<int>(kLeastHeight * scale)};
}

void ReportPreviewArea::DrawMsg() {
  if (!canvas_.Begin(GetWidth(), GetHeight())) return;
  editor_.palette = MakeThemedEditorPalette();
  DrawReportEditor(editor_, canvas_, GetWidth(), GetHeight(), Scale());
  canvas_.End();
  DrawBitmap(*canvas_.Bitmap(), Bounds(), Bounds());
  // The content has shrunk below the scroll offset, which the next paint corrects.
  const ViewScroll& scroll = editor_.ScrollOf(editor_.mode);
  // With an offset of 500, content of 800 and a view of 400, the limit is 400 and a second paint
  // follows. The half unit keeps rounding from causing repaints without end.
  RedrawIf(scroll.offset > std::max(scroll.content_height - editor_.view_height, 0.0) + 0.5);
}

bool ReportPreviewArea::InputEvent(const host::BaseContainer& message) {
  const host::InputMessage input = host::InputMessage::From(message);
  if (input.IsKey()) {
    // False leaves the key to the host, when no text is being edited or the editor had no use for
    // it.
    return editor_.text_edit && RedrawIf(HandleReportEditorKey(editor_, input.channel,
                                                               input.qualifier, input.text.Utf8()));
  }
  if (input.IsMouse(host::BFM_INPUT_MOUSEWHEEL)) {
    // Values beyond three notches are cut, so 600 scrolls like 360.
    const double notches = std::clamp(input.wheel / kWheelNotch, -kMostNotches, kMostNotches);
    RedrawIf(ScrollReportEditor(editor_, notches));
    return true;
  }
  if (!input.IsMouse(host::BFM_INPUT_MOUSELEFT)) return false;
  Press(input);
  return true;
}

bool ReportPreviewArea::Message(const host::BaseContainer& message, host::BaseContainer&) {
  if (const std::optional<host::PixelPoint> at = CursorRequest(*this, message)) Hover(*at);
  return false;
}

void ReportPreviewArea::Hover(host::PixelPoint at) {
  const bool inside = at.x >= 0 && at.y >= 0 && at.x < GetWidth() && at.y < GetHeight();
  RedrawIf(UpdateEditorHover(editor_, inside ? std::optional(ToPoint(at)) : std::nullopt));
}

void ReportPreviewArea::Press(const host::InputMessage& input) {
  host::PixelPoint last = Global2Local(input.screen);
  const bool drags =
      HandleReportEditorClick(editor_, input.double_click, ToPoint(last), input.Shift());
  // Shows the effect of the click before the loop below holds up this call.
  Redraw();
  if (!drags) return;
  bool moved = false;
  for (auto pointer = ReadPointer(); pointer && pointer->held; pointer = ReadPointer()) {
    // Compares with the previous position and stores the new one in the same step, so `last` is
    // current when the drag uses it.
    const bool rests = pointer->at == std::exchange(last, pointer->at);
    moved |= !rests;
    // Sleeps only at rest, which sets the pace for repeated steps without slowing a moving
    // pointer.
    if (rests) host::GeSleep(kRestingStepMs);
    // A pointer that has not moved yet must not take back the word that a double click selected.
    if (moved) RedrawIf(DragReportEditor(editor_, ToPoint(last)));
  }
  EndEditorDrag(editor_);
}

bool ReportPreviewArea::RedrawIf(bool needed) {
  if (needed) Redraw();
  return needed;
}

}  // namespace kavel
