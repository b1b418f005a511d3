// The window of the Installation Report command. It edits the report of the active document, which
// holds every change at once; its timer lays the report out and renders queued frames. Main thread.
#pragma once

#include <functional>
#include <list>
#include <optional>
#include <string>
#include <vector>

#include "host/dialogs/dialog.h"
#include "plugin/report/document_link.h"
#include "plugin/report/preview_area.h"
#include "plugin/report/workspace.h"

namespace kavel {

class ReportBuilderDialog final : public host::GeDialog, public ReportEditorListener {
 public:
  explicit ReportBuilderDialog(ReportFonts fonts) : fonts_(std::move(fonts)) {}

  const ReportWorkspace& Workspace() const { return workspace_; }
  // Without asking.
  void ReplaceWithDemo();

  // For the self-test: runs after every tick of the timer until the window closes. While there is a
  // script, render failures are not shown but kept for it.
  void SetScript(std::function<void()> script) { script_ = std::move(script); }
  const std::vector<std::string>& RenderMessages() const { return render_messages_; }

  bool CreateLayout() override;
  bool InitValues() override;
  bool CoreMessage(std::int32_t id, const host::BaseContainer& message) override;
  void Timer() override;
  void DestroyWindow() override;

  void Changed(std::int32_t stale_block) override;
  void RunAction(DialogAction action, std::int32_t block) override;
  bool Confirm(const char* question) override;
  void FocusEditor() override;
  std::int32_t ShowPopupMenu(const host::Menu& menu) override;

 private:
  void FollowActiveDocument();
  void Bind(host::BaseDocument* document);
  void PutViewsAside();
  void TakeViewsBack();
  // Returns whether the plan is another one.
  bool CaptureScene();
  void LayOut();
  void Store();
  void RenderQueuedFrames();
  void ExportReportPdf();

  ReportFonts fonts_;
  ReportWorkspace workspace_{fonts_, this};
  ReportPreviewArea preview_{workspace_.editor, fonts_};
  DocumentLink document_;
  // The rendered views of the other open documents that the window has shown.
  struct OtherViews {
    DocumentLink document;
    ReportRender renders;
  };
  std::list<OtherViews> other_views_;
  std::optional<double> last_change_ms_;  // of a change that is not laid out yet
  double last_blink_ms_ = 0;
  int restarts_ = 0;  // of the rendering under way
  // Finishes a rendering whose document never rests. It has the plan of the workspace's scene.
  host::Owned<host::BaseDocument> resting_copy_;
  std::vector<std::string> render_messages_;
  std::function<void()> script_;
};

// Opens the command's dialog. Returns null, after telling the user why if it can, when it does not
// open.
ReportBuilderDialog* OpenReportDialog();

}  // namespace kavel
