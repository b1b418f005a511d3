/*
 * Paints the plain gadgets of a dialog and turns clicks and keys into commands. SetValue replaces
 * a gadget's stored value without sending a command, while Input changes it and reports the edit
 * through SendCommand. While IsMixed holds, the value controls paint a placeholder, and an edit is
 * reported even if the stored value stays the same. RangedNumber clamps and rounds for the slider,
 * so setting and dragging obey the same limits.
 */
#include "host/dialogs/controls.h"

#include <strings.h>

#include <cmath>
#include <limits>
#include <utility>

#include "host/system/prompts.h"

namespace host {
namespace {

constexpr int kComboArrowRoom = 20;
constexpr int kKnobRadius = 6;

}  // namespace

void Separator::Paint(Surface& surface, const Look& look) {
  surface.Fill({Place().x, Place().Centre().y, Place().width, 1}, look.rule);
}

// Refuses a value that holds no String and leaves the label alone, which Checkbox::SetValue relies
// on. The content width is measured from the text, so a changed label needs a new layout.
bool Labelled::SetValue(const GeData& value) {
  if (!std::holds_alternative<String>(value.Stored())) return false;
  if (std::exchange(label_, value.GetString()) != label_) InvalidateLayout();
  return true;
}

void StaticText::Paint(Surface& surface, const Look& look) {
  // The masked bits must equal BFH_RIGHT exactly, so a text with the full BFH_FIT stays on the
  // left.
  const Align align = (Flags() & BFH_FIT) == BFH_RIGHT ? Align::kRight : Align::kLeft;
  PaintLabel(surface, IsMixed() ? kMixedText : Text(), Place().Inset(kTextInset, 0),
             IsMixed() ? look.faint_text : look.text, align);
}

void Heading::Paint(Surface& surface, const Look& look) {
  PaintLabel(surface, Text(), Place().Inset(kTextInset, 0), look.text, Align::kLeft, FONT_BOLD);
}

void Note::Paint(Surface& surface, const Look& look) {
  PaintLabel(surface, Text(), Place().Inset(kTextInset, 0), look.faint_text);
}

void Button::Paint(Surface& surface, const Look& look) {
  PaintBox(surface, Place(), look.control, look.edge);
  PaintLabel(surface, Text(), Place(), look.text, Align::kCentre);
}

bool Button::Input(const InputMessage& input) {
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT)) return false;
  SendCommand();
  return true;
}

// A String replaces the label and keeps the check mark; any other value is read as the state.
bool Checkbox::SetValue(const GeData& value) {
  if (!Labelled::SetValue(value)) checked_ = value.GetBool();
  return true;
}

void Checkbox::Paint(Surface& surface, const Look& look) {
  constexpr int kSide = 14;
  const Rect box = {Place().x, Place().y + (Place().height - kSide) / 2, kSide, kSide};
  const auto at = [&box](double x, double y) { return FinePoint{box.x + x, box.y + y}; };
  if (IsMixed()) {
    PaintBox(surface, box, look.field, look.accent);
    surface.Stroke(at(4, 6.5), at(9, 6.5), 2, look.accent);
  } else if (checked_) {
    PaintBox(surface, box, look.accent, look.accent);
    surface.Stroke(at(3.2, 7), at(5.5, 9.3), 1.7, look.on_accent);
    surface.Stroke(at(5.5, 9.3), at(10, 4), 1.7, look.on_accent);
  } else {
    PaintBox(surface, box, look.field, Mix(look.edge, look.faint_text, 0.4));
  }
  PaintLabel(surface, Text(), Place().Moved(kBoxRoom, 0), look.text);
}

bool Checkbox::Input(const InputMessage& input) {
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT)) return false;
  // A mixed box becomes checked whatever checked_ held; otherwise the click toggles it.
  checked_ = IsMixed() || !checked_;
  SendCommand();
  return true;
}

bool ColourField::SetValue(const GeData& value) {
  colour_ = value.GetVector();
  return true;
}

void ColourField::Paint(Surface& surface, const Look& look) {
  PaintBox(surface, Place(), look.field, look.edge);
  if (IsMixed()) return PaintLabel(surface, kMixedText, Place(), look.faint_text, Align::kCentre);
  surface.FillRounded(Place().Inset(3, 3), 1.5,
                      Mix(ToRgb8(colour_), look.field, IsEnabled() ? 0 : 0.7));
}

bool ColourField::Input(const InputMessage& input) {
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT)) return false;
  if (GeChooseColor(colour_)) SendCommand();
  return true;
}

void ComboBox::AddChoice(std::int32_t id, const String& text) {
  choices_.push_back({.id = id, .text = text});
  InvalidateLayout();
}

bool ComboBox::SetValue(const GeData& value) {
  // The current choice is the fallback for a value that gives no int32. An id without a choice is
  // stored too, and Text stays empty until AddChoice supplies it.
  chosen_ = value.GetInt32(chosen_);
  return true;
}

String ComboBox::Text() const {
  if (IsMixed()) return kMixedText;
  const auto chosen = std::ranges::find(choices_, chosen_, &MenuItem::id);
  return chosen == choices_.end() ? String() : chosen->text;
}

Size ComboBox::ContentSize() {
  int widest = 0;
  for (const MenuItem& choice : choices_) widest = std::max(widest, LabelWidth(choice.text));
  return {widest + 2 * kTextInset + kComboArrowRoom, ControlHeight()};
}

void ComboBox::Paint(Surface& surface, const Look& look) {
  const Rect& box = Place();
  PaintBox(surface, box, look.control, HasFocus() ? look.accent : look.edge);
  const int inset = kTextInset + 2;
  PaintLabel(surface, Text(),
             {box.x + inset, box.y, box.width - inset - kComboArrowRoom, box.height},
             IsMixed() ? look.faint_text : look.text);
  PaintChevron(surface, {box.Right() - kComboArrowRoom / 2 - 1, box.Centre().y}, Direction::kDown,
               3, look.text);
}

