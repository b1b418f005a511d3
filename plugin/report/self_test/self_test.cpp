// The self-test that "-bc_report_test FOLDER" runs, and its second half in the real dialog.
#include <filesystem>
#include <memory>
#include <utility>

#include "engine/base/read_file.h"
#include "engine/base/save_file.h"
#include "engine/report/demo.h"
#include "host/system/system.h"
#include "plugin/base/root_path.h"
#include "plugin/report/dialog.h"
#include "plugin/report/report.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/self_test/editor_cases.h"
#include "plugin/report/self_test/scratch_scene.h"
#include "plugin/report/storage.h"
#include "plugin/report/top_view.h"

namespace kavel {
namespace {

// What the command line asked for. It waits here until the host has started, when
// RunReportSelfTest takes it.
struct TestRequest {
  bool is_set = false;
  std::filesystem::path folder;  // empty if the command line lacks it
  bool with_window = false;
};

TestRequest request;
// Stays true after the first RunReportSelfTest, so that arguments scanned later run the test at
// once.
bool host_started = false;

void WriteResults(const ReportTestLog& log, const std::filesystem::path& folder) {
  const std::filesystem::path file = folder / "results.txt";
  const bool saved = SaveFile(file, log.text);
  if (!saved) host::ConsoleWarn("bc_report_test: cannot write " + file.string());
  host::ConsolePrint("bc_report_test: " + std::to_string(log.passed) + " passed, " +
                     std::to_string(log.failed) + " failed -> " + file.string());
  // A results file that cannot be written fails the command line just like a failed case, even if
  // all cases passed.
  if (!saved || log.failed > 0) host::FailCommandLine("The report's self-test failed.");
}

// An empty `error` is a pass. Otherwise the error is added to the text after a colon, so the log
// gives the reason beside the case.
void AddOutcome(ReportTestLog& log, const std::string& text, const std::string& error) {
  AddReportTestResult(log, error.empty(), error.empty() ? text : text + ": " + error);
}

// Builds a report with nothing but one lens shift table, as the first block of the first section,
// because that is where ProbeRigTableText puts the options.
void CheckRigTable(ReportTestLog& log, const ReportScene& scene, const ReportFonts& fonts) {
  Report report;
  report.sections = {MakeReportSection(report, "Rig")};
  report.sections[0].blocks = {MakeReportBlock(report, BlockKind::kTable)};
  report.sections[0].blocks[0].source = TableSource::kLensShift;
  // Flags that `expected` does not name are false, and the comparison covers all four. In the
  // second case, therefore, any red text or red note fails the test.
  const struct {
    const char* text;
    TableOptions options;
    RigTableText expected;
  } cases[] = {
      {"rig table: every machine is listed, in red where its lens runs out of shift",
       {.expand_stacks = true, .flag_shift_range = true},
       {.red_text = true, .red_note = true, .last_machine = true, .machine_count = true}},
      {"rig table: nothing is red without the flag",
       {.expand_stacks = true, .flag_shift_range = false},
       {.last_machine = true, .machine_count = true}},
      {"rig table: a folded rig keeps its own row, in red",
       {.expand_stacks = false, .flag_shift_range = true},
       {.red_text = true, .red_note = true, .machine_count = true}},
  };
  for (const auto& [text, options, expected] : cases) {
    AddReportTestResult(log, ProbeRigTableText(report, scene, options, fonts) == expected, text);
  }
}

// The new document holds no report yet, so what is read back must come from StoreReport. If it
// cannot be allocated, the case fails before the pointer is used.
void CheckStorage(ReportTestLog& log, const Report& report) {
  const host::Owned<host::BaseDocument> document = host::BaseDocument::Alloc();
  if (document) StoreReport(*document, report);
  AddReportTestResult(log, document && LoadReport(*document) == report,
                      "storage: a stored report reads back the same");
}

// Compares each pixel with the top left one and stops at the first that differs. A bitmap without
// pixels gives false.
bool ShowsSomething(const host::BaseBitmap& bitmap) {
  for (int y = 0; y < bitmap.GetHeight(); ++y) {
    for (int x = 0; x < bitmap.GetWidth(); ++x) {
      if (bitmap.GetPixel(x, y) != bitmap.GetPixel(0, 0)) return true;
    }
  }
  return false;
}

// Returns the error, or an empty string on success.
std::string RenderToFile(const host::BaseDocument& document, ViewRequest view,
                         const std::filesystem::path& file) {
  // `view` is a copy, and its size is replaced here, so both test pictures come out at 640 x 360
  // whatever the request said.
  view.width = 640;
  view.height = 360;
  const RenderedView rendered = RenderView(&document, view);
  if (rendered.bitmap == nullptr) return rendered.error;
  // Saved before it is judged, so a picture of one colour is still in the folder to look at.
  if (!rendered.bitmap->Save(file, host::ImageFormat::kPng)) return "the file was not written";
  return ShowsSomething(*rendered.bitmap) ? "" : "the picture has one colour";
}

void CheckViews(ReportTestLog& log, const host::BaseDocument& document,
                const std::string& projector, const std::filesystem::path& folder) {
  // Rendered in a statement of its own, because LastTopViewDiagnostic must be read after the
  // render. Inside one call, the order in which the arguments are evaluated would not be fixed.
  const std::string error = RenderToFile(document, {kTopCameraId}, folder / "top.png");
  AddOutcome(log, "render: the top view, " + LastTopViewDiagnostic(), error);
  AddOutcome(log, "render: the view of a projector with its test pattern",
             RenderToFile(document,
                          {.camera_id = projector,
                           .projectors = {.test_pattern_ids = {projector}, .solo_id = projector}},
                          folder / "projector.png"));
}

// Returns the error, or an empty string on success.
std::string ExportToFile(const ReportWorkspace& workspace, const std::filesystem::path& file) {
  // The first frame without a picture ends the function before any file is written.
  for (const ReportSection& section : workspace.report.sections) {
    for (const ReportBlock& block : section.blocks) {
      for (int frame = 0; frame < block.FrameCount(workspace.scene); ++frame) {
        if (workspace.renders.FrameState({block.id, frame}) != FrameRenderState::kRendered) {
          return "a frame was not rendered";
        }
      }
    }
  }
  std::string error = workspace.WritePdf(file).error;
  if (!error.empty()) return error;
  // A PDF begins with "%PDF-". A file that cannot be read back counts as empty text and fails the
  // same test.
  return ReadFile(file).value_or("").starts_with("%PDF-") ? "" : "the file is no PDF";
}

void RunOffscreenCases(ReportTestLog& log, host::BaseDocument& document, const ReportFonts& fonts,
                       const std::filesystem::path& folder) {
  ReportWorkspace workspace(fonts, nullptr);
  workspace.scene = CaptureReportScene(document);
  const ReportScene& scene = workspace.scene;
  // The rig counts as one projector, however many machines it has, so the rig and the single one
  // make 2.
  AddReportTestResult(log, scene.projectors.size() == 2, "scene: both projectors are captured");
  // The cases below take the id of the first projector, so an empty list must stop here.
  if (scene.projectors.empty()) return;
  workspace.report = MakeDemoReport(scene);

  // The editor cases edit a demo report of their own, so `workspace.report` is still unchanged for
  // the storage and export cases.
  RunReportEditorSelfTest(log, scene, fonts);
  CheckRigTable(log, scene, fonts);
  CheckStorage(log, workspace.report);
  CheckViews(log, document, scene.projectors.front().id, folder);

  workspace.QueueAllFrames();
  std::string error;
  // Each pass renders one frame. The loop ends when no frame is left or at the first error, and
  // that error then stands in for the export's result.
  while (error.empty() && workspace.renders.RenderNext(&document, workspace.report, scene, error)) {
  }
  if (error.empty()) error = ExportToFile(workspace, folder / "report.pdf");
  AddOutcome(log, "export: the demo report is written with all its pictures", error);
}

// One step for each tick of the dialog's timer, on the scratch scene as the active document.
class WindowRun {
 public:
  // Returns while the test is still under way: the remaining steps run from the dialog's timer,
  // and Finish writes the log. The scratch document goes over to the host here.
  static void Start(ReportTestLog log, std::filesystem::path folder,
                    host::Owned<host::BaseDocument> scratch) {
    const auto run = std::make_shared<WindowRun>();
    run->log_ = std::move(log);
    run->folder_ = std::move(folder);
    // Must be read before the scratch scene becomes active, since Finish makes this document the
    // active one again.
    run->active_before_ = host::GetActiveDocument();
    run->scratch_ = host::InsertDocument(std::move(scratch));
    host::SetActiveDocument(run->scratch_);
    run->dialog_ = OpenReportDialog();
    AddReportTestResult(run->log_, run->dialog_ != nullptr, "window: the dialog opens");
    // Without a dialog there are no ticks, so the results have to be written from here.
    if (run->dialog_ == nullptr) return run->Finish();
    // The script's copy of the shared pointer keeps the run alive after Start has returned.
    run->dialog_->SetScript([run] { run->Tick(); });
  }

