/*
 * Keeps the scroll offset of a content taller than its view and turns wheel and pointer input into
 * offsets. ScrollTo is the one place that sets the offset, and it limits it to the range from 0 to
 * content minus view. The thumb's size and position divide by the heights, so Input and Paint
 * first check IsNeeded.
 */
#include "host/dialogs/scroller.h"

namespace host {
namespace {

constexpr int kWheelNotch = 120;
constexpr int kLinesPerNotch = 3;
constexpr int kShortestThumb = 24;

}  // namespace

void Scroller::SetHeights(int view, int content) {
  view_ = view;
  content_ = content;
  // The old offset may lie beyond the new end.
  ScrollTo(offset_);
}

void Scroller::ScrollTo(int offset) {
  // The outer max wins when the content is shorter than the view, which gives 0.
  offset_ = std::max(0, std::min(offset, content_ - view_));
}

void Scroller::Reveal(int top, int bottom) {
  // If the range is taller than the view, its top wins. With a view of 100 at offset 0, revealing
  // 150 to 170 scrolls to 70.
  ScrollTo(std::min(top, std::max(offset_, bottom - view_)));
}

int Scroller::ThumbHeight() const {
  return std::max(kShortestThumb, static_cast<int>(double(view_) * view_ / content_));
}

int Scroller::ThumbTop() const {
  return static_cast<int>(double(view_ - ThumbHeight()) * offset_ / (content_ - view_));
}

bool Scroller::Input(const Gadget& gadget, const InputMessage& input) {
  if (!IsNeeded()) return false;
  if (input.IsMouse(BFM_INPUT_MOUSEWHEEL)) {
    // Multiplies before dividing so that parts of a notch count: a wheel value of 40 scrolls one
    // control height up.
    ScrollTo(offset_ - input.wheel * kLinesPerNotch * ControlHeight() / kWheelNotch);
    return true;
  }
  const PixelPoint press = gadget.ToLocal(input.screen);
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT) || press.x < gadget.Place().width - kScrollBarWidth) {
    return false;
  }
  const int in_thumb = press.y - ThumbTop();
  const bool on_thumb = in_thumb >= 0 && in_thumb < ThumbHeight();
  // A press on the thumb keeps hold of that point; a press elsewhere in the bar centres the thumb
  // on the pointer.
  const auto move_to = [&, grip = on_thumb ? in_thumb : ThumbHeight() / 2](PixelPoint screen) {
    const double fraction =
        double(gadget.ToLocal(screen).y - grip) / std::max(1, view_ - ThumbHeight());
    ScrollTo(static_cast<int>(std::clamp(fraction, 0.0, 1.0) * (content_ - view_)));
  };
  if (!on_thumb) move_to(input.screen);
  FollowPointer(move_to);
  return true;
}

void Scroller::Paint(const Gadget& gadget, Surface& surface, const Look& look) const {
  if (!IsNeeded()) return;
  const Rect& place = gadget.Place();
  const Rect thumb = {place.Right() - kScrollBarWidth, place.y + ThumbTop(), kScrollBarWidth,
                      ThumbHeight()};
  surface.FillRounded(thumb.Inset(3, 3), 3, Mix(look.rule, look.faint_text, 0.55));
}

}  // namespace host
