/*
 * Works the window of the installation report as a user does, with clicks, keys, drags and the
 * wheel, and checks what comes of it in the workspace, the document, the rendered pictures and the
 * exported PDF. Answers to menus, questions and file dialogs are set before the click that asks
 * for them, and the prompts shown can be read afterwards. Timers and queued renders get their turn
 * through calls such as RunFor, RunTurn and Settle, so the place of these calls decides what has
 * happened by the time of a check. Many tests hold references into the workspace, which show each
 * later edit.
 */
#include "plugin/report/dialog.h"

#include <gtest/gtest.h>

#include <numbers>
#include <set>

#include "engine/report/demo.h"
#include "host/dialogs/menu_answers.h"
#include "host/render/render.h"
#include "host/system/faults.h"
#include "plugin/base/root_path.h"
#include "plugin/base/visible_meshes.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/storage.h"
#include "tests/plugin/report/report_dialog.h"
#include "tests/support/pdf_check.h"

namespace kavel {
namespace {

using host::PromptKind;

TEST_F(ReportDialog, WhatWasTypedJustBeforeSavingIsInTheFile) {
  Open();
  // Idling with an open window must neither store a report nor mark the document as changed,
  // because nothing was typed yet.
  host::RunFor(1000);
  EXPECT_FALSE(document_->IsChanged());
  EXPECT_FALSE(Has(document_->Data(), DOCUMENT_REPORT));

  TypeTitle("Łódź");
  EXPECT_TRUE(document_->IsChanged());
  host::RunFor(250);
  // No time is given between this key and the save, so saving itself has to fetch the text that
  // waits to be stored. Otherwise the file would end at "Łódź".
  window_->Type(" Ω");
  ASSERT_TRUE(host::SaveDocument(*document_, folder_.Path() / "scene.c4d"));
  // A store that came late would mark the document as changed again after it was saved.
  host::RunFor(1000);
  EXPECT_FALSE(document_->IsChanged());

  // With all documents closed, the title can only come from the file.
  host::CloseAllDocuments();
  host::SetActiveDocument(host::InsertDocument(host::LoadDocument(folder_.Path() / "scene.c4d")));
  host::RunFor(100);
  EXPECT_EQ(Workspace().report.title, "Łódź Ω");
}

// Loading takes longer than the tick of the window's timer, which then comes before the first build
// of the projectors.
TEST_F(ReportDialog, PrintsANewlyLoadedDocumentAsItWasPlanned) {
  host::BaseObject& truss = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  // The offset and the turn of the parent, the bank and the stack all enter the printed places, so
  // a projector read before it is built would show in the tables.
  truss.SetRelPos({-250, 400, 125});
  truss.SetRelRot({0.3, -0.2, 0});
  Edit(AddCustom(&truss), PROJECTOR_BANK, std::numbers::pi / 2);
  host::BaseObject& rig = AddModel("H20", "NG-14", &truss);
  Edit(rig, STACK_ENABLED, true);
  Edit(rig, STACK_COLUMNS, 2);
  Open();
  const Texts planned = TableTexts();
  ASSERT_TRUE(host::SaveDocument(*document_, folder_.Path() / "scene.c4d"));

  host::BaseDocument* loaded =
      host::InsertDocument(host::LoadDocument(folder_.Path() / "scene.c4d"));
  // Lets time pass without a turn, so that the timer is already due when the single turn below
  // comes.
  host::GeSleep(150);
  host::SetActiveDocument(loaded);
  host::RunTurn();
  EXPECT_EQ(TableTexts(), planned);
  Settle();
  // Reads the scene once more after everything is built. The early reading has to agree with this
  // one.
  Click("reload");
  EXPECT_EQ(TableTexts(), planned);
}

TEST_F(ReportDialog, FollowsTheActiveDocumentAndStoresFirst) {
  AddCustom();
  Open();
  // The document is changed right after typing, so the switch has to store the title in the
  // document that is being left.
  TypeTitle("First");
  host::BaseDocument* second = host::InsertDocument(host::BaseDocument::Alloc());
  host::SetActiveDocument(second);
  host::RunFor(100);
  EXPECT_EQ(LoadReport(*document_)->title, "First");
  EXPECT_EQ(Workspace().report, Report());
  EXPECT_TRUE(Workspace().scene.projectors.empty());

  // This title belongs to the second document and goes with it. If the window stored it after the
  // close, it would overwrite "First" in the remaining document.
  TypeTitle("Lost with its document");
  host::CloseDocument(second);
  host::RunFor(500);
  EXPECT_EQ(Workspace().report.title, "First");
  EXPECT_EQ(LoadReport(*document_)->title, "First");
  EXPECT_EQ(Workspace().scene.projectors.size(), 1u);
}

TEST_F(ReportDialog, AnUnreadableReportSurvivesEditing) {
  // The version makes the report unreadable here. Key 2 is filled as well, as if an earlier report
  // had been set aside before.
  const host::String newer = R"({"format":"kavel.report","version":2})";
  host::BaseContainer stored;
  Set(stored, REPORT_JSON, newer);
  stored.SetData(2, "an older one");
  Set(document_->Data(), DOCUMENT_REPORT, stored);

  Open();
  host::RunFor(500);
  // Opening alone leaves the stored container as it was. Only an edit may rearrange it.
  EXPECT_EQ(Get(document_->Data(), DOCUMENT_REPORT), stored);
  // The first edit moves the unreadable text to key 3, because key 2 is taken, and puts the new
  // report in its place. The second must not set aside anything more, so the size stays 3. It
  // types on behind the first, which gives "AB".
  for (const char* text : {"A", "B"}) {
    TypeTitle(text);
    host::RunFor(500);
  }
  stored = Get(document_->Data(), DOCUMENT_REPORT);
  EXPECT_EQ(LoadReport(*document_)->title, "AB");
  EXPECT_EQ(stored.GetString(2), "an older one");
  EXPECT_EQ(stored.GetString(3), newer);
  EXPECT_EQ(stored.Size(), 3u);
  EXPECT_EQ(
      host::ShownTexts(PromptKind::kMessage),
      Texts{"The stored report is damaged or from a newer version. It is kept in the document."});
}

TEST_F(ReportDialog, TheDemoReplacesTheReportOnlyWhenConfirmed) {
  Open();
  TypeTitle("Mine");
  // Refuses the question that the demo asks when there is a report to lose.
  host::AnswerQuestion(false);
  Click("demo");
  EXPECT_EQ(Workspace().report.title, "Mine");
  AddCustom();
  LoadDemo();
  host::RunFor(500);
  // The demo is made from the projectors of the scene, so the expected report is built from a
  // capture of the same document.
  EXPECT_EQ(LoadReport(*document_), MakeDemoReport(CaptureReportScene(*document_)));
}

TEST_F(ReportDialog, WrittenTextIsDeletedOnlyWhenConfirmed) {
  Open();
  const std::vector<ReportSection>& sections = Workspace().report.sections;
  Click("add_section_end");
  Click("sec_remove");
  EXPECT_TRUE(sections.empty());
  // A section in which nothing was written goes without a question.
  EXPECT_EQ(host::ShownTexts(PromptKind::kQuestion), Texts{});

  Click("add_section_end");
  Click("field_block_text");
  window_->Type("Hang the truss first.");
  // Both removals are refused, so the block has to be there after each of them.
  for (const char* remove : {"blk_remove", "sec_remove"}) {
    host::AnswerQuestion(false);
    Click(remove);
    EXPECT_EQ(sections.at(0).blocks.size(), 1u) << remove;
  }
  host::AnswerQuestion(true);
  Click("sec_remove");
  EXPECT_TRUE(sections.empty());
  const std::string section = "Delete the section with all that is written in it?";
  // The prompts add up over the test: the block refused, the section refused, then the section
  // confirmed.
  EXPECT_EQ(host::ShownTexts(PromptKind::kQuestion),
            (Texts{"Delete the block with all that is written in it?", section, section}));
}

TEST_F(ReportDialog, APastedTableKeepsItsFiguresApart) {
  Open();
  Click("field_summary");
  // Holds a tab, a lone carriage return and a carriage return with line feed. A tab has to become
  // a space, or "12.5" and "3" would run together as "12.53". Both line ends have to give a single
  // line break.
  host::CopyStringToClipboard("West\t12.5\t3\rEast\t11\t2\r\nNorth");
  window_->Key('V', host::QCTRL);
  EXPECT_EQ(Workspace().report.summary, "West 12.5 3\nEast 11 2\nNorth");
}

TEST_F(ReportDialog, TheSheetFollowsTheCaret) {
  Open();
  Click("add_section_end");
  Click("field_block_text");
  const ReportEditor& editor = Workspace().editor;
  const std::string& text = Workspace().report.sections.at(0).blocks.at(0).text;
  // Takes a turn first, so that the sheet has scrolled before the position is compared. The limits
  // are in the units of the editor, without its scale.
  const auto shows = [&](double y) {
    host::RunTurn();
    return y > kTopBarHeight && y < kTopBarHeight + editor.view_height;
  };
  std::string lines = "first";
  // Gives 61 lines, more than the view can show, with the caret at the end after pasting.
  for (int line = 0; line < 60; ++line) lines += "\nline";
  host::CopyStringToClipboard(lines);
  window_->Key('V', host::QCTRL);
  host::RunTurn();
  EXPECT_TRUE(shows(editor.text_edit->box.Bottom()));

  // Scrolls back towards the top, away from the caret. The blinking that follows must not pull the
  // sheet down again, as only a move of the caret may do that.
  window_->Wheel(kReportEditorGadget, 360);
  host::RunFor(600);  // the caret blinks
  EXPECT_FALSE(shows(editor.text_edit->box.Bottom()));
  // From the last of 61 lines, 60 steps lead to the first.
  for (int line = 0; line < 60; ++line) window_->Key(host::KEY_UP);
  host::RunTurn();
  EXPECT_TRUE(shows(editor.text_edit->box.y));

  // The pointer rests below the window until the whole text is selected.
  const host::PixelPoint start = {static_cast<int>((editor.text_edit->box.x + 1) * editor.scale),
                                  static_cast<int>((editor.text_edit->box.y + 5) * editor.scale)};
  // After the press, the pointer stays at one place far below. The selection can grow only if the
  // sheet keeps scrolling on these repeated steps.
  std::vector<host::PixelPoint> path(70, {start.x + 300, 5000});
  path[0] = start;
  window_->Drag(kReportEditorGadget, path);
  EXPECT_TRUE(shows(editor.text_edit->box.Bottom()));
  // Typing replaces the selection, so any line that was not selected would remain in the text.
  window_->Type("second");
  EXPECT_EQ(text, "second");
}

TEST_F(ReportDialog, AShakyClickAtTheEdgeOfTheSheetSelectsNoFurtherLine) {
  Open();
  Click("add_section_end");
  Click("field_block_text");
  std::string lines = "line";
  for (int line = 0; line < 100; ++line) lines += "\nline";
  host::CopyStringToClipboard(lines);
  window_->Key('V', host::QCTRL);
  window_->Wheel(kReportEditorGadget, 360);
  host::RunTurn();
  const ReportEditor& editor = Workspace().editor;
  const int x = static_cast<int>((editor.text_edit->box.x + 10) * editor.scale);
  const int top = static_cast<int>(kTopBarHeight * editor.scale);
  const int bottom = static_cast<int>((kTopBarHeight + editor.view_height) * editor.scale);
  // Presses 3 pixels inside either edge, shifts 3 pixels sideways and then rests there. Were this
  // taken for a drag beyond the edge, the sheet would scroll at each step and the selection would
  // run on by lines.
  for (const int y : {bottom - 3, top + 3}) {
    std::vector<host::PixelPoint> path(50, {x + 3, y});
    path[0].x = x;
    window_->Drag(kReportEditorGadget, path);
    // A shift of 3 pixels may cross the border between two characters, hence one is allowed.
    EXPECT_LE(std::abs(editor.text_edit->caret - editor.text_edit->anchor), 1) << y;
  }

  // Straight down, beyond the sheet.
  std::vector<host::PixelPoint> path(20, {x, bottom + 10});
  path[0] = {x, bottom - 3};
  window_->Drag(kReportEditorGadget, path);
  // Each line has 5 characters with its line break, so more than 30 means that the selection went
  // on for over 6 lines. This shows that the same kind of drag does scroll once it leaves the
  // sheet.
  EXPECT_GT(editor.text_edit->caret - editor.text_edit->anchor, 30);
}

TEST_F(ReportDialog, AClickWithShiftExtendsTheSelection) {
  Open();
  TypeTitle("Town hall");
  // The box is scaled to pixels, in which the clicks are given.
  const ReportBox box = Workspace().editor.text_edit->box.Scaled(Workspace().editor.scale);
  const int y = static_cast<int>(box.y + box.h / 2);
  window_->Click(kReportEditorGadget, host::PixelPoint{static_cast<int>(box.x) + 1, y});
  // Extends from the caret before the first letter to the end. Without the qualifier, the caret
  // would merely move there and the title would become "Town hallTheatre".
  window_->Click(kReportEditorGadget, host::PixelPoint{static_cast<int>(box.Right()) - 1, y},
                 {.qualifier = host::QSHIFT});
  window_->Type("Theatre");
  EXPECT_EQ(Workspace().report.title, "Theatre");
}

TEST_F(ReportDialog, PrintsLongWordsBrokenAtTheirHyphens) {
  Open();
  Click("field_place");
  // The place is too long for its column. It may break after the hard hyphen and at the soft ones.
  // A soft hyphen shows only where a line ends: the one after "Veranstaltungs" is printed, the one
  // in "gesellschaft" is not.
  window_->Type("Kulturreferat-Veranstaltungs\u00ADgesell\u00ADschaft");
  TypeTitle("Ver\u00ADanstaltung");
  Export();
  const auto lines = ReadPdfLines(pdf_);
  for (const char* line :
       {"Veranstaltung", "Kulturreferat-", "Veranstaltungs\u00AD", "gesellschaft"}) {
    EXPECT_EQ(CountPdfLines(lines, line), 1) << line;
  }
}

TEST_F(ReportDialog, ExportProposesANameAndReportsTheOutcome) {
  // Only the last extension is dropped, so "Stage.final.c4d" keeps ".final". A name that is
  // nothing but a dot and a word has no extension. A document that was never saved gets a fixed
  // name and no folder.
  const std::pair<const char*, const char*> names[] = {
      {"", "installation_report.pdf"},
      {"Stage.final.c4d", "Stage.final_report.pdf"},
      {".scene", ".scene_report.pdf"}};
  Open();
  for (const auto& [saved_as, proposed] : names) {
    const std::filesystem::path folder = *saved_as != 0 ? folder_.Path() : "";
    ASSERT_TRUE(folder.empty() || host::SaveDocument(*document_, folder / saved_as));
    Click("reload");
    // Cancels the dialog. Its proposal is recorded all the same, and no file is written.
    host::AnswerFileDialog(std::nullopt);
    Click("export");
    EXPECT_EQ(host::ShownPrompts().back().file, folder / proposed);
  }

  TypeTitle("Typed just now");
  // Exports straight after typing, so the export has to take up text that is not stored yet.
  Export(true);
  EXPECT_EQ(CountPdfLines(ReadPdfLines(pdf_), "Typed just now"), 1);
  EXPECT_EQ(host::ShownTexts(PromptKind::kQuestion),
            Texts{"PDF exported (1 pages).\n\nOpen it now?"});
  EXPECT_EQ(host::ShownPrompts().back().kind, PromptKind::kOpenedFile);
  EXPECT_EQ(host::ShownPrompts().back().file, pdf_);

  const std::filesystem::path link = folder_.Path() / "link.pdf";
  std::filesystem::create_symlink(folder_.Write("protected.pdf", "signed"), link);
  // Permissions set through a link apply to the file it leads to, which becomes read-only.
  std::filesystem::permissions(link, std::filesystem::perms::owner_read);
  for (const auto& refused : {folder_.Path() / "missing/report.pdf", link}) {
    host::ClearShownPrompts();
    host::AnswerFileDialog(refused);
    Click("export");
    EXPECT_EQ(host::ShownTexts(PromptKind::kMessage),
              Texts{"The PDF could not be exported.\n" + refused.string() +
                    " could not be written. Check that it is not open elsewhere, and check the "
                    "folder, its permissions and the free space."});
  }
  // The refused export must neither empty the file nor put a new one in place of the link.
  EXPECT_EQ(ReadWholeFile(link), "signed");
}

// A new projector has 1920 x 1080 pixels, 5000 lm and the throw ratio 0.8. Its target is 5 m ahead
// and stays there, so a throw of 8 m moves the lens 3 m back.
TEST_F(ReportDialog, PrintsTheHandWorkedFiguresOfARolledProjector) {
  host::BaseObject* truss = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  truss->SetRelPos({-250, 400, 125});
  host::BaseObject& projector = AddCustom(truss);
  projector.SetName("Portrait");
  Type(projector, CalcMode::kDistance, 800);
  Edit(projector, PROJECTOR_BANK, std::numbers::pi / 2);
  Edit(projector, PROJECTOR_SHIFT_V, 0.25);
  Open();
  LoadDemo();
  Export();

  ExpectSoundPdf(pdf_);
  const auto lines = ReadPdfLines(pdf_);
  // The lens is at 1.25 - 3 = -1.75 m. At 8 m, the ratio 0.8 gives a width of 8 / 0.8 = 10 m and a
  // height of 10 * 1080 / 1920 = 5.625 m. A pixel is 10000 / 1920 = 5.21 mm wide, and 5000 lm on
  // 56.25 m² give 89 lux. The roll leaves these figures as they are and shows only as 90 degrees.
  for (const char* row :
       {"1 Portrait Custom — 1920 × 1080 5000 1", "1 Portrait -2.500 4.000 -1.750 0.00 0.00 90.00",
        "1 Portrait 8.00 10.00 5.62 0.800 5.21 89", "1 Portrait 1 — — — —",
        "1 Portrait 0.00 +25.00 0.0"}) {
    EXPECT_EQ(CountPdfLines(lines, row), 1)
        << row << RunPdfTool("pdftotext -layout", pdf_, "- | grep Portrait");
  }
}

TEST_F(ReportDialog, ComposesAndRendersFramesByItsButtonsAndMenus) {
  AddCustom().SetName("Left");
  Open();
  Click("add_section_end");
  Click("add_text");
  Click("add_render");
  const std::vector<ReportBlock>& blocks = Workspace().report.sections.at(0).blocks;
  ASSERT_EQ(blocks.size(), 3u);
  // The new frames land in front of the text blocks that were there before.
  EXPECT_EQ(blocks[0].kind, BlockKind::kRenderFrames);
  EXPECT_EQ(blocks[1].kind, BlockKind::kText);

  const FrameKey frame = {blocks[0].id, 0};
  Click("render_block");
  host::RunFor(100);
  EXPECT_EQ(Workspace().renders.FrameState(frame), FrameRenderState::kRendered);
  host::AnswerMenu("Left");
  Click("camera");
  EXPECT_EQ(blocks[0].cameras, Texts{Workspace().scene.projectors.at(0).id});
  // A picture belongs to the camera it was rendered from, so another choice makes the frame
  // missing again.
  EXPECT_EQ(Workspace().renders.FrameState(frame), FrameRenderState::kMissing);
  EXPECT_EQ(LoadReport(*document_), Workspace().report);
}

TEST_F(ReportDialog, EqualMachinesAreToldApartByTheirNumberInTheTables) {
  for (int i = 0; i < 3; ++i) AddCustom();
  // The names are given in the order in which the scene lists its projectors, as the numbers in
  // menus and tables follow that order and not the order of adding.
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(document_);
  projectors[0]->SetName("West");
  projectors[1]->SetName("Machine");
  projectors[2]->SetName("Machine");
  Open();
  Click("add_section_end");
  Click("add_table");
  Click("add_render");
  // A unique name stands alone in the menu, while a shared one is preceded by its number. The
  // frame's caption in the PDF has to use the same words.
  for (const auto& [choice, camera] : {std::pair("West", 0), std::pair("3. Machine", 2)}) {
    host::AnswerMenu(choice);
    Click("camera");
    const std::string id = Workspace().scene.projectors[camera].id;
    EXPECT_EQ(Workspace().report.sections.at(0).blocks.at(0).cameras, Texts{id});
    Export();
    const auto lines = ReadPdfLines(pdf_);
    EXPECT_EQ(CountPdfLines(lines, choice), 1);
    EXPECT_EQ(CountPdfLines(lines, "3 Machine Custom — 1920 × 1080 5000 1"), 1);
  }
}

TEST_F(ReportDialog, FramesFollowAnEditWhileTheyWait) {
  host::BaseObject& projector = AddCustom();
  Open();
  Click("add_section_end");
  Click("add_allvps");
  Click("render_all");
  ASSERT_TRUE(host::EditParameter(*document_, projector, PROJECTOR_BANK.id, 0.5));
  // Sleeps without a turn, so that the waiting frame is rendered in the first turn after the edit,
  // before the scene has settled.
  host::GeSleep(150);
  host::RunTurn();
  EXPECT_FALSE(Workspace().renders.HasQueuedFrames());
  // Copied before Settle, which could bring another render. With a bank of 0.5, the x of the up
  // axis is about 0.48 in size instead of 0, so a frame of the old plan fails clearly.
  const host::Vector up = host::GetLastRender().camera.v2;
  Settle();
  EXPECT_NEAR(up.x, Cone(projector).world.v2.x, 1e-6);
}

TEST_F(ReportDialog, RenderFailuresShowInOneBoxWhenTheQueueEnds) {
  host::BaseObject& camera = *document_->InsertObject(host::BaseObject::Alloc(host::Ocamera));
  camera.SetName("Audience");
  Open();
  Click("add_section_end");
  Click("add_render");
  // Chooses a layout with two frames, each of which gets the camera that is then deleted.
  Click("layout", 1);
  for (int frame = 0; frame < 2; ++frame) {
    host::AnswerMenu("Audience");
    Click("camera", frame);
  }
  document_->DeleteObject(&camera);

  Click("render_all");
  host::RunFor(100);
  // One of the two frames has failed by now and the other still waits, so no message may appear
  // yet. The argument is the id of the block.
  EXPECT_EQ(Workspace().renders.QueuedFrameCount(3), 1);
  EXPECT_EQ(host::ShownTexts(PromptKind::kMessage), Texts{});
  host::RunFor(500);
  // Both frames fail for the same reason, which is named once.
  EXPECT_EQ(host::ShownTexts(PromptKind::kMessage),
            Texts{"Some frames could not be rendered.\n\n"
                  "The camera of this frame is no longer in the scene."});
}

// Without a selection, the picture is mapped onto the wall. With one, it comes from a real light.
TEST_F(ReportDialog, FramesShowTheWallWhateverIsSelected) {
  AddWall();
  host::BaseObject& projector = AddCustom();
  Open();
  Click("add_section_end");
  Click("add_allvps");
  const auto render = [&] {
    Click("render_all");
    host::RunFor(100);
    return Pictures().at(0);
  };
  const auto render_selected = [&] {
    document_->SetActiveObject(&projector);
    Settle();
    const std::string picture = render();
    document_->SetActiveObject(nullptr);
    Settle();
    return picture;
  };
  // Pictures are compared inside EXPECT_TRUE, so that a failure does not print all their bytes.
  const std::string pattern = render();
  EXPECT_TRUE(render_selected() == pattern);
  // This switch concerns the display in the viewport and must not take the pattern out of the
  // rendered frames.
  Edit(projector, DISPLAY_SLIDE, false);
  EXPECT_TRUE(render() == pattern);

  Click("allpattern");
  const std::string wall = render();
  // More than one value among the bytes shows that the picture is not a plain, empty area.
  EXPECT_GT(std::set(wall.begin(), wall.end()).size(), 1u);
  EXPECT_TRUE(render_selected() == wall);
  EXPECT_TRUE(pattern != wall);
}

TEST_F(ReportDialog, FramesObeyTheSlideStrengthOfOverlappingCards) {
  AddWall();
  host::BaseObject& first = AddCustom();
  host::BaseObject& second = AddCustom();
  Open();
  Click("add_section_end");
  Click("add_allvps");
  // Returns the mean of all bytes of the picture, from 0 to 255, for two projectors at the same
  // place.
  const auto brightness = [&](double of_first, double of_second) {
    Edit(first, PROJECTOR_SLIDE_STRENGTH, of_first);
    Edit(second, PROJECTOR_SLIDE_STRENGTH, of_second);
    Click("render_all");
    host::RunFor(100);
    double sum = 0;
    const std::string pixels = Pictures().at(0);
    // Where char is signed, a byte above 127 would count as negative without the cast.
    for (const char value : pixels) sum += static_cast<unsigned char>(value);
    return sum / static_cast<double>(pixels.size());
  };
  const double one = brightness(1, 0);
  EXPECT_GT(brightness(1, 1), one + 10);
  // Light adds up: two halves have to look like one projector at full strength, while two at full
  // strength are clearly brighter.
  EXPECT_NEAR(brightness(0.5, 0.5), one, 1);
}

TEST_F(ReportDialog, CancellingARenderDropsTheQueue) {
  for (int i = 0; i < 4; ++i) AddCustom();
  Open();
  Click("add_section_end");
  Click("add_allvps");
  Click("render_all");
  host::RunFor(100);
  host::MakeFail(host::Fault::kRenderBreak, 3);
  host::RunFor(1000);
  const Texts pictures = Pictures();
  // The frame finished before the break keeps its picture. The other three stay empty and are not
  // tried again.
  EXPECT_NE(pictures.at(0), "");
  EXPECT_EQ(std::ranges::count(pictures, ""), 3);
  EXPECT_FALSE(Workspace().renders.HasQueuedFrames());
  EXPECT_EQ(host::ShownTexts(PromptKind::kMessage),
            Texts{"Some frames could not be rendered.\n\nRender cancelled."});
}

TEST_F(ReportDialog, RenderedViewsStayWhileTheirDocumentIsOpen) {
  AddWall();
  AddCustom();
  // Stands a metre to the side, so that its picture differs from the first one.
  AddCustom().SetRelPos({100, 0, 0});
  OpenWithAllViews();
  Click("render_all");
  host::RunFor(100);
  const std::string first = Pictures().at(0);
  EXPECT_NE(first, "");

  // The others wait while another document is shown.
  host::BaseDocument* second = host::InsertDocument(host::BaseDocument::Alloc());
  host::SetActiveDocument(second);
  host::RunFor(500);
  EXPECT_TRUE(Workspace().report.sections.empty());
  host::SetActiveDocument(document_);
  host::RunFor(500);
  // The first picture must not have been replaced, and the second has to follow once its document
  // is shown again.
  const Texts rendered = Pictures();
  EXPECT_TRUE(rendered.at(0) == first);
  EXPECT_TRUE(rendered.at(1) != first && rendered[1] != "");

  // Closing the window stops the rendering, whichever document it shows.
  for (host::BaseDocument* shown : {document_, second}) {
    Click("render_all");
    host::SetActiveDocument(shown);
    host::RunTurn();
    window_->ClickCloseBox();
    host::SetActiveDocument(document_);
    Open();
    EXPECT_FALSE(Workspace().renders.HasQueuedFrames());
  }
  // Stopping the queue must not throw away pictures that were finished earlier.
  EXPECT_TRUE(Pictures() == rendered);

  ASSERT_TRUE(host::SaveDocument(*document_, folder_.Path() / "scene.c4d"));
  host::CloseDocument(document_);
  host::SetActiveDocument(host::InsertDocument(host::LoadDocument(folder_.Path() / "scene.c4d")));
  host::RunFor(500);
  // Pictures are not saved with the document: after loading, both frames are there but empty.
  EXPECT_EQ(Pictures(), Texts(2));
}

TEST_F(ReportDialog, RenderedViewsStandOnlyBesideTheTablesOfTheirPlan) {
  AddWall();
  host::BaseObject& wall = *document_->GetFirstObject();
  host::BaseObject& truss = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::BaseObject& projector = AddCustom(&truss);
  AddCustom();
  host::BaseObject& screen =
      *document_->InsertObject(host::BaseObject::Alloc(host::Ocube), &projector);
  screen.SetRelPos({0, 0, 400});
  host::BaseObject& sonde = *document_->InsertObject(host::BaseObject::Alloc(kSondeObject));
  sonde.SetRelPos({50, 0, 300});
  OpenWithAllViews();
  TypeTitle("Town hall");
  Click("render_all");
  host::RunFor(500);
  const Texts rendered = Pictures();
  ASSERT_EQ(std::ranges::count(rendered, ""), 0);
  // Closing and opening makes the window read the scene again, while the document keeps the
  // report.
  const auto reopen = [&] {
    window_->ClickCloseBox();
    Settle();
    Open();
    EXPECT_EQ(Workspace().report.title, "Town hall");
  };

  // Each change alters something that the tables or the pictures show, including a name, which no
  // pixel depends on. The views have to disappear for every one of them, or they would stand
  // beside tables of another plan.
  const struct {
    const char* name;
    host::BaseObject& object;
    std::int32_t parameter;
    host::GeData value;
  } changes[] = {
      {"move the truss", truss, host::ID_BASEOBJECT_REL_POSITION, host::Vector(0, 50, 0)},
      {"move the wall", wall, host::ID_BASEOBJECT_REL_POSITION, host::Vector(0, 0, 300)},
      {"move what is below a projector", screen, host::ID_BASEOBJECT_REL_POSITION,
       host::Vector(0, 50, 400)},
      {"move a Sonde", sonde, host::ID_BASEOBJECT_REL_POSITION, host::Vector(-50, 0, 300)},
      {"rename", projector, host::ID_BASELIST_NAME, "West"},
      {"solo", projector, MANAGER_SOLO.id, true}};
  for (const auto& [name, object, parameter, value] : changes) {
    ASSERT_TRUE(host::EditParameter(*document_, object, parameter, value)) << name;
    reopen();
    EXPECT_TRUE(Pictures() == Texts(2)) << name;
    Export();
    EXPECT_EQ(host::ShownTexts(PromptKind::kQuestion).back(),
              "PDF exported (1 pages).\nViews that are missing, because they were not rendered: "
              "2.\n\nOpen it now?")
        << name;
    // Undoing brings the old pictures back without rendering. It also returns the scene to the
    // rendered plan, from which the next change starts.
    ASSERT_TRUE(document_->DoUndo());
    reopen();
    EXPECT_TRUE(Pictures() == rendered) << name << ", undone";
  }

  // The selection, the camera of the viewport and the name of the file are no part of the plan, so
  // the views have to survive all three.
  document_->SetActiveObject(&projector);
  document_->GetActiveBaseDraw()->GetUsedCamera().SetRelPos({500, 900, -500});
  ASSERT_TRUE(host::SaveDocument(*document_, folder_.Path() / "other name.c4d"));
  reopen();
  EXPECT_TRUE(Pictures() == rendered);
  Click("reload");
  EXPECT_TRUE(Pictures() == rendered);
}

TEST_F(ReportDialog, RenderingReadsTheSceneSoThatTheTablesFollow) {
  host::BaseObject& projector = AddCustom();
  OpenWithAllViews();
  for (const char* render : {"render_all", "render_block"}) {
    const std::string name = std::string("Seen by ") + render;
    // Renamed behind the window's back: its tables still have the old name, and the export has to
    // point that out.
    projector.SetName(name);
    Settle();
    Export();
    EXPECT_NE(host::ShownTexts(PromptKind::kQuestion).back().find("\"Reload from scene\""),
              std::string::npos);
    Click(render);
    host::RunFor(200);
    // Either button has to read the scene before it renders. The tables then have the new name and
    // the hint is gone from the next export.
    EXPECT_EQ(Workspace().scene.projectors.at(0).name, name);
    EXPECT_NE(Pictures().at(0), "");
    Export();
    EXPECT_EQ(host::ShownTexts(PromptKind::kQuestion).back(),
              "PDF exported (1 pages).\n\nOpen it now?");
  }
}

TEST_F(ReportDialog, AChangeWhileViewsRenderStartsThemAgain) {
  AddWall();
  AddCustom();
  host::BaseObject& projector = AddCustom();
  OpenWithAllViews();
  host::AnswerMenu("3 per row");
  Click("vpcols");
  const auto move = [&](double x) {
    host::EditParameter(*document_, projector, host::ID_BASEOBJECT_REL_POSITION,
                        host::Vector(x, 0, 0));
  };
  Click("render_all");
  host::RunFor(100);
  // The first frame is already rendered from the old place, so it has to be rendered again with
  // the others.
  move(90);
  host::RunFor(1000);
  const Texts restarted = Pictures();
  Click("render_all");
  host::RunFor(1000);
  EXPECT_EQ(std::ranges::count(restarted, ""), 0);
  // Compares with a full render of the resting plan. A frame left over from before the move would
  // differ.
  EXPECT_TRUE(Pictures() == restarted);

  // A plan that never rests.
  const auto queued = [&] {
    return Workspace().renders.QueuedFrameCount(Workspace().report.sections.at(0).blocks.at(0).id);
  };
  Click("render_all");
  int ticks = 0;
  // The projector moves on at every tick. If each move started the queue from the beginning, it
  // would never empty, and the limit of 100 ends the loop in that case.
  for (; queued() > 0 && ticks < 100; ++ticks) {
    const int before = queued();
    move(10 * ticks);
    host::RunFor(100);
    // No more than one frame may be finished in a tick.
    EXPECT_GE(queued(), before - 1) << ticks;
  }
  EXPECT_LT(ticks, 100);
  const Texts restless = Pictures();
  EXPECT_EQ(std::ranges::count(restless, ""), 0);

  // They show the plan that the tables print.
  move(Workspace().scene.projectors.at(0).machines.at(0).position->x);
  // The projector is back at the place that the window last read, so a fresh render has to repeat
  // the restless pictures. Had they been taken from different places, they would not match.
  Click("render_all");
  host::RunFor(1000);
  EXPECT_TRUE(Pictures() == restless);
}

TEST_F(ReportDialog, TakesThePointerAndTheWheelAtAnyScale) {
  host::Theme large = host::Theme::Light();
  // Wider digits enlarge the window's scale, so places in pixels and in the editor's units no
  // longer agree.
  large.digit_width = 10;
  host::SetTheme(large);
  Open();
  LoadDemo();
  const ReportEditor& editor = Workspace().editor;

  host::PixelPoint start = At("field_title");
  // Goes from the middle of the field to the start of its text. The distance is in the editor's
  // units and has to be scaled to pixels.
  start.x = static_cast<int>(start.x - 190 * editor.scale);
  window_->Drag(kReportEditorGadget, {start, {start.x + 20, start.y}, {start.x + 500, start.y}});
  window_->Type("Dragged over");
  EXPECT_EQ(Workspace().report.title, "Dragged over");
  // Selects only the word under the pointer, so "over" stays.
  window_->DoubleClick(kReportEditorGadget, start);
  window_->Type("Clicked");
  EXPECT_EQ(Workspace().report.title, "Clicked over");
  host::RunFor(700);
  EXPECT_FALSE(editor.text_edit->caret_visible);

  window_->Hover(kReportEditorGadget, At("export"));
  EXPECT_TRUE(editor.hovered);
  window_->Leave();
  host::RunFor(100);
  EXPECT_FALSE(editor.hovered);

  window_->Wheel(kReportEditorGadget, -1200);
  EXPECT_EQ(editor.edit_scroll.offset, 3 * 48);
}

TEST_F(ReportDialog, DoesNotOpenWithoutItsFonts) {
  // The folder exists but is empty, so it is the files that are missed.
  std::filesystem::create_directories(folder_.Path() / "res/fonts");
  SetPluginRootPath(folder_.Path());
  EXPECT_FALSE(host::CallCommand(kInstallationReportCommand));
  EXPECT_EQ(host::ShownTexts(PromptKind::kMessage),
            Texts{"The fonts in res/fonts are missing. Reinstall the plug-in."});
}

}  // namespace
}  // namespace kavel