 private:
  enum class Step { kDemo, kRenderAll, kExport };

  void Tick() {
    // The demo must never replace the report of a document that the user has turned to.
    if (host::GetActiveDocument() != scratch_) {
      // The run ends early but still goes through Finish, so the failed case gets into the
      // results.
      AddReportTestResult(log_, false, "window: the scratch scene stays active");
      dialog_->Close();
      Finish();
    } else if (step_ == Step::kDemo) {
      dialog_->ReplaceWithDemo();
      step_ = Step::kRenderAll;
    } else if (step_ == Step::kRenderAll) {
      dialog_->RunAction(DialogAction::kRenderAll, 0);
      step_ = Step::kExport;
    } else if (!dialog_->Workspace().renders.HasQueuedFrames()) {
      // While frames are queued, a tick does nothing and the step stays kExport, so the next tick
      // asks again.
      ExportAndClose();
      Finish();
    }
  }

  void ExportAndClose() {
    const ReportWorkspace& workspace = dialog_->Workspace();
    const std::vector<std::string>& failures = dialog_->RenderMessages();
    AddOutcome(log_, "window: the timer renders all frames",
               failures.empty() ? "" : failures.front());
    // The export comes before Close, while the dialog still has its rendered pictures.
    AddOutcome(log_, "window: the report is exported",
               ExportToFile(workspace, folder_ / "window.pdf"));
    dialog_->Close();
    // The document is read after the dialog has closed, because the case is about what closing
    // leaves stored in it.
    AddReportTestResult(
        log_, !dialog_->IsOpen() && LoadReport(*scratch_) == MakeDemoReport(workspace.scene),
        "window: closing leaves the demo report in the document");
  }

