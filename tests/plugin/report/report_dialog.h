// The report's window, driven by pixel and key, beside a view of the scene.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/report/tables.h"
#include "host/driver/window_driver.h"
#include "host/plugins/command_data.h"
#include "host/system/prompts.h"
#include "plugin/report/dialog.h"
#include "plugin/report/report.h"
#include "tests/plugin/projector/view/view_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {

using Texts = std::vector<std::string>;

// Open must run before anything else that uses the window: it sets dialog_, through which the
// workspace is read, and window_, through which clicks and keys are sent. Neither is valid before
// that.
class ReportDialog : public ViewScene {
 protected:
  void Open() {
    ASSERT_TRUE(host::CallCommand(kInstallationReportCommand));
    dialog_ = OpenReportDialog();
    window_.emplace(kInstallationReportCommand);
  }

  // With a view from each projector.
  void OpenWithAllViews() {
    Open();
    // The report is still empty here, so the new section and its block come first, which is where
    // Pictures looks.
    Click("add_section_end");
    Click("add_allvps");
  }

  const ReportWorkspace& Workspace() const { return dialog_->Workspace(); }

  host::PixelPoint At(std::string_view region, int index = 0) {
    // Lets pending work run first, so that the region is found where it is now. An unknown region
    // throws here, which ends the test.
    host::RunTurn();
    const Point2 point = FindRegionPointByName(Workspace().editor, region, index).value();
    return {static_cast<int>(point.x), static_cast<int>(point.y)};
  }
  void Click(std::string_view region, int index = 0) {
    window_->Click(kReportEditorGadget, At(region, index));
  }
  // Every row of every table.
  Texts TableTexts() const {
    Texts rows;
    for (int source = 0; source < kTableSourceCount; ++source) {
      for (const ReportRow& row : FillReportTable(TableSource{source}, Workspace().scene).rows) {
        std::string& text = rows.emplace_back();
        // The mark after each cell keeps different rows apart: "1" and "23" give "1|23|", while
        // "12" and "3" give "12|3|".
        for (const ReportCell& cell : row.cells) text += cell.text + "|";
      }
    }
    return rows;
  }
  // With a part that has another colour.
  void AddWall() {
    // The boxes are 300 and 750 wide and stand at 509.8 and 509.5, so their faces do not fall into
    // one plane.
    for (const double colour : {0.2, 0.5}) {
      host::BaseObject& wall = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
      wall.SetParameter(host::CUBE_SIZE, host::Vector(1500 * colour, 1000, 20));
      wall.SetRelPos({0, 0, 510 - colour});
      wall.SetParameter(host::ID_BASEOBJECT_USECOLOR, host::kColourAlways);
      wall.SetParameter(host::ID_BASEOBJECT_COLOR, host::Vector(colour));
    }
  }
  // The pixels of the first block's frames; empty for one that is not rendered.
  Texts Pictures() const {
    Texts pictures;
    const ReportBlock& block = Workspace().report.sections.at(0).blocks.at(0);
    for (int frame = 0; frame < block.FrameCount(Workspace().scene); ++frame) {
      const host::BaseBitmap* bitmap = Workspace().renders.FrameImage({block.id, frame});
      std::string& pixels = pictures.emplace_back();
      // The empty string has been added already, so the index in the list stays the frame's
      // number.
      if (bitmap == nullptr) continue;
      // Copies the whole bitmap in one piece from its first row, which relies on three bytes a
      // pixel and on rows that follow each other without gaps.
      pixels.assign(reinterpret_cast<const char*>(bitmap->Row(0)),
                    std::size_t{3} * bitmap->GetWidth() * bitmap->GetHeight());
    }
    return pictures;
  }
  void LoadDemo() {
    // Answers are laid out before the click, because the question comes up while the click is
    // handled.
    host::AnswerQuestion(true);
    Click("demo");
  }
  void TypeTitle(const char* text) {
    Click("field_title");
    window_->Type(text);
  }
  void Export(bool open_it = false) {
    // The name is given without an extension, and pdf_ is where the finished file is expected.
    host::AnswerFileDialog(folder_.Path() / "report");
    host::AnswerQuestion(open_it);
    Click("export");
  }

  ScratchFolder folder_;
  // Built from folder_, which therefore has to be declared before it.
  std::filesystem::path pdf_ = folder_.Path() / "report.pdf";
  ReportBuilderDialog* dialog_ = nullptr;
  std::optional<host::WindowDriver> window_;
};

}  // namespace kavel
