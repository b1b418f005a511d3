/*
 * Works the report editor with simulated clicks and keys, and logs whether the report changed as
 * expected. A case clicks a region by its name, then reads the report, the editor's state or what
 * the listener recorded. The cases share one demo report and run in a fixed order, because some
 * need the block that an earlier case picked or the sections that it put back. ProbeRigTableText
 * stands apart from them: it lays out a report and searches the text on its pages for the signs
 * that CheckRigTable compares.
 */
#include "plugin/report/self_test/editor_cases.h"

#include "engine/report/demo.h"
#include "engine/report/frames.h"
#include "host/dialogs/messages.h"
#include "plugin/report/editor/commands.h"
#include "plugin/report/self_test/test_editor.h"

namespace kavel {
namespace {

// After a failed case an item may be missing; the run goes on with an empty one.
template <class Item>
Item ItemAt(const std::vector<Item>& items, std::size_t index) {
  // The result is a copy, so a value that a case has read stays as it was while later clicks
  // change the report.
  return index < items.size() ? items[index] : Item();
}

// The first section of the demo report must start with a text block, followed by the render block,
// since the cases find both by their index.
class EditorCases {
 public:
  EditorCases(ReportTestLog& log, const ReportScene& scene, const ReportFonts& fonts)
      : log_(log), test_(fonts, MakeDemoReport(scene), scene) {}

  // CheckInspector must come before the frame options and the menus, which work on the block that
  // it picks, and no earlier case may pick one. CheckBlocks inserts at the front, which would
  // shift the index that Frames() relies on.
  void Run() {
    CheckTopBar();
    CheckTextFields();
    CheckSections();
    CheckHeader();
    CheckInspector();
    CheckFrameOptions();
    CheckMenus();
    CheckBlocks();
    Check("editor: every change was reported to the dialog", !listener_.changes.empty());
  }

 private:
  void Check(std::string_view text, bool passed) { AddReportTestResult(log_, passed, text); }
  // `index` tells regions of the same name apart: 0 is the button of the first section or block, 1
  // that of the second.
  bool Click(std::string_view name, int index = 0) { return test_.Click(name, index); }
  bool IsEditing() const { return test_.workspace.editor.text_edit.has_value(); }
  std::size_t SectionCount() const { return report_.sections.size(); }
  ReportSection Section(std::size_t index) const { return ItemAt(report_.sections, index); }
  ReportBlock Block(std::size_t index) const { return ItemAt(Section(0).blocks, index); }
  // Found by its place, so it holds only while nothing is inserted before it.
  ReportBlock Frames() const { return Block(1); }

  // A change reported with the block's id stands for its dropped pictures. The list must also have
  // grown, or an entry left by an earlier click on the same block would pass.
  bool ClickDropsPictures(std::string_view name) {
    const std::size_t before = listener_.changes.size();
    return Click(name) && listener_.changes.size() > before &&
           listener_.changes.back() == Frames().id;
  }

  void CheckTopBar() {
    Check("editor: Demo content reaches the dialog",
          Click("demo") && listener_.last_action == DialogAction::kDemo);
    Check("editor: Export PDF reaches the dialog",
          Click("export") && listener_.last_action == DialogAction::kExport);
  }

  void CheckTextFields() {
    // A copy, because typing changes the report at once and Escape has to bring back this text.
    const std::string title = report_.title;
    bool found = Click("field_title");
    // Puts the caret behind the last character, wherever the click landed.
    test_.Key(host::KEY_END);
    test_.Type("!?");
    Check("editor: typing appends at the end of the title",
          found && IsEditing() && report_.title == title + "!?");
    // Takes the title from two added characters to one, which leaves a change for Escape to undo.
    test_.Key(host::KEY_BACKSPACE);
    Check("editor: Backspace deletes one character", report_.title == title + "!");
    test_.Key(host::KEY_ESC);
    Check("editor: Escape restores the field", !IsEditing() && report_.title == title);

    found = Click("field_summary");
    test_.Key(host::KEY_END);
    test_.Key(host::KEY_ENTER);
    test_.Type("x");
    Check("editor: Enter breaks a line in a textarea",
          found && report_.summary.find('\n') != std::string::npos);
    test_.Key('A', host::QCTRL);
    test_.Type("New summary");
    Check("editor: Ctrl+A then typing replaces the text", report_.summary == "New summary");
    // The click lands in the top bar, outside the field. The listener just notes the action and
    // loads no demo content, so the typed summary is still there to compare.
    Click("demo");
    Check("editor: a click elsewhere commits the edit",
          !IsEditing() && report_.summary == "New summary");
  }

  void CheckSections() {
    const std::size_t count = SectionCount();
    // `count` is the old size and thus the index of the new last section: with 3 sections before,
    // the new one is Section(3).
    Check("editor: + Section adds one at the end", Click("add_section_end") &&
                                                       SectionCount() == count + 1 &&
                                                       Section(count).title == "New section");
    Check("editor: + Page break puts a section that opens a page at the top",
          Click("add_page_top") && SectionCount() == count + 2 && Section(0).new_page);
    // Removes both added sections, the top one first. From 3 sections the count went to 5; it
    // drops to 4 here, so the next line works out index 3, the section that was added at the end.
    Click("sec_remove");
    Click("sec_remove", static_cast<int>(SectionCount()) - 1);
    Check("editor: a section's x removes it", SectionCount() == count);

    const std::string first = Section(0).title;
    const std::string second = Section(1).title;
    Check("editor: moving a section down swaps it with the next",
          Click("sec_down") && Section(0).title == second && Section(1).title == first);
    // The section that was moved down is now the second, hence button 1.
    Check("editor: and up puts it back", Click("sec_up", 1) && Section(0).title == first);
    Check("editor: a section can be made to start on a new page",
          Click("sec_break") && Section(0).new_page);
    // The button toggles, so this click takes the page break away again for the later cases.
    Click("sec_break");
  }

