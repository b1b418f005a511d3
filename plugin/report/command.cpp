// The Installation Report command, which owns the dialog.
#include <memory>

#include "host/plugins/command_data.h"
#include "host/system/prompts.h"
#include "plugin/base/icons.h"
#include "plugin/base/root_path.h"
#include "plugin/report/dialog.h"
#include "plugin/report/report.h"

namespace kavel {
namespace {

constexpr host::Size kWindowSize = {1200, 860};

class InstallationReportCommand;
// Lets OpenReportDialog reach the command that the host owns. It is null until registration
// creates the command, and again once the command is destroyed.
InstallationReportCommand* registered = nullptr;

class InstallationReportCommand final : public host::CommandData {
 public:
  InstallationReportCommand() { registered = this; }
  ~InstallationReportCommand() override { registered = nullptr; }

  bool Execute(host::BaseDocument*, host::GeDialog*) override { return Open() != nullptr; }

  bool RestoreLayout(void* saved) override {
    // A restored layout may be the first use, so the dialog has to be made before it is
    // dereferenced.
    return MakeDialog() && dialog_->RestoreLayout(kInstallationReportCommand, 0, saved);
  }

  ReportBuilderDialog* Open() {
    const bool is_open = MakeDialog() && dialog_->Open({.plugin_id = kInstallationReportCommand,
                                                        .size = kWindowSize});
    return is_open ? dialog_.get() : nullptr;
  }

 private:
  // At first use, so that the host's start does not wait for the fonts.
  bool MakeDialog() {
    // The dialog object stays when its window closes, so the views it has rendered are there at
    // the next opening.
    if (dialog_ != nullptr) return true;
    ReportFonts fonts(FontFolder());
    // A failure is not remembered: dialog_ stays null, and the next attempt loads the fonts and
    // tells the user again.
    if (!fonts.IsLoaded()) {
      host::MessageDialog(kFontsMissingText);
      return false;
    }
    dialog_ = std::make_unique<ReportBuilderDialog>(std::move(fonts));
    return true;
  }

  std::unique_ptr<ReportBuilderDialog> dialog_;
};

}  // namespace

ReportBuilderDialog* OpenReportDialog() {
  // Null stands for three cases: no command, no fonts, or a window that did not open.
  return registered != nullptr ? registered->Open() : nullptr;
}

bool RegisterInstallationReportCommand() {
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kReport);
  return host::RegisterCommandPlugin(
      {.id = kInstallationReportCommand,
       .name = "Installation Report",
       .icon = icon.get(),
       .help = "Compose a report of the installation for the crew, and export it as a PDF file.",
       .command = std::make_unique<InstallationReportCommand>()});
}

}  // namespace kavel
