// The plan leaves the application: as a document, and as the report for the crew.
#include <algorithm>

#include "engine/report/tables.h"
#include "host/loop/events.h"
#include "host/system/answers.h"
#include "plugin/report/dialog.h"
#include "plugin/report/report.h"
#include "steps.h"

namespace show {
namespace {

using namespace kavel;

// The editor is one gadget that paints its own buttons and fields; it tells where they are.
class ReportWindow {
 public:
  // Keeps a reference to the dialog's workspace and not a copy, so later clicks find the regions
  // of the current layout. The dialog has to outlive this object.
  explicit ReportWindow(const ReportBuilderDialog& dialog)
      : workspace_(dialog.Workspace()), window_(dialog) {}

  // Lets the host run before the lookup, because an earlier action may still be about to move or
  // create the region.
  void Click(std::string_view region) {
    host::RunFor(500);
    const std::optional<Point2> point = FindRegionPointByName(workspace_.editor, region, 0);
    Require(point.has_value(), "The report's editor has no " + std::string(region) + ".");
    ClickAt(point->x, point->y);
  }

  // Finds the field by its reference, where Click goes by a region's name, and aims at the middle
  // of its box.
  void Replace(EditorField field, const char* text) {
    host::RunFor(500);
    const std::vector<EditorHitRegion>& regions = workspace_.editor.regions;
    const auto region = std::ranges::find(regions, EditorFieldRef{field}, &EditorHitRegion::field);
    Require(region != regions.end(), "The report's editor lacks a field of the header.");
    ClickAt(region->box.x + region->box.w / 2, region->box.y + region->box.h / 2);
    // Selects the old text, so that typing replaces it instead of adding to it.
    window_.Key('A', host::QCTRL);
    window_.Type(text);
    window_.Key(host::KEY_TAB);
  }

  // Without the pointer, and with the last change laid out.
  const host::WindowDriver& AtRest() {
    window_.Leave();
    host::RunFor(500);
    return window_;
  }

  void Close() { window_.ClickCloseBox(); }

 private:
  // The coordinates count from the editor gadget, and the casts cut fractions off: 120.7 becomes
  // pixel 120.
  void ClickAt(double x, double y) {
    window_.Click(kReportEditorGadget, host::PixelPoint{static_cast<int>(x), static_cast<int>(y)});
  }

  const ReportWorkspace& workspace_;
  host::WindowDriver window_;
};

Figures WestRow(const ReportScene& scene) {
  // Positions in a row's cells. They have to follow the column order that FillReportTable gives
  // the table of surfaces.
  enum Column { kName = 1, kThrow = 2, kPixel = 6, kLux = 7 };
  const ReportTable table = FillReportTable(TableSource::kSurfaces, scene);
  const auto row = std::ranges::find_if(
      table.rows, [](const ReportRow& each) { return each.cells.at(kName).text == kWest; });
  Require(row != table.rows.end(), "The report lacks a projector.");
  return {.distance = row->cells.at(kThrow).text,
          .pixel = row->cells.at(kPixel).text,
          .lux = row->cells.at(kLux).text};
}

}  // namespace

void SaveAndReopen(const Studio& studio) {
  Say("\nSave the document, close it and open it again.");
  const std::filesystem::path file = studio.File("Town Hall.c4d");
  Require(host::SaveDocument(studio.Document(), file), "The document cannot be saved.");
  Say("  -> " + file.string());
  // Nothing of the old document remains, so what the later steps see comes from the file.
  // References to its objects end here.
  host::CloseAllDocuments();
  host::Owned<host::BaseDocument> loaded = host::LoadDocument(file);
  Require(loaded != nullptr, "The document cannot be opened.");
  studio.Show(std::move(loaded));
}

Figures PrintTheReport(const Studio& studio) {
  Say("\nCompose the report from the demo, render its views and export it.");
  const ReportBuilderDialog* dialog = OpenReportDialog();
  Require(dialog != nullptr, "The report's window does not open.");
  ReportWindow window(*dialog);
  // The answer has to be ready before the click that raises the question.
  host::AnswerQuestion(true);  // Replace the report?
  window.Click("demo");
  window.Replace(EditorField::kTitle, "Winter Lights");
  window.Replace(EditorField::kVenue, "Town Hall, Market Square");
  window.Replace(EditorField::kClient, "City Events Office");
  window.Replace(EditorField::kDates, "12 to 14 December");

  // Rendering goes on after the click. The loop below keeps the host running until no frame is
  // queued, so that the saved windows show the pictures.
  window.Click("render_all");
  while (dialog->Workspace().renders.HasQueuedFrames()) host::RunFor(100);
  studio.SaveWindow(window.AtRest(), "report_editor.png");
  window.Click("mode_pages");
  studio.SaveWindow(window.AtRest(), "report_pages.png");

  const std::filesystem::path file = studio.File("report.pdf");
  // A report left by an earlier run would pass the check for existence below. Removing a file that
  // is not there is no error.
  std::filesystem::remove(file);
  host::AnswerFileDialog(file);
  host::AnswerQuestion(false);  // Open it now?
  window.Click("export");
  Require(std::filesystem::exists(file), "The report was not exported.");
  Say("  -> " + file.string());

  // Read before the window closes, because the scene belongs to the dialog's workspace.
  const Figures figures = WestRow(dialog->Workspace().scene);
  window.Close();
  return figures;
}

}  // namespace show
