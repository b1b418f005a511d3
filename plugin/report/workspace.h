// A report with everything that is derived from it, and the editor that shows it. Main thread.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "plugin/report/editor/editor.h"

namespace kavel {

// The editor points at the other members, so a workspace is neither copied nor moved.
struct ReportWorkspace {
  // The fonts and the listener, which may be null, must outlive it.
  ReportWorkspace(const ReportFonts& report_fonts, ReportEditorListener* listener);
  ReportWorkspace(const ReportWorkspace&) = delete;
  ReportWorkspace& operator=(const ReportWorkspace&) = delete;

  // Lays out the pages and the sheet, and hands both to the editor.
  void LayOut();
  void QueueAllFrames();

  struct Export {
    std::size_t page_count = 0;
    int missing_views = 0;
    std::string error;  // empty on success
  };
  // Lays the report out afresh. Frames without a picture are written as placeholders.
  [[nodiscard]] Export WritePdf(const std::filesystem::path& file) const;

  const ReportFonts& fonts;
  Report report;
  ReportScene scene;
  ReportRender renders;
  std::vector<ReportPage> pages;
  EditorLayout editor_layout;
  ReportEditor editor;
};

}  // namespace kavel
