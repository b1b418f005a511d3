/*
 * Edits one line of text and turns it into values. Keys and the mouse change a caret, an anchor
 * and a vector of code points in Field; what lies between caret and anchor is the selection, and
 * each change by the user goes through ReplaceSelection, which ends in Edited. TextField sends a
 * command there, while the committing fields only note that typing began and hold the text back
 * until Commit. Commit lets Take read the text, shows the resulting value through Revert and then
 * sends the command. Values set from code reach the text through Show and send nothing.
 */
#include "host/dialogs/fields.h"

#include <charconv>
#include <cmath>
#include <numbers>
#include <utility>

#include "host/system/prompts.h"

namespace host {
namespace {

constexpr int kArrowsWidth = 14;

struct Unit {
  double per_value;
  const char* suffix;
};

Unit UnitOf(NumberFormat format) {
  switch (format) {
    case NumberFormat::kPercent:
      return {100, " %"};
    case NumberFormat::kDegrees:
      return {180 / std::numbers::pi, " °"};
    case NumberFormat::kLength:
      return {1, " cm"};
    case NumberFormat::kPlain:
      break;
  }
  return {1, ""};
}

// Up to three decimals; large numbers get fewer, to fit their field.
std::string NumberText(double number) {
  char buffer[400];  // holds every double
  const int decimals = std::abs(number) < 1000 ? 3 : std::abs(number) < 10000 ? 2 : 1;
  // Without this, a small negative number such as -0.0002 would come out as "-0".
  const double rounded = std::abs(number) < 0.0005 ? 0 : number;
  std::string text(
      buffer,
      std::to_chars(buffer, std::end(buffer), rounded, std::chars_format::fixed, decimals).ptr);
  // There is at least one decimal, so the point protects the zeros of the whole part: 1200 goes
  // from "1200.00" to "1200." and then to "1200".
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

// The number that the text starts with; a comma counts as the decimal point.
std::optional<double> LeadingNumber(std::string text) {
  std::ranges::replace(text, ',', '.');
  // from_chars accepts neither leading spaces nor a plus sign. It stops at the first character
  // that does not fit, so "+12,5 cm" gives 12.5.
  text.erase(0, text.find_first_not_of(" +"));
  double number = 0;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  if (read.ec != std::errc() || !std::isfinite(number)) return {};
  return number;
}

}  // namespace

String Field::Between(int first, int end) const {
  std::string text;
  for (int i = first; i < end; ++i) text += characters_[i];
  return text;
}

void Field::Show(const String& text) {
  // Setting the text that is already there must not move the caret, for instance when a module
  // sets a string that it has just read from the field.
  if (text == Text()) return;
  characters_.clear();
  caret_ = 0;
  Insert(text);
}

void Field::SetCaret(int position) {
  caret_ = anchor_ = std::clamp(position, 0, Length());
}

void Field::FocusChanged(bool focused) {
  caret_ = Length();
  anchor_ = focused ? 0 : caret_;
}

int Field::XOf(int index) const {
  // A text that is too long scrolls to keep the caret in sight.
  const Rect box = TextBox();
  // If the text before the caret is 120 pixels wide and the box 100, the scroll is 21, which puts
  // the caret on the last pixel column of the box. Without the focus the text shows from its
  // start.
  const int scroll = HasFocus() ? std::max(0, LabelWidth(Between(0, caret_)) - box.width + 1) : 0;
  return box.x - scroll + LabelWidth(Between(0, index));
}

int Field::IndexAt(PixelPoint screen) const {
  const int x = Place().x + ToLocal(screen).x;
  int index = 0;
  for (int left = XOf(0); index < Length(); ++index) {
    const int width = LabelWidth(characters_[index]);
    // The left half of a character puts the caret before it, the right half after it.
    if (x <= left + width / 2) break;
    left += width;
  }
  return index;
}

void Field::Paint(Surface& surface, const Look& look) {
  PaintBox(surface, Place(), look.field, HasFocus() ? look.accent : look.edge);
  const Rect box = TextBox();
  surface.SetClip(Intersection(Visible(), box.Inset(-1, 0)));
  if (IsMixed()) return PaintLabel(surface, kMixedText, box, look.faint_text);
  if (characters_.empty()) PaintLabel(surface, placeholder_, box, look.faint_text);

  const auto span = [&](int first, int end) {
    return Rect{XOf(first), box.y, XOf(end) - XOf(first), box.height};
  };
  PaintLabel(surface, Text(), span(0, Length()), look.field_text);
  if (!HasFocus()) return;
  const auto [first, end] = std::minmax(caret_, anchor_);
  if (first == end) {
    return surface.Fill({XOf(caret_), box.y + 3, 1, box.height - 6}, look.field_text);
  }
  surface.Fill(span(first, end).Inset(0, 3), look.accent);
  PaintLabel(surface, Between(first, end), span(first, end), look.on_accent);
}

bool Field::Input(const InputMessage& input) {
  if (input.IsMouse(BFM_INPUT_MOUSELEFT)) {
    Press(input);
    return true;
  }
  if (!input.IsKey()) return false;
  // Caret keys come before the Ctrl test, so they work with Ctrl held too. Other Ctrl keys end in
  // Shortcut and are not inserted as text.
  if (MoveCaret(input)) return true;
  if (input.Ctrl()) return Shortcut(input.channel);
  if (input.IsKey(KEY_BACKSPACE) || input.IsKey(KEY_DELETE)) {
    const int step = input.IsKey(KEY_DELETE) ? 1 : -1;
    // With nothing selected, the anchor steps over one character, which becomes the selection to
    // delete. At the end of the text in that direction it stays put, and ReplaceSelection does
    // nothing.
    if (caret_ == anchor_) anchor_ = std::clamp(caret_ + step, 0, Length());
    ReplaceSelection({});
    return true;
  }
  if (input.text.IsEmpty()) return false;
  ReplaceSelection(input.text);
  return true;
}

void Field::Press(const InputMessage& input) {
  if (input.double_click) return Field::FocusChanged(true);
  caret_ = IndexAt(input.screen);
  if (!input.Shift()) anchor_ = caret_;
  // The anchor stays behind while the caret follows the pointer. In a focused field XOf scrolls by
  // the caret, so dragging moves a long text along.
  FollowPointer([this](PixelPoint screen) { caret_ = IndexAt(screen); });
}

bool Field::MoveCaret(const InputMessage& key) {
  // With a selection from 2 to 5, Left goes to 2 and Right to 5 instead of one step from the
  // caret. With Shift the anchor stays and the selection grows or shrinks.
  const bool collapses = caret_ != anchor_ && !key.Shift();
  if (key.channel == KEY_LEFT) {
    caret_ = collapses ? std::min(caret_, anchor_) : std::max(caret_ - 1, 0);
  } else if (key.channel == KEY_RIGHT) {
    caret_ = collapses ? std::max(caret_, anchor_) : std::min(caret_ + 1, Length());
  } else if (key.channel == KEY_HOME || key.channel == KEY_END) {
    caret_ = key.channel == KEY_HOME ? 0 : Length();
  } else {
    return false;
  }
  if (!key.Shift()) anchor_ = caret_;
  return true;
}

bool Field::Shortcut(std::int32_t key) {
  const std::int32_t letter = key >= 'a' && key <= 'z' ? key - 'a' + 'A' : key;
  if (letter == 'A') {
    Field::FocusChanged(true);
  } else if (letter == 'V') {
    if (const std::optional<String> text = GetStringFromClipboard()) ReplaceSelection(*text);
  } else if ((letter == 'C' || letter == 'X') && caret_ != anchor_) {
    CopyStringToClipboard(Between(std::min(caret_, anchor_), std::max(caret_, anchor_)));
    if (letter == 'X') ReplaceSelection({});
  } else {
    return false;
  }
  return true;
}

void Field::ReplaceSelection(const String& text) {
  // Backspace at the start of the text, or pasting an empty string, therefore counts as no edit
  // and sends no command.
  if (caret_ == anchor_ && text.IsEmpty()) return;
  const int first = std::min(caret_, anchor_);
  characters_.erase(characters_.begin() + first, characters_.begin() + std::max(caret_, anchor_));
  caret_ = first;
  Insert(text);
  SetMixed(false);
  // Edited comes last because it may send a command, and the module must then find the new text
  // and a caret that fits it.
  Edited();
}

void Field::Insert(const String& text) {
  for (const char byte : text.Utf8()) {
    const auto code = static_cast<unsigned char>(byte);
    // A UTF-8 continuation byte belongs to the character just inserted: the bytes C3 A9 make one
    // entry and move the caret once.
    if ((code & 0xC0) == 0x80) {
      characters_[caret_ - 1] += byte;
    } else {
      characters_.emplace(characters_.begin() + caret_++, 1, code < ' ' ? ' ' : byte);
    }
  }
  anchor_ = caret_;
}

bool TextField::Input(const InputMessage& input) {
  if (!input.IsKey(KEY_DOWN) && !input.IsKey(KEY_UP)) return Field::Input(input);
  // SendCommand would end the mixed state and report a value that the user never chose, so the key
  // is swallowed.
  if (IsMixed()) return true;
  BaseContainer message;
  message.SetData(input.IsKey(KEY_DOWN) ? BFM_ACTION_KEY_DOWN : BFM_ACTION_KEY_UP, true);
  SendCommand(std::move(message));
  return true;
}

bool TextField::SetValue(const GeData& value) {
  if (!std::holds_alternative<String>(value.Stored())) return false;
  Show(value.GetString());
  return true;
}

bool CommittingField::Input(const InputMessage& input) {
  // Enter and Escape are taken only while something typed is pending; otherwise they go on to
  // Field like other keys.
  if (typing_ && input.IsKey(KEY_ENTER)) {
    Commit();
  } else if (typing_ && input.IsKey(KEY_ESC)) {
    Revert();
  } else {
    return Field::Input(input);
  }
  return true;
}

void CommittingField::FocusChanged(bool focused) {
  Field::FocusChanged(focused);
  if (!focused) Commit();
}

void CommittingField::Revert() {
  Show(ValueText());
  typing_ = false;
}

void CommittingField::Update(bool changed) {
  // When nothing is being typed, even an equal value renews the text, because SetRange may have
  // changed the unit without touching what is shown.
  if (changed || !typing_ || !HasFocus()) Revert();  // a hidden field has lost it unnoticed
}

void CommittingField::Commit() {
  if (!typing_) return;
  const bool taken = Take(Text());
  // Shows the value in its own format, or the old value if Take refused the text. It also clears
  // typing_ before the command goes out, so a loss of focus during the callback cannot commit
  // twice.
  Revert();
  if (taken) SendCommand();
}

bool ParameterTextField::SetValue(const GeData& value) {
  Update(std::exchange(value_, value.GetString()) != value.GetString());
  return true;
}

bool ParameterTextField::Take(const String& text) {
  value_ = text;
  return true;
}

double UnitsPerValue(NumberFormat format) {
  return UnitOf(format).per_value;
}

Rect NumberField::TextBox() const {
  Rect box = Field::TextBox();
  // Field has already inset the box by kTextInset + 2, so only the rest of the arrows' width comes
  // off. The text then ends 16 pixels from the right edge, two short of the arrows.
  if (arrows_) box.width -= kArrowsWidth - kTextInset;
  return box;
}

String NumberField::ValueText() const {
  const Unit unit = UnitOf(number_.Range().format);
  return NumberText(number_.Number() * unit.per_value) + unit.suffix;
}

bool NumberField::Take(const String& text) {
  const std::optional<double> typed = LeadingNumber(text.Utf8());
  // The inverse of ValueText: 50 typed into a percent field becomes 0.5.
  if (typed) number_.MoveTo(*typed / UnitsPerValue(number_.Range().format));
  return typed.has_value();
}

bool NumberField::SetValue(const GeData& value) {
  const double before = number_.Number();
  if (!number_.Assign(value)) return false;
  // Compares the numbers held before and after, not the one passed in, so a value that leaves the
  // number as it was keeps half-typed text.
  Update(number_.Number() != before);
  return true;
}

void NumberField::Paint(Surface& surface, const Look& look) {
  Field::Paint(surface, look);
  if (!arrows_) return;
  // Field::Paint left the clip at the text box, which excludes the arrows.
  surface.SetClip(Visible());
  const int x = Place().Right() - kArrowsWidth / 2 - 2;
  PaintChevron(surface, {x, Place().Centre().y - 4}, Direction::kUp, 2.3, look.faint_text);
  PaintChevron(surface, {x, Place().Centre().y + 3}, Direction::kDown, 2.3, look.faint_text);
}

bool NumberField::Input(const InputMessage& input) {
  const PixelPoint at = ToLocal(input.screen);
  if (input.IsMouse(BFM_INPUT_MOUSELEFT) && arrows_ && at.x >= Place().width - kArrowsWidth) {
    Step(at.y < Place().height / 2 ? 1 : -1);
  } else if (input.IsKey(KEY_UP) || input.IsKey(KEY_DOWN)) {
    Step(input.IsKey(KEY_UP) ? 1 : -1);
  } else {
    return CommittingField::Input(input);
  }
  return true;
}

void NumberField::Step(int direction) {
  // The step starts from what was typed: 5 typed over an old 2, then Up with a step of 1, gives 6
  // and sends a command for each of the two values.
  Commit();
  number_.MoveTo(number_.Number() + direction * number_.Range().step);
  Revert();
  SendCommand();
}

}  // namespace host
