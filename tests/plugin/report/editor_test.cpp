/*
 * Drives the report editor as a user would, by clicks, keys, popup menus, wheel, drags and
 * hovering, and checks the report, the reported changes and painted pixels. The fixture owns one
 * workspace with a demo report and a sample scene, and the tests reach into it through references,
 * so what a test writes there directly is what the editor sees next. Painting comes before
 * clicking, since clicks by name look up the regions that the last paint left in the editor. Two
 * plain tests at the end check texts and colours without a workspace.
 */
#include <gtest/gtest.h>

#include "engine/report/demo.h"
#include "host/dialogs/messages.h"
#include "host/system/answers.h"
#include "plugin/report/editor/commands.h"
#include "plugin/report/editor/views.h"
#include "plugin/report/self_test/test_editor.h"
#include "tests/support/report_samples.h"
#include "tests/support/window_fixture.h"

namespace kavel {
namespace {

using Changes = std::vector<std::int32_t>;

// The members depend on their order: scene_ must exist before test_ is built from it, and the
// references and ids are read out of test_. The ids are copies, so they stay usable after a test
// has removed the block or section they belong to.
class Editor : public host::WindowTest {
 protected:
  Editor() { test_.Paint(); }

  void Run(const EditorCommand& command) { RunEditorCommand(editor_, command); }
  // Cuts fractions off, so a region's middle at 436.5 reads pixel 436.
  host::Rgb8 Pixel(double x, double y) const {
    return test_.canvas.Bitmap()->GetPixel(static_cast<int>(x), static_cast<int>(y));
  }

  // The second projector is a 2 by 2 stack; both appear by name in the camera menu below.
  ReportScene scene_ = SampleScene({SampleProjector("Single"), SampleRig("Rig", 2, 2)});
  TestEditor test_{SampleFonts(), MakeDemoReport(scene_), scene_};
  ReportEditor& editor_ = test_.workspace.editor;
  Report& report_ = test_.workspace.report;
  Changes& changes_ = test_.listener.changes;