  void Finish() {
    // The document may have been closed during the run, so the host is asked before the pointer is
    // used to close it.
    if (host::IsOpenDocument(scratch_)) host::CloseDocument(scratch_);
    host::SetActiveDocument(active_before_);
    WriteResults(log_, folder_);
  }

  ReportTestLog log_;
  std::filesystem::path folder_;
  host::BaseDocument* active_before_ = nullptr;
  // A plain pointer: the run gave up ownership when it inserted the document.
  host::BaseDocument* scratch_ = nullptr;
  ReportBuilderDialog* dialog_ = nullptr;
  Step step_ = Step::kDemo;
};

}  // namespace

void ScanReportTestArguments(std::int32_t argc, const char* const* argv) {
  for (std::int32_t i = 0; i < argc; ++i) {
    // A null entry is read as an empty argument, which matches neither option.
    const std::string_view argument = argv[i] != nullptr ? argv[i] : "";
    // Also counts as a request, so this option without a folder ends in the message that one is
    // needed.
    if (argument == "-bc_report_window") request.is_set = request.with_window = true;
    if (argument != "-bc_report_test") continue;
    request.is_set = true;
    const char* next = i + 1 < argc ? argv[i + 1] : nullptr;
    // The word after the option is the folder unless it starts with a dash. "-bc_report_test out"
    // takes "out" and skips it; in "-bc_report_test -bc_report_window" the folder stays empty and
    // the second word is still read as an option.
    if (next != nullptr && *next != '-') request.folder = argv[++i];
  }
  if (host_started) RunReportSelfTest();
}

void RunReportSelfTest() {
  host_started = true;
  // Takes the request and leaves an empty one, so a later call does not run the same test again.
  const TestRequest run = std::exchange(request, {});
  if (!run.is_set) return;
  if (run.folder.empty()) {
    return host::FailCommandLine("The report's self-test needs a folder: -bc_report_test FOLDER.");
  }
  std::error_code ignored;  // a failure is reported when the results are written
  std::filesystem::create_directories(run.folder, ignored);

  ReportTestLog log;
  const ReportFonts fonts(FontFolder());
  host::Owned<host::BaseDocument> scratch = MakeReportTestScene();
  AddOutcome(log, "set-up: the fonts are loaded", fonts.IsLoaded() ? "" : kFontsMissingText);
  AddReportTestResult(log, scratch != nullptr, "set-up: the scratch scene is built");
  // Both set-up cases must pass, since the next call dereferences `scratch` and lays out pages
  // with the fonts.
  if (log.failed > 0) return WriteResults(log, run.folder);

  RunOffscreenCases(log, *scratch, fonts, run.folder);
  if (run.with_window) {
    // The log moves into the window run, which writes the results when it finishes; writing them
    // here as well would be too early.
    WindowRun::Start(std::move(log), run.folder, std::move(scratch));
  } else {
    WriteResults(log, run.folder);
  }
}

}  // namespace kavel
