/*
 * Drives scripted dialogs from both sides: the dialog object sets and reads values, while a window
 * driver clicks, types and drags like a user. The fixture opens one dialog with text, number,
 * slider, checkbox, combo and button gadgets, and its tests compare stored values, recorded
 * commands and the drawn state. Popup menus take their answers from a queue filled beforehand. The
 * tree view runs over a small array-backed model that can close its own dialog during a click.
 */
#include <limits>
#include <numbers>

#include "host/dialogs/tree_view.h"
#include "tests/support/window_fixture.h"

namespace host {
namespace {

enum : std::int32_t { kText = 10, kNumber, kSlider, kCheck, kCombo, kButton, kGroup, kTree };

using Ids = std::vector<std::int32_t>;

class Gadgets : public WindowTest {
 protected:
  // Runs before the members are destroyed, so the dialog closes while both it and its driver still
  // exist.
  ~Gadgets() override { dialog_.Close(); }

  ScriptedDialog dialog_{[](GeDialog& d) {
    d.AddEditText(kText, BFH_SCALEFIT, "Search");
    d.AddEditNumberArrows(kNumber, BFH_LEFT, 70);
    d.AddSlider(kSlider, BFH_LEFT, 214);
    d.GroupBegin(kGroup, BFH_SCALEFIT, {.columns = 3, .title = "Options"});
    d.AddCheckbox(kCheck, BFH_LEFT, "Frame");
    d.AddComboBox(kCombo, BFH_SCALEFIT, 0, true);
    d.AddButton(kButton, BFH_RIGHT, "Apply");
    d.GroupEnd();
    // Choices get the ids 0 to 3 in list order, so "Orlisca" is 2 and "Nubrel" is 3; the tests
    // compare the combo value with these.
    int id = 0;
    for (const char* brand : {"All brands", "Norvessa", "Orlisca", "Nubrel"}) {
      d.AddChild(kCombo, id++, brand);
    }
  }};
  // Must stay declared after dialog_: members are initialised in declaration order, and this one
  // calls Show on it.
  WindowDriver window_ = dialog_.Show({300, 0});
};

TEST_F(Gadgets, OnlyTheUserSendsCommands) {
  // The number field keeps the fraction of 2.9, but reading it as an integer cuts it to 2 instead
  // of rounding to 3.
  EXPECT_TRUE(dialog_.SetString(kText, "a") && dialog_.SetBool(kCheck, true) &&
              dialog_.SetInt32(kCombo, 2) && dialog_.SetFloat(kNumber, 2.9));
  EXPECT_EQ(dialog_.GetInt32(kNumber), 2);
  EXPECT_EQ(window_.State(kCombo).text, "Orlisca");
  EXPECT_TRUE(dialog_.commands.empty());

  window_.Click(kCheck);
  window_.Choose(kCombo, "All brands");
  window_.Click(kButton);
  EXPECT_EQ(dialog_.commands, (Ids{kCheck, kCombo, kButton}));
  EXPECT_EQ(dialog_.GetBool(kCheck), false);
  EXPECT_EQ(dialog_.GetInt32(kCombo), 0);
  // No gadget has the id 99, and the answer is an empty optional, so a missing gadget can be told
  // from a value of 0.
  EXPECT_EQ(dialog_.GetInt32(99), std::nullopt);

  // Disabling the group also reaches the button inside it, which then refuses the click.
  dialog_.Enable(kGroup, false);
  EXPECT_FALSE(window_.Click(kButton));
}

TEST_F(Gadgets, ATextFieldEditsByCharacterAndReportsEveryChange) {
  window_.Enter(kText, "Façade");
  // The ç takes two bytes in UTF-8, so six commands show that typing is counted in characters.
  EXPECT_EQ(dialog_.commands.size(), 6u);
  // The caret stands behind "Faç", so Backspace leaves "Faade" with the caret at 2. Shift+End
  // selects "ade", Ctrl+X cuts it to leave "Fa", and after Home Ctrl+V puts it in front.
  dialog_.SetCaret(kText, 3);
  window_.Key(KEY_BACKSPACE);
  window_.Key(KEY_END, QSHIFT);
  window_.Key('x', QCTRL, "x");
  window_.Key(KEY_HOME);
  window_.Key('V', QCTRL);
  EXPECT_EQ(dialog_.GetString(kText), "adeFa");

  window_.Drag(kText, {{6 + 7, 10}, {250, 10}});  // from behind the "a"
  // The drag ends far right of the text and so selects "deFa"; the typed character replaces that
  // selection.
  window_.Type("!");
  EXPECT_EQ(dialog_.GetString(kText), "a!");

  // A single-line field has no use for the Down key and passes it on in a message, whereas Tab
  // moves the focus to the next gadget.
  window_.Key(KEY_DOWN);
  EXPECT_TRUE(dialog_.last_message.GetBool(BFM_ACTION_KEY_DOWN));
  window_.Key(KEY_TAB);
  EXPECT_TRUE(window_.State(kNumber).focused);
}

TEST_F(Gadgets, ANumberFieldClampsAndConvertsWhatIsTyped) {
  const struct {
    NumberRange range;
    const char* typed;
    double value;
    const char* shown;
  } cases[] = {
      {{}, "2,5", 2.5, "2.5"},
      {{}, "-1200", -1200, "-1200"},
      {{0, 10}, "11 m", 10, "10"},
      {{}, "wide", 1, "1"},
      {{}, "nan", 1, "1"},
      {{0, 1, 0.01, NumberFormat::kPercent}, "30", 0.3, "30 %"},
      {{.format = NumberFormat::kDegrees}, "90", std::numbers::pi / 2, "90 °"},
  };
  for (const auto& [range, typed, value, shown] : cases) {
    // Starting every case from 1 makes unusable input visible: "wide" and "nan" leave the 1 in
    // place, while "11 m" is read as 11 and clamped to 10. Percent and degrees differ between text
    // and value: 30 is stored as 0.3 and 90 as half pi.
    dialog_.SetFloat(kNumber, 1, range);
    window_.Enter(kNumber, typed);
    EXPECT_DOUBLE_EQ(*dialog_.GetFloat(kNumber), value) << typed;
    EXPECT_EQ(window_.State(kNumber).text, shown);
  }
  // With a step of 5, the upper arrow takes 8 to 13, which the range cuts to 10; the lower arrow
  // then gives 5.
  dialog_.SetInt32(kNumber, 8, NumberRange{0, 10, 5});
  window_.Click(kNumber, PixelPoint{65, 4});
  EXPECT_EQ(window_.State(kNumber).value, GeData(10));
  window_.Click(kNumber, PixelPoint{65, 15});
  EXPECT_EQ(window_.State(kNumber).value, GeData(5));
}

TEST_F(Gadgets, ANumberThatIsNotANumberReplacesTheOneBefore) {
  const NumberRange percent = {0, 1, 0.01, NumberFormat::kPercent};
  for (const std::int32_t field : {kNumber, kSlider}) {
    // Stores a 1 first, so that the 0 read below proves that the NaN replaced the value and was
    // not just ignored.
    dialog_.SetFloat(field, 1, percent);
    dialog_.SetFloat(field, std::numeric_limits<double>::quiet_NaN(), percent);
    EXPECT_EQ(dialog_.GetFloat(field), 0);
  }
  EXPECT_EQ(window_.State(kNumber).text, "0 %");
}

TEST_F(Gadgets, AHiddenFieldForgetsWhatWasBeingTyped) {
  dialog_.SetFloat(kNumber, 1);
  window_.Click(kNumber);
  window_.Type("5");
  dialog_.HideElement(kNumber, true);
  // Sets the same 1 as before the typing, so a "5" shown afterwards could only come from an edit
  // that outlived the hiding.
  dialog_.SetFloat(kNumber, 1);
  dialog_.HideElement(kNumber, false);
  EXPECT_EQ(window_.State(kNumber).text, "1");
}

TEST_F(Gadgets, ASliderFollowsADragAndEndsItWithAPlainCommand) {
  dialog_.SetInt32(kSlider, 0, NumberRange{0, 50000, 100});
  std::vector<std::pair<int, bool>> sent;
  dialog_.on_command = [&](std::int32_t) {
    sent.emplace_back(*dialog_.GetInt32(kSlider), dialog_.last_message.GetBool(BFM_ACTION_INDRAG));
  };
  // The track starts at x = 7, so 100 of its 200 pixels give 25000 and 50 give 12500; x = 900 is
  // clamped to the end. The release repeats the last value without the drag flag.
  window_.Drag(kSlider, {{7 + 100, 10}, {7 + 50, 30}, {900, 10}});  // the track is 200 long
  EXPECT_EQ(sent, (decltype(sent){{25000, true}, {12500, true}, {50000, true}, {50000, false}}));
}

TEST_F(Gadgets, AComboBoxFollowsTypedLetters) {
  dialog_.Activate(kCombo);
  window_.Type("nu");
  EXPECT_EQ(window_.State(kCombo).text, "Nubrel");
  // No entry starts with "nuo", so the letter begins a new search and finds "Orlisca".
  window_.Type("o");
  EXPECT_EQ(window_.State(kCombo).text, "Orlisca");
  window_.Key(KEY_UP);
  EXPECT_EQ(dialog_.GetInt32(kCombo), 1);
}

TEST_F(Gadgets, ThePictureFollowsTheThemeAndSurvivesAMissingColour) {
  Theme incomplete = Theme::Light();
  // Without its own edit colour the light theme falls back to 30, 30, 30 for the field, the same
  // as the dark theme, but keeps its own background.
  incomplete.colours.erase(COLOR_BG_EDIT);
  const std::pair<Theme, Rgb8> cases[] = {
      {Theme::Dark(), {30, 30, 30}}, {Theme::Light(), {250, 250, 250}}, {incomplete, {30, 30, 30}}};
  for (const auto& [theme, field] : cases) {
    SetTheme(theme);
    EXPECT_EQ(window_.Pixel(kText, {200, 10}), field);
    EXPECT_EQ(window_.Picture()->GetPixel(3, 60), theme.colours.at(COLOR_BG));
    EXPECT_EQ(window_.Picture(kButton)->GetWidth(), window_.State(kButton).place.width);
  }
}

TEST(PopupMenu, IsAnsweredByIdOrTextAndCountsWhatIsNot) {
  Session session;
  const Menu menu = {{.id = 1, .text = "Stage"},
                     {},
                     {.text = "Group", .children = {{.id = 7, .text = "Stage", .ticked = true}}}};
  AnswerMenu("Group/Stage");
  AnswerMenu(1);
  DismissMenu();
  AnswerMenu("Group");
  // The path picks 7, the id picks 1 and the dismissal gives 0. "Group" only names a submenu and
  // the fifth call finds no answer left, so both give 0 and are the two counted as unanswered; a
  // dismissal is not counted.
  for (const std::int32_t chosen : {7, 1, 0, 0, 0}) EXPECT_EQ(ShowPopupMenu(menu), chosen);
  EXPECT_EQ(ShownMenus().back(), menu);
  EXPECT_EQ(session.End(), (std::map<std::string, int>{{"unanswered prompt", 2}}));
}

// 50 numbered rows; the first has the second as its child.
struct NumberedRows : TreeViewFunctions {
  // A row handle is the address of a char in the array, so its distance from the start is the row
  // number.
  int Index(TreeRow row) { return static_cast<int>(static_cast<char*>(row) - rows); }
  TreeRow GetFirst() override { return rows; }
  TreeRow GetNext(TreeRow row) override {
    const int index = Index(row);
    // Row 0 goes on to row 2, since max(1, 2) skips its child; row 1 is an only child and row 49
    // the last, so neither has a successor.
    return index == 1 || index == 49 ? nullptr : rows + std::max(index + 1, 2);
  }
  TreeRow GetDown(TreeRow row) override { return row == rows ? rows + 1 : nullptr; }
  // One flag serves every row, which is enough because only row 0 has a child.
  bool IsOpened(TreeRow) override { return opened; }
  void Open(TreeRow, bool open) override { opened = open; }
  String GetName(TreeRow row) override { return String::FromInt(Index(row)); }
  bool IsSelected(TreeRow row) override { return row == selected; }
  void Select(TreeRow row) override { selected = row; }
  bool MouseDown(TreeRow, std::int32_t) override {
    // Closes the dialog in the middle of the view's own mouse handling when a test has set the
    // pointer.
    if (closes != nullptr) closes->Close();
    return false;
  }