  // The ids of the demo's sections and of some of their blocks.
  const std::int32_t overview_ = report_.sections.at(0).id;
  const std::int32_t paragraph_ = report_.sections.at(0).blocks.at(0).id;
  const std::int32_t frames_ = report_.sections.at(0).blocks.at(1).id;
  const std::int32_t tables_ = report_.sections.at(1).id;
  const std::int32_t inventory_ = report_.sections.at(1).blocks.at(0).id;
  const std::int32_t placement_ = report_.sections.at(1).blocks.at(1).id;
  const std::int32_t views_ = report_.sections.at(2).id;
  const std::int32_t all_views_ = report_.sections.at(2).blocks.at(0).id;
};

// A stroke written as {KEY_UP} has no qualifier.
struct Stroke {
  std::int32_t key;
  std::int32_t qualifiers = 0;
};

TEST_F(Editor, KeysEditTheText) {
  using namespace host;
  // Each case starts with the caret at the end, and ends by typing "|".
  const struct {
    const char* field;
    // The text is UTF-8, where "aź" has three bytes; one backspace must remove both bytes of the
    // last letter and leave "a".
    std::string text;
    std::vector<Stroke> keys;
    // The mark shows where the caret ended up, and it replaces whatever was selected. In
    // "1234\n56", Shift with Up selects from the end back to the place after "12", so the typed
    // mark leaves "12|".
    std::string result;
  } cases[] = {
      {"field_summary", "aź", {{KEY_BACKSPACE}}, "a|"},
      {"field_summary", "aźb", {{KEY_LEFT}, {KEY_LEFT}, {KEY_DELETE}}, "a|b"},
      {"field_summary", "abc", {{KEY_LEFT, QSHIFT}, {KEY_LEFT, QSHIFT}, {KEY_LEFT}}, "a|bc"},
      {"field_summary", "1234\n56", {{KEY_UP}}, "12|34\n56"},
      {"field_summary", "1234\n56", {{KEY_UP}, {KEY_UP}}, "|1234\n56"},
      {"field_summary", "1234\n56", {{KEY_UP}, {KEY_END}, {KEY_DOWN}}, "1234\n56|"},
      {"field_summary", "1234\n56", {{KEY_UP, QSHIFT}}, "12|"},
      {"field_summary", "12\n34", {{KEY_HOME}}, "12\n|34"},
      {"field_place", "Municipal theatre square", {{KEY_HOME}}, "Municipal theatre |square"},
      // The first line ends in the hyphen, and the second is longer.
      {"field_place",
       "Kulturreferat-Veranstaltungen",
       {{KEY_UP}, {KEY_HOME}},
       "|Kulturreferat-Veranstaltungen"},
      {"field_place",
       "Kulturreferat-Veranstaltungen",
       {{KEY_HOME}, {KEY_UP}, {KEY_END}, {KEY_DOWN}},
       "Kulturreferat-Veranstaltung|en"},
      {"field_summary", "a", {{'V', QCTRL}}, "aone\ntwo|"},
      {"field_section_title", "a", {{'v', QCTRL}}, "aone two|"},
      {"field_section_title", "ab", {{KEY_UP}}, "|ab"},
      {"field_summary", "ab", {{'X', QCTRL}, {'C', QCTRL}, {'V', QCTRL}}, "abone\ntwo|"},
      {"field_summary", "ab", {{KEY_LEFT, QSHIFT}, {'X', QCTRL}, {KEY_HOME}, {'V', QCTRL}}, "b|a"},
      {"field_summary", "ab", {{'A', QCTRL}, {'C', QCTRL}, {KEY_RIGHT}, {'V', QCTRL}}, "abab|"},
      // These end the edit, so that nothing more is typed.
      {"field_summary", "ab", {{KEY_BACKSPACE}, {KEY_TAB}}, "a"},
      {"field_summary", "ab", {{KEY_ENTER, QCTRL}}, "ab"},
      {"field_section_title", "ab", {{KEY_ENTER}}, "ab"},
  };
  for (const auto& [field, text, keys, result] : cases) {
    // All three texts are set, so a case only has to name the region to click, and the result is
    // looked for among the three.
    report_.summary = report_.venue = report_.sections[0].title = text;
    // Set anew for each case, as some cases cut or copy. The summary must take the line break as a
    // plain "\n" and drop the bell character, while the section title turns the break into a
    // space. Cutting or copying with nothing selected must leave this text in place.
    CopyStringToClipboard("one\r\n\atwo");
    ASSERT_TRUE(test_.Click(field));
    // The click may put the caret anywhere in the text. Selecting all and then pressing Right
    // collapses the selection to its end, wherever that was.
    test_.Key('A', QCTRL);
    test_.Key(KEY_RIGHT);
    for (const Stroke& stroke : keys) EXPECT_TRUE(test_.Key(stroke.key, stroke.qualifiers));
    test_.Type("|");
    const std::vector edited = {report_.summary, report_.venue, report_.sections[0].title};
    EXPECT_GE(std::ranges::count(edited, result), 1) << result << testing::PrintToString(edited);
    // Most cases leave the edit open, and the next one overwrites the strings that it works on.
    EndTextEdit(editor_);
  }
}

TEST_F(Editor, OnlyRealChangesOfATextAreReported) {
  test_.Click("field_title");
  test_.Key(host::KEY_LEFT);
  // A carriage return typed into this field is dropped, so together with the caret's move nothing
  // has changed yet.
  test_.Type("\r");
  // A shortcut that the edit does not know is left unhandled.
  EXPECT_FALSE(test_.Key('Q', host::QCTRL));
  test_.Key(host::KEY_ESC);
  EXPECT_EQ(changes_, Changes{});

  test_.Click("field_block_text");
  test_.Type("x");
  test_.Key(host::KEY_ESC);
  // The typed letter and the end of the edit together give two reports, both with -1 instead of a
  // block's id.
  EXPECT_EQ(changes_, (Changes{-1, -1}));

  test_.Click("field_block_text");
  // This destroys the block whose text is being edited. The next key has to notice that, leave
  // itself unhandled and drop the edit.
  report_.sections.clear();
  EXPECT_FALSE(test_.Key(host::KEY_DELETE));
  EXPECT_FALSE(editor_.text_edit);
}

TEST_F(Editor, ALongLineScrollsWithItsCaretAndClicksFollow) {
  std::string& title = report_.sections[0].title;
  // 203 digits, far wider than the field, so with the caret at the end the start of the title is
  // scrolled out.
  title = std::string(200, '0') + "123";
  test_.Click("field_section_title");
  test_.Key(host::KEY_END);
  test_.Paint();
  // A bold digit of size 15 is 10.4 wide, and the caret stands 5 inside the field.
  const ReportBox box = editor_.text_edit->box;
  // The caret stands 5 left of the field's right edge, and 21 further left is about two digits (2
  // * 10.4 = 20.8). The click must therefore land before "23", not near the start of the title.
  HandleReportEditorClick(editor_, false, {box.Right() - 5 - 21, box.y + 5});
  test_.Type("|");
  EXPECT_TRUE(title.ends_with("01|23")) << title;
}

TEST_F(Editor, CommandsReportWhatTheyMakeStale) {
  using enum EditorAction;
  // Read before the cases run: the table that one of them adds will get this id.
  const std::int32_t added = report_.next_id;
  const struct {
    EditorCommand command;
    // The ids in the order they are reported. It is empty where a command has nothing to do: the
    // first section cannot go up, 99 is no id, and layout 1 is already set. Selecting a block is
    // no change of the report either.
    Changes changes;
  } cases[] = {
      {{kSectionUp, overview_}, {}},
      {{kSectionDown, views_}, {}},
      {{kBlockDown, overview_, frames_}, {}},
      {{kBlockRemove, overview_, 99}, {}},
      {{kAddText, 99}, {}},
      {{.action = kSetLayout, .block = frames_, .sub = 1}, {}},
      {{kSelectBlock, overview_, frames_}, {}},
      {{kToggleExpandStacks, tables_, placement_}, {placement_}},
      {{kToggleFlagRange, tables_, placement_}, {placement_}},
      {{kTogglePatternOnAll, views_, all_views_}, {all_views_}},
      {{kToggleOnlyViewed, views_, all_views_}, {all_views_}},
      {{kAddTable, overview_, all_views_}, {-1}},
      {{kSectionRemove, overview_}, {paragraph_, frames_, added, -1}},
  };
  // The cases share one report, so their order matters. The table is added to the overview
  // although the block given for it lies in another section, and the removal after it lists that
  // table behind the overview's own two blocks.
  for (const auto& [command, changes] : cases) {
    const Report before = report_;
    changes_.clear();
    Run(command);
    EXPECT_EQ(changes_, changes) << static_cast<int>(command.action);
    // A report must come exactly when something changed: a silent change fails here, and so does a
    // report about nothing.
    EXPECT_EQ(report_ == before, changes.empty()) << static_cast<int>(command.action);
  }
  // Adding the table selected it, and removing its section leaves that id selected.
  EXPECT_EQ(editor_.selected_block, added);
  // Each toggle changed the report and left its option off, so both were on in the demo.
  EXPECT_EQ(FindReportBlock(report_, placement_)->table, (TableOptions{false, false}));
}

TEST_F(Editor, MenusTickTheCurrentEntryAndApplyAnother) {
  const auto pick = [&](const EditorCommand& command, int entry) {
    // The reply must be set first, because the menu is answered while it is being shown. Entry 0
    // has the id 900000, entry 3 has 900003.
    test_.listener.popup_reply = kFirstMenuEntry + entry;
    ShowEditorPopupMenu(editor_, command);
  };
  ReportBlock& frames = *FindReportBlock(report_, frames_);
  frames.frame_layout = 2;
  // Only the first frame has a camera. The third one, with index 2, has none of its own and shows
  // as "Top view".
  frames.cameras = {"view"};
  const EditorCommand third_camera = {EditorAction::kCameraMenu, overview_, frames_, 2};
  // Entry 0 is the ticked one, and entry 4 lies one past the last of the four; neither may change
  // anything.
  pick(third_camera, 0);
  pick(third_camera, 4);
  EXPECT_EQ(changes_, Changes{});
  EXPECT_EQ(test_.listener.last_menu, (host::Menu{{900000, "Top view", true},
                                                  {900001, "Current view"},
                                                  {900002, "Single"},
                                                  {900003, "Rig"}}));
  pick(third_camera, 3);
  // Setting index 2 in a list of one has to fill index 1 as well, and it gets "top", which is what
  // a missing entry meant before.
  EXPECT_EQ(frames.cameras, (std::vector<std::string>{"view", "top", scene_.projectors[1].id}));
  // The entries start at one frame per row, so index 2 means three.
  pick({EditorAction::kFramesPerRowMenu, views_, all_views_}, 2);
  EXPECT_EQ(FindReportBlock(report_, all_views_)->frames_per_row, 3);
  pick({EditorAction::kSourceMenu, tables_, inventory_}, 4);
  EXPECT_EQ(FindReportBlock(report_, inventory_)->source, TableSource::kLensShift);
  // Cameras and frames per row are reported with their block's id, another table source with -1.
  EXPECT_EQ(changes_, (Changes{frames_, all_views_, -1}));
}

// The listener empties the report from inside the menu call and then returns a valid entry. The
// editor must look its block up again afterwards, as a pointer taken before the menu would dangle.
TEST_F(Editor, APickIsDroppedIfItsBlockWentWhileTheMenuWasOpen) {
  struct Listener final : ReportEditorListener {
    // Nothing was applied, so nothing may be reported.
    void Changed(std::int32_t) override { ADD_FAILURE(); }
    void RunAction(DialogAction, std::int32_t) override {}
    bool Confirm(const char*) override { return true; }
    void FocusEditor() override {}
    std::int32_t ShowPopupMenu(const host::Menu&) override {
      *report = {};
      return kFirstMenuEntry + 1;
    }
    Report* report = nullptr;
  } listener;
  listener.report = &report_;
  editor_.listener = &listener;
  ShowEditorPopupMenu(editor_, {EditorAction::kLookMenu, overview_, frames_});
  EXPECT_EQ(report_, Report());
}

TEST_F(Editor, TheInspectorOffersOnlyWhatApplies) {
  const auto offers = [&](std::int32_t block, const char* region) {
    editor_.selected_block = block;
    return test_.FindTestRegion(region).has_value();
  };
  EXPECT_FALSE(offers(inventory_, "expandstacks"));
  EXPECT_TRUE(offers(placement_, "expandstacks"));
  EXPECT_TRUE(offers(all_views_, "allsolo"));

  test_.workspace.scene = {};
  ASSERT_TRUE(test_.Click("render_block"));
  // all_views_ is still selected. Without projectors its button is still there and takes the
  // click, but no action reaches the listener.
  EXPECT_FALSE(test_.listener.last_action);
}

TEST_F(Editor, ScrollsByWheelAndThumbWithinItsContent) {
  // At the top already, so nothing moves and the result is false.
  EXPECT_FALSE(ScrollReportEditor(editor_, 1));
  EXPECT_TRUE(ScrollReportEditor(editor_, -2));
  // Two steps down make 96, so one step is 48.
  EXPECT_EQ(editor_.edit_scroll.offset, 96);

  test_.Click("mode_pages");
  const double pages = static_cast<double>(test_.workspace.pages.size());
  // The largest offset. Each page adds 808: three pages would give 48 + 2424 - 16 - 1168 = 1288.
  const double range = 48 + pages * 808 - 16 - 1168;
  // With the offset at 0 this point lies on the thumb. Taking hold of it does not scroll yet.
  ASSERT_TRUE(HandleReportEditorClick(editor_, false, {1326, 50}));
  EXPECT_EQ(editor_.pages_scroll.offset, 0);
  // Far beyond the end, so the offset must stop at the range.
  EXPECT_TRUE(DragReportEditor(editor_, {0, 5000}));
  EXPECT_EQ(editor_.pages_scroll.offset, range);
  EndEditorDrag(editor_);
  EXPECT_FALSE(DragReportEditor(editor_, {0, 0}));
  // The thumb is at the bottom now, so this click meets the bare track and scrolls back to the
  // top.
  HandleReportEditorClick(editor_, false, {1326, 45});
  EXPECT_EQ(editor_.pages_scroll.offset, 0);
  // The two modes keep separate offsets, and scrolling the pages has left this one alone.
  EXPECT_EQ(editor_.edit_scroll.offset, 96);
}

TEST_F(Editor, PagesArePaintedOncePerLayout) {
  const Point2 dash = {386 + 50, 68 + 50};  // the blue one of the header
  const host::Rgb8 blue = {47, 127, 216};
  test_.Click("mode_pages");
  EXPECT_EQ(Pixel(dash.x, dash.y), blue);
  // Takes the content away behind the editor's back. The next paint still shows the dash because
  // it reuses the page's image; only dropping the images makes it draw the emptied page.
  test_.workspace.pages[0].items.clear();
  test_.Paint();
  EXPECT_EQ(Pixel(dash.x, dash.y), blue);
  DropPageImages(editor_);
  test_.Paint();
  EXPECT_EQ(Pixel(dash.x, dash.y), (host::Rgb8{255, 255, 255}));
}

TEST_F(Editor, ATooltipFollowsTheButtonThatIsUnderThePointerNow) {
  const Point2 remove = test_.FindTestRegion("header_remove").value();
  const host::Rgb8 band = {47, 127, 216};
  EXPECT_TRUE(UpdateEditorHover(editor_, remove));
  // Still over the same button, so nothing has to be redrawn.
  EXPECT_FALSE(UpdateEditorHover(editor_, Point2{remove.x + 1, remove.y}));
  test_.Paint();
  EXPECT_EQ(Pixel(remove.x, remove.y + 17), band);

  // The header goes away with its button while the pointer stays where it is. The tooltip has to
  // vanish with the next paint, without any hover update.
  report_ = {.show_header = false};
  test_.RepaintTestEditor();
  EXPECT_NE(Pixel(remove.x, remove.y + 17), band);
  // The editor still remembers the pointer's place although no button is there, so leaving counts
  // as a change once, and not a second time.
  EXPECT_TRUE(UpdateEditorHover(editor_, std::nullopt));
  EXPECT_FALSE(UpdateEditorHover(editor_, std::nullopt));
}

TEST_F(Editor, WorksWithoutListenerLayoutOrReport) {
  AttachReportEditor(editor_, &report_, &scene_, nullptr, nullptr);
  editor_.layout = nullptr;
  editor_.selected_block = frames_;
  test_.Paint();
  for (const char* region : {"ratio", "render_block", "sec_remove"}) {
    HandleReportEditorClick(editor_, false, FindRegionPointByName(editor_, region, 0).value());
  }
  // The demo has three sections. With no listener to ask for confirmation, the removal simply goes
  // ahead.
  EXPECT_EQ(report_.sections.size(), 2u);
  EXPECT_FALSE(FindRegionPointByName(editor_, "unknown", 0));

  AttachReportEditor(editor_, nullptr, nullptr, nullptr, nullptr);
  test_.Paint();
  // Painting without a report also clears the regions of the paint before, so no click can reach a
  // block that is gone.
  EXPECT_TRUE(editor_.regions.empty());
}

TEST(EditorTexts, NameTheDocumentAndItsCatalogue) {
  EXPECT_EQ(DocumentLine({}), "UNTITLED · DATABASE UNKNOWN");
  EXPECT_EQ(DocumentLine(SampleScene({})), "TOWN HALL.C4D · DATABASE V12");
}

TEST(EditorColours, TurnLightAtHalfBrightness) {
  // One channel just below a half keeps the palette dark, with a fixed grey for the well.
  EXPECT_EQ(MakeEditorPalette({0.5, 0.5, 0.49}, {}).well, ByteColour(35, 35, 35));
  // From exactly a half on, the colours follow the two that are passed: the well is a little
  // darker than 0.5, the top of the bar a little lighter, and the text stays close to 0.1.
  const EditorPalette light = MakeEditorPalette({0.5, 0.5, 0.5}, {0.1, 0.1, 0.1});
  EXPECT_NEAR(light.well.r, 0.455, 1e-12);
  EXPECT_NEAR(light.text.g, 0.116, 1e-12);
  EXPECT_NEAR(light.bar_top.b, 0.53, 1e-12);
}

}  // namespace
}  // namespace kavel
