/*
 * Keeps one workspace in step with the active document. Bind loads the document's report, takes
 * back the views rendered for it earlier and captures its scene. Edits arrive through Changed,
 * which stores them at once but only notes the time; Timer lays the report out after a pause and
 * works through the queued frames. CaptureScene refreshes the scene before work that must match
 * it, and tells whether the plan has changed. Text editing is ended before the report under it is
 * exchanged.
 */
#include "plugin/report/dialog.h"

#include <algorithm>
#include <utility>

#include "engine/report/demo.h"
#include "host/loop/events.h"
#include "host/system/prompts.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/storage.h"

namespace kavel {
namespace {

constexpr int kTimerMs = 100;
// The layout comes at the first tick that is at least this long after the last change, so a burst
// of typing costs one layout.
constexpr double kQuietMs = 300;
constexpr double kBlinkMs = 530;
// New plans 2 to 30 of one rendering each put it off by a tick, and the 31st makes the copy. At
// 100 ms a tick, that is about three seconds of steady change.
constexpr int kMostRestarts = 30;

host::Filename ProposedPdf(const host::BaseDocument* document, const ReportScene& scene) {
  const std::string stem = scene.DocumentStem();
  const host::Filename folder = document != nullptr ? document->GetFile().parent_path() : "";
  // The stem "hall" proposes "hall_report.pdf" in the document's folder; an empty stem proposes
  // "installation_report.pdf".
  return folder / ((stem.empty() ? "installation" : stem) + "_report.pdf");
}

}  // namespace

bool ReportBuilderDialog::CreateLayout() {
  SetTitle("Installation Report");
  return AddUserArea(kReportEditorGadget, host::BFH_SCALEFIT | host::BFV_SCALEFIT, preview_);
}

bool ReportBuilderDialog::InitValues() {
  // When the window is opened again on the same document, Bind puts its views aside and takes the
  // same ones back.
  Bind(host::GetActiveDocument());
  return SetTimer(kTimerMs);
}

bool ReportBuilderDialog::CoreMessage(std::int32_t id, const host::BaseContainer&) {
  if (id == host::EVMSG_CHANGE) FollowActiveDocument();
  return true;
}

void ReportBuilderDialog::Timer() {
  FollowActiveDocument();
  const double now = host::GeGetMilliSeconds();
  if (last_change_ms_ && now - *last_change_ms_ >= kQuietMs) LayOut();
  if (now - last_blink_ms_ >= kBlinkMs) {
    last_blink_ms_ = now;
    if (ToggleCaretBlink(workspace_.editor)) preview_.Redraw();
  }
  preview_.NoticePointerLeaving();
  RenderQueuedFrames();
  // A copy, because the script may close the window, which drops it.
  if (const std::function<void()> script = script_) script();
}

void ReportBuilderDialog::DestroyWindow() {
  EndTextEdit(workspace_.editor);
  resting_copy_.reset();
  // Only the waiting work is dropped. Finished views stay, since the dialog object outlives its
  // window.
  workspace_.renders.DropQueue();
  for (OtherViews& views : other_views_) views.renders.DropQueue();
  script_ = nullptr;
}

void ReportBuilderDialog::Changed(std::int32_t stale_block) {
  // A negative id forgets no rendered view.
  if (stale_block >= 0) {
    workspace_.renders.ForgetBlock(stale_block);
    preview_.PicturesChanged();
  }
  Store();
  last_change_ms_ = host::GeGetMilliSeconds();
  preview_.Redraw();
}

void ReportBuilderDialog::RunAction(DialogAction action, std::int32_t block) {
  EndTextEdit(workspace_.editor);
  switch (action) {
    case DialogAction::kDemo:
      if (host::QuestionDialog("Replace the report with the demo content?")) ReplaceWithDemo();
      break;
    case DialogAction::kReload:
      CaptureScene();
      break;
    case DialogAction::kRenderAll:
      CaptureScene();
      workspace_.QueueAllFrames();
      break;
    case DialogAction::kExport:
      ExportReportPdf();
      break;
    case DialogAction::kRenderBlock:
      // The scene is captured first, so that the frames are queued for the present plan.
      CaptureScene();
      if (const ReportBlock* found = FindReportBlock(workspace_.report, block)) {
        workspace_.renders.QueueBlock(*found, workspace_.scene);
      }
      break;
  }
}

bool ReportBuilderDialog::Confirm(const char* question) {
  return host::QuestionDialog(question);
}

void ReportBuilderDialog::FocusEditor() {
  preview_.TakeFocus();
}

std::int32_t ReportBuilderDialog::ShowPopupMenu(const host::Menu& menu) {
  return host::ShowPopupMenu(menu);
}

void ReportBuilderDialog::ReplaceWithDemo() {
  EndTextEdit(workspace_.editor);
  CaptureScene();
  workspace_.report = MakeDemoReport(workspace_.scene);
  workspace_.renders.Clear();
  Changed(kGeneralChange);
  // This also clears the time that Changed has just noted, so the timer does not lay the same
  // report out again.
  LayOut();
}

void ReportBuilderDialog::FollowActiveDocument() {
  host::BaseDocument* active = host::GetActiveDocument();
  // WasClosed matters when the last document closes: both pointers are then null and look equal.
  // Bind replaces the link, so this does not repeat at every tick.
  if (active != document_.Get() || document_.WasClosed()) Bind(active);
}

void ReportBuilderDialog::Bind(host::BaseDocument* document) {
  EndTextEdit(workspace_.editor);
  // Has to run while document_ still names the old document, because the views are filed under it.
  PutViewsAside();
  document_ = DocumentLink(document);
  const std::optional<Report> report = document != nullptr ? LoadReport(*document) : Report();
  workspace_.report = report.value_or(Report());
  TakeViewsBack();
  CaptureScene();
  render_messages_.clear();
  if (!report) {
    host::MessageDialog(
        "The stored report is damaged or from a newer version. It is kept in the document.");
  }
}

void ReportBuilderDialog::PutViewsAside() {
  other_views_.push_back({document_, std::exchange(workspace_.renders, {})});
  // The entry just added goes too if its document is closed. No entry is left that could match a
  // null document in TakeViewsBack.
  std::erase_if(other_views_, [](const OtherViews& views) { return !views.document.Get(); });
}

void ReportBuilderDialog::TakeViewsBack() {
  const auto own = std::ranges::find_if(other_views_, [this](const OtherViews& views) {
    return views.document.Get() == document_.Get();
  });
  if (own == other_views_.end()) return;
  workspace_.renders = std::move(own->renders);
  other_views_.erase(own);
}

bool ReportBuilderDialog::CaptureScene() {
  // A copy matches the scene it was cloned from, not the one captured now.
  resting_copy_.reset();
  host::BaseDocument* document = document_.Get();
  workspace_.scene = document != nullptr ? CaptureReportScene(*document) : ReportScene();
  const bool is_new_plan = workspace_.renders.FollowScene(workspace_.report, workspace_.scene);
  if (is_new_plan) render_messages_.clear();
  LayOut();
  return is_new_plan;
}

void ReportBuilderDialog::LayOut() {
  last_change_ms_.reset();
  workspace_.LayOut();
  preview_.PicturesChanged();
}

void ReportBuilderDialog::Store() {
  if (host::BaseDocument* document = document_.Get()) StoreReport(*document, workspace_.report);
}

// One frame. While the scene goes on changing, as during a drag, the frames wait. If it never
// rests, they are rendered from a copy, so that nothing can change between them.
void ReportBuilderDialog::RenderQueuedFrames() {
  if (!workspace_.renders.HasQueuedFrames()) {
    restarts_ = 0;
    resting_copy_.reset();
  } else if (resting_copy_ == nullptr && CaptureScene() && ++restarts_ > 1) {
    // The first new plan is rendered at once. Later ones return here, with the queue left as it
    // is, until the limit is passed.
    if (restarts_ <= kMostRestarts) return;
    resting_copy_ = document_.Get()->GetClone();
    if (resting_copy_ != nullptr) resting_copy_->ExecutePasses();
  }
  // If cloning failed, the open document is rendered after all.
  const host::BaseDocument* document =
      resting_copy_ != nullptr ? resting_copy_.get() : document_.Get();
  std::string error;
  if (workspace_.renders.RenderNext(document, workspace_.report, workspace_.scene, error)) {
    preview_.PicturesChanged();
  }
  // An error that several frames share is listed once.
  if (!error.empty() && std::ranges::count(render_messages_, error) == 0) {
    render_messages_.push_back(error);
  }
  // Failures are gathered until the queue is empty, so that the user gets one message for the
  // whole rendering.
  if (render_messages_.empty() || workspace_.renders.HasQueuedFrames() || script_) return;
  std::string text = "Some frames could not be rendered.\n";
  for (const std::string& message : std::exchange(render_messages_, {})) text += "\n" + message;
  host::MessageDialog(text);
}

void ReportBuilderDialog::ExportReportPdf() {
  host::Filename file = ProposedPdf(document_.Get(), workspace_.scene);
  if (!host::FileSelect(file, host::FileSelectMode::kSave, "Export PDF", "pdf")) return;
  const ReportWorkspace::Export result = workspace_.WritePdf(file);
  if (!result.error.empty()) {
    host::MessageDialog("The PDF could not be exported.\n" + result.error);
    return;
  }
  std::string text = "PDF exported (" + std::to_string(result.page_count) + " pages).";
  if (result.missing_views > 0) {
    text += "\nViews that are missing, because they were not rendered: " +
            std::to_string(result.missing_views) + ".";
  }
  host::BaseDocument* document = document_.Get();
  // This capture is kept apart from the workspace, whose scene has to stay the one that the PDF
  // shows.
  if (document != nullptr && CaptureReportScene(*document).plan != workspace_.scene.plan) {
    text +=
        "\nIt shows the plan from before the scene changed. For the present one, press "
        "\"Reload from scene\", render the views and export again.";
  }
  if (host::QuestionDialog(text + "\n\nOpen it now?")) host::GeExecuteFile(file);
}

}  // namespace kavel
