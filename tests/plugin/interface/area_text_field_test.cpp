/*
 * Drives a text field inside a user area with real presses, keys and timer ticks. NameBox passes
 * its events on to the field, and the tests watch the selection, the caret and the drawn pieces
 * from outside. The box is declared before the dialog that shows it, so it is built earlier and
 * destroyed later.
 */
#include "plugin/interface/area_text_field.h"

#include <random>

#include "plugin/interface/area_action.h"
#include "tests/support/window_fixture.h"

namespace kavel {
namespace {

constexpr std::int32_t kArea = 1000;
constexpr int kTextX = 20;

// A press opens the field; losing the focus closes it.
struct NameBox : host::GeUserArea {
  bool Init() override {
    // The tick of 60 ms serves both blinking and the check of the focus, so a lost focus is
    // noticed at most one tick late.
    SetTimer(60);
    return true;
  }
  void DrawMsg() override { field.Draw({kTextX, 2}, {Colour(1)}, {Colour(1), kAccentBlue}); }
  bool InputEvent(const host::BaseContainer& message) override {
    const auto input = host::InputMessage::From(message);
    // The result tells the host whether the field used the key.
    if (input.IsKey()) return field.HandleKey(input, input.text.Utf8());
    if (!field.IsOpen()) field.Open("00é00");
    // Runs for the opening press too, so that press already places the caret. Input arrives in
    // screen coordinates, while the field works in those of the area.
    field.Press(Global2Local(input.screen).x, input.Shift());
    return true;
  }
  void Timer() override { field.LostFocus() ? field.Close() : field.Blink(); }
  bool Message(const host::BaseContainer& message, host::BaseContainer& result) override {
    // Empty unless the message asks for the cursor. From kTextX on the box gives no answer of its
    // own.
    const std::optional<host::PixelPoint> at = CursorRequest(*this, message);
    return at && at->x < kTextX && AnswerCursor(result, host::MOUSE_ARROW_H);
  }

  AreaTextField field{*this, 480};
};

class TextField : public host::WindowTest {
 protected:
  // Closes the dialog while the box it draws is still alive.
  ~TextField() override { dialog_.Close(); }

  NameBox box_;
  const InlineTextEdit& edit_ = box_.field.Edit();
  host::ScriptedDialog dialog_{
      [this](host::GeDialog& d) { d.AddUserArea(kArea, host::kScaleBoth, box_); }};
  host::WindowDriver window_ = dialog_.Show({400, 20});
};

TEST_F(TextField, ThePressThatOpensItPlacesTheCaretAndADragSelects) {
  // Digits are 7 wide, so a press 8 into the text falls beside the boundary after the first 0, and
  // the drag to 22 ends beside the one after é.
  window_.Drag(kArea, {{kTextX + 8, 9}, {kTextX + 9, 9}, {kTextX + 22, 9}});
  EXPECT_EQ(edit_.Selection(), "0é");
  // Shift keeps the anchor of the drag, and a press far right of the text counts as its end.
  window_.Click(kArea, host::PixelPoint{300, 9}, {.qualifier = host::QSHIFT});
  EXPECT_EQ(edit_.Selection(), "0é00");
  EXPECT_EQ(window_.DrawnTexts(kArea), (std::vector<std::string>{"0", "0é00"}));
}

TEST_F(TextField, BlinksAndNoticesTheLossOfTheFocus) {
  window_.Click(kArea);
  // The blink interval is 480 ms, or eight ticks: the caret shows until 479 and is gone one
  // millisecond later. The key press below brings it back at once.
  host::RunFor(479);
  EXPECT_TRUE(box_.field.CaretX());
  host::RunFor(1);
  EXPECT_FALSE(box_.field.CaretX());
  window_.Key(host::KEY_LEFT);
  EXPECT_TRUE(box_.field.CaretX());
  window_.ClearFocus();
  host::RunFor(60);
  EXPECT_FALSE(box_.field.IsOpen());
}

TEST_F(TextField, AfterRandomKeysTheTextIsValidAndTheCaretEndsItsPrefix) {
  // KEY_LEFT stands here twice and comes up twice as often as any other key, which keeps the caret
  // moving back into the text.
  const std::int32_t keys[] = {host::KEY_LEFT, host::KEY_RIGHT,  host::KEY_HOME,     host::KEY_END,
                               host::KEY_LEFT, host::KEY_DELETE, host::KEY_BACKSPACE};
  // The last two entries are incomplete UTF-8, which must not get into the text, even when one
  // follows the other.
  const char* const texts[] = {"W", "i", "é", "–", "📽", "\xE2\x80", "\xA9"};
  // The fixed seed makes every run press the same keys.
  std::mt19937 random(15);
  window_.Click(kArea);
  for (int i = 0; i < 2000; ++i) {
    if (random() % 2 == 0) {
      window_.Key(0, 0, texts[random() % std::size(texts)]);
    } else {
      const std::int32_t qualifier = random() % 4 == 0 ? host::QSHIFT : 0;
      window_.Key(keys[random() % std::size(keys)], qualifier);
    }
    host::RunUntilIdle();
    const std::string prefix = edit_.text.substr(0, edit_.caret);
    // Invalid bytes would not survive the way through host::String and back. The same test on the
    // prefix shows that the caret never stands inside a character.
    ASSERT_EQ(host::String(edit_.text).Utf8(), edit_.text);
    ASSERT_EQ(host::String(prefix).Utf8(), prefix);
    ASSERT_EQ(box_.field.CaretX(), kTextX + box_.DrawGetTextWidth(prefix));
  }
}

TEST_F(TextField, TheCursorIsAskedForInTheAreasCoordinates) {
  EXPECT_EQ(window_.Hover(kArea, {kTextX - 1, 5}), host::MOUSE_ARROW_H);
  EXPECT_EQ(window_.Hover(kArea, {kTextX, 5}), 0);
}

}  // namespace
}  // namespace kavel