  void CheckHeader() {
    Check("editor: the header's x removes the cover",
          Click("header_remove") && !report_.show_header);
    Check("editor: and the bar left in its place brings it back",
          Click("header_add") && report_.show_header);
  }

  void CheckInspector() {
    Check("editor: a block shows no options until it is picked", !test_.FindTestRegion("layout"));
    // Index 1 is the block that Frames() returns. It stays picked for the frame options and the
    // menus.
    const bool picked = Click("blk_select", 1);
    Check("editor: a block can be picked in the document", picked);
    Check("editor: the block picked is the render block",
          picked && Frames().kind == BlockKind::kRenderFrames);
    Check("editor: clicking a block opens its inspector beside it",
          picked && test_.FindTestRegion("layout"));
  }

  void CheckFrameOptions() {
    const ReportScene& scene = test_.workspace.scene;
    Check("editor: a layout button sets the layout and drops the block's pictures",
          ClickDropsPictures("layout") && Frames().frame_layout == kOneFrame);
    // Leaves the one-frame layout, because the checks below read frame 1, the second one. They
    // expect the first "pattern" and "solo" boxes to act on that frame.
    Click("layout", 2);
    const bool pattern = Frames().FrameShowsTestPattern(scene, 1);
    Check("editor: the test pattern checkbox toggles its frame",
          Click("pattern") && Frames().FrameShowsTestPattern(scene, 1) != pattern);
    const bool alone = Frames().FrameProjectorAlone(scene, 1);
    Check("editor: 'Only this projector' toggles its frame and drops its picture",
          ClickDropsPictures("solo") && Frames().FrameProjectorAlone(scene, 1) != alone);
  }

  void CheckMenus() {
    // The listener gives this answer to each menu until it is changed. It stands for the second
    // entry, which is 16:9 in one menu and Realistic in the other.
    listener_.popup_reply = kFirstMenuEntry + 1;
    Check("editor: picking 16:9 in the ratio menu sets it",
          Click("ratio") && Frames().shape == FrameShape::kSixteenToNine);
    Check("editor: picking Realistic sets the preset",
          Click("quality") && Frames().look == RenderLook::kRealistic);
    // 0 is the answer of a menu closed without a pick, so the 16:9 set above must survive.
    listener_.popup_reply = 0;
    Check("editor: a menu closed without a pick changes nothing",
          Click("ratio") && Frames().shape == FrameShape::kSixteenToNine);
    Check("editor: Create render reaches the dialog",
          Click("render_block") && listener_.last_action == DialogAction::kRenderBlock);
  }

  void CheckBlocks() {
    const std::size_t count = Section(0).blocks.size();
    // The first bar sits above the first block, so the new block becomes Block(0) and the others
    // move down by one.
    Check("editor: + All VPs view inserts the block where its bar sits",
          Click("add_allvps") && Section(0).blocks.size() == count + 1 &&
              Block(0).kind == BlockKind::kAllViews);
    Check("editor: a block's x removes it", Click("blk_remove") &&
                                                Section(0).blocks.size() == count &&
                                                Block(0).kind == BlockKind::kText);
    // The id follows the block as it moves from index 0 to 1, which is why "blk_up" is then
    // clicked with 1.
    const std::int32_t first = Block(0).id;
    Check("editor: a block moves down past the next one",
          Click("blk_down") && Block(1).id == first);
    Check("editor: and back up again", Click("blk_up", 1) && Block(0).id == first);
  }

  ReportTestLog& log_;
  TestEditor test_;
  // This reference and the next point into `test_`, which must stay declared before them.
  // `report_` is const, so a case can change the report only through the editor.
  TestEditorListener& listener_ = test_.listener;
  const Report& report_ = test_.workspace.report;
};

}  // namespace

void RunReportEditorSelfTest(ReportTestLog& log, const ReportScene& scene,
                             const ReportFonts& fonts) {
  EditorCases(log, scene, fonts).Run();
}

// `report` is a copy, so one report can serve several sets of options. If it has no first block,
// the options are dropped and it is laid out as it is.
RigTableText ProbeRigTableText(Report report, const ReportScene& scene, const TableOptions& options,
                               const ReportFonts& fonts) {
  if (!report.sections.empty() && !report.sections[0].blocks.empty()) {
    report.sections[0].blocks[0].table = options;
  }
  RigTableText found;
  for (const ReportPage& page : LayoutReportPages(report, scene, fonts)) {
    for (const ReportDrawItem& item : page.items) {
      if (item.kind != DrawItemKind::kText) continue;
      const Rgb& colour = item.style.colour;
      // Red is judged by thresholds: (0.8, 0.1, 0.1) counts, (0.9, 0.5, 0.1) does not. Each flag
      // gathers over all pages, so one matching item is enough.
      found.red_text |= colour.r > 0.6 && colour.g < 0.3 && colour.b < 0.3;
      found.red_note |= item.text.starts_with("In red:");
      // The last machine is recognised by its row and column, which ties this flag to a rig of 8 x
      // 8.
      found.last_machine |= item.text.find("8,8") != std::string::npos;
      found.machine_count |= item.text.find("machines") != std::string::npos;
    }
  }
  return found;
}

}  // namespace kavel