bool ComboBox::Input(const InputMessage& input) {
  if (input.IsMouse(BFM_INPUT_MOUSELEFT)) {
    if (const std::optional<std::int32_t> id = ChooseFromMenu(choices_)) Choose(*id);
  } else if (input.IsKey(KEY_UP) || input.IsKey(KEY_DOWN)) {
    Step(input.IsKey(KEY_DOWN) ? 1 : -1);
  } else if (input.IsKey() && type_ahead_ && !input.text.IsEmpty()) {
    TypeAhead(input.text);
  } else {
    return false;
  }
  return true;
}

void ComboBox::Choose(std::int32_t id) {
  // A mixed combo sends even for the id it already stores, because the other values it stands for
  // may differ.
  if (std::exchange(chosen_, id) != id || IsMixed()) SendCommand();
}

// Moves by one entry without wrapping: from index 2 of 3, down gives 3 and is ignored. If the
// stored id is not among the choices, either direction picks the first.
void ComboBox::Step(int direction) {
  const auto current = std::ranges::find(choices_, chosen_, &MenuItem::id);
  const std::ptrdiff_t next =
      current == choices_.end() ? 0 : current - choices_.begin() + direction;
  if (next >= 0 && next < std::ssize(choices_)) Choose(choices_[next].id);
}

// With Blue, Black and Red, typing b, l, a ends on Black through the prefix "bla". A following r
// finds no "blar", so "r" alone is tried and picks Red. If neither matches, typed_ and the choice
// stay as they are.
void ComboBox::TypeAhead(const String& text) {
  // Letters that continue no choice start a new search.
  for (const std::string& start : {typed_ + text.Utf8(), text.Utf8()}) {
    const auto match = std::ranges::find_if(choices_, [&start](const MenuItem& choice) {
      return strncasecmp(choice.text.Utf8().c_str(), start.c_str(), start.size()) == 0;
    });
    if (match == choices_.end()) continue;
    typed_ = start;
    Choose(match->id);
    return;
  }
}

void RangedNumber::SetRange(const NumberRange& range) {
  range_ = range;
  MoveTo(number_);
}

bool RangedNumber::Assign(const GeData& value) {
  const bool is_float = std::holds_alternative<double>(value.Stored());
  // The NaN fallback marks a value that is not numeric, which is refused before a field changes. A
  // stored NaN is told apart by is_float and becomes 0.
  const double number = value.GetFloat(std::numeric_limits<double>::quiet_NaN());
  if (std::isnan(number) && !is_float) return false;
  is_integer_ = !is_float;
  MoveTo(std::isnan(number) ? 0 : number);
  return true;
}

bool RangedNumber::MoveTo(double number) {
  // The order of the arguments matters: a NaN fails both comparisons and comes out as the minimum,
  // where std::clamp would hand it on.
  number = std::max(range_.minimum, std::min(number, range_.maximum));
  if (is_integer_) number = GeData(std::round(number)).GetInt32();
  return std::exchange(number_, number) != number;
}

GeData RangedNumber::Value() const {
  return is_integer_ ? GeData(static_cast<std::int32_t>(number_)) : GeData(number_);
}

Rect Slider::Track() const {
  // Leaves the knob's radius and one pixel free at both ends: a gadget 100 wide gets a track 86
  // wide that starts 7 in.
  return {Place().x + kKnobRadius + 1, Place().Centre().y - 2, Place().width - 2 * kKnobRadius - 2,
          4};
}

void Slider::Paint(Surface& surface, const Look& look) {
  const NumberRange& range = number_.Range();
  const double span = range.maximum - range.minimum;
  Rect track = Track();
  surface.FillRounded(track, 2, look.edge);
  if (IsMixed()) return;
  // An empty range has no span to divide by and puts the knob at the left end. With 0 to 100, the
  // value 25 and 86 pixels, 21.5 is cut to 21.
  track.width = span > 0 ? int((number_.Number() - range.minimum) / span * track.width) : 0;
  surface.FillRounded(track, 2, look.accent);
  const FinePoint knob = {track.Right() - 0.5, track.y + 1.5};
  surface.FillCircle(knob, kKnobRadius, look.accent);
  surface.FillCircle(knob, kKnobRadius - 1.5, look.on_accent);
}

bool Slider::MoveKnobTo(PixelPoint screen) {
  const NumberRange& range = number_.Range();
  const double fraction = double(Place().x + ToLocal(screen).x - Track().x) / Track().width;
  // The right end gives the exact maximum, which the steps may miss: with 0 to 10 in steps of 4, a
  // fraction of 0.9 gives 9 and rounds to 8. Left of the track the fraction is negative, and
  // MoveTo clamps to the minimum.
  if (fraction >= 1) return number_.MoveTo(range.maximum);
  const double way = fraction * (range.maximum - range.minimum);
  return number_.MoveTo(range.minimum +
                        (range.step > 0 ? std::round(way / range.step) * range.step : way));
}

bool Slider::Input(const InputMessage& input) {
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT)) return false;
  BaseContainer in_drag;
  in_drag.SetData(BFM_ACTION_INDRAG, true);
  const auto drag_to = [&](PixelPoint screen) {
    if (MoveKnobTo(screen)) SendCommand(in_drag);
  };
  // The press itself already moves the knob. Messages marked as in-drag go out when the number
  // changes; the plain command at the end follows even if nothing moved.
  drag_to(input.screen);
  FollowPointer(drag_to);
  SendCommand();
  return true;
}

}  // namespace host
