/*
 * Ties a report to its derived pages, its pictures and the editor. The editor holds pointers to
 * these members, so a change to the report or the scene shows in its layout only after LayOut.
 */
#include "plugin/report/workspace.h"

#include <algorithm>

#include "engine/report/pdf.h"

namespace kavel {

ReportWorkspace::ReportWorkspace(const ReportFonts& report_fonts, ReportEditorListener* listener)
    : fonts(report_fonts) {
  AttachReportEditor(editor, &report, &scene, &renders, listener);
}

void ReportWorkspace::LayOut() {
  pages = LayoutReportPages(report, scene, fonts);
  editor_layout = LayoutReportEditorView(report, scene, fonts);
  editor.pages = &pages;
  editor.layout = &editor_layout;
  // Page images made from the previous layout would no longer match the new pages.
  DropPageImages(editor);
}

void ReportWorkspace::QueueAllFrames() {
  for (const ReportSection& section : report.sections) {
    for (const ReportBlock& block : section.blocks) renders.QueueBlock(block, scene);
  }
}

ReportWorkspace::Export ReportWorkspace::WritePdf(const std::filesystem::path& file) const {
  // The `pages` member may be older than the report, and this const method must not refresh it.
  const std::vector<ReportPage> current = LayoutReportPages(report, scene, fonts);
  int missing_views = 0;
  for (const ReportPage& page : current) {
    // Counts places, not pictures: a missing picture that is used twice counts as two.
    missing_views += static_cast<int>(std::ranges::count_if(page.items, [&](const auto& item) {
      return item.kind == DrawItemKind::kImage && renders.FrameImage(item.image) == nullptr;
    }));
  }
  return {current.size(), missing_views,
          WritePdfReport(file, current, report, ImagesOf(&renders), fonts)};
}

}  // namespace kavel