  char rows[50] = {};
  TreeRow selected = nullptr;
  bool opened = false;
  GeDialog* closes = nullptr;
};

using TreeView = WindowTest;

TEST_F(TreeView, FoldsScrollsSelectsAndMayCloseItsDialog) {
  NumberedRows rows;
  ScriptedDialog dialog([&rows](GeDialog& d) { d.AddTreeView(kTree, kScaleBoth, 104, rows); });
  WindowDriver window = dialog.Show({200, 0});
  // Row 0 starts folded, which hides row 1 and leaves 49 of the 50.
  EXPECT_EQ(window.TreeRows(kTree).size(), 49u);
  window.Click(kTree, PixelPoint{8, 10});
  window.ClickRow(kTree, 1);
  EXPECT_EQ(window.TreeRows(kTree).at(1), (TreeRowState{"1", 1, true}));
  // A right click on row 2 must leave the selection on row 1.
  window.ClickRow(kTree, 2, {.button = BFM_INPUT_MOUSERIGHT});
  EXPECT_EQ(rows.Index(rows.selected), 1);

  rows.selected = rows.rows + 30;
  dialog.ScrollToSelection(kTree);
  EXPECT_EQ(window.Pixel(kTree, {100, 90}), GetColorRGB(COLOR_SELECTION)) << "the lowest of five";
  // Five rows are in view with row 30 lowest, so the top one is 30 - 4 = 26.
  window.Click(kTree, PixelPoint{100, 10});
  EXPECT_EQ(rows.Index(rows.selected), 26);

  rows.closes = &dialog;
  window.ClickRow(kTree, 49);
  EXPECT_FALSE(window.IsOpen());
  // Still 26: once the dialog has closed during the click, the view must not go on to select row
  // 49.
  EXPECT_EQ(rows.Index(rows.selected), 26);
}

}  // namespace
}  // namespace host
