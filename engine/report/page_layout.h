// Lays a report out on A4 pages, and as the continuous sheet of the editor. Both have the same page
// breaks. Frames become image items whether or not they have been rendered. Thread-safe.
#pragma once

#include <vector>

#include "engine/report/draw_items.h"
#include "engine/report/fonts.h"
#include "engine/report/report.h"

namespace kavel {

// Returns at least one page.
std::vector<ReportPage> LayoutReportPages(const Report& report, const ReportScene& scene,
                                          const ReportFonts& fonts);

// A section's heading, or the part of a block that lies on one page. Lengths are points.
struct EditorLayoutEntry {
  std::int32_t section = 0;
  std::int32_t block = 0;  // 0 for the heading
  double top = 0;          // on the sheet
  double height = 0;
  int page = 0;                       // the number of the page that begins here; 0 for none
  std::vector<ReportDrawItem> items;  // x on the page, y on the sheet
};

struct EditorLayout {
  std::vector<EditorLayoutEntry> entries;
  double height = 0;
};

// A block with frames ends in an empty line for the editor's caption field.
EditorLayout LayoutReportEditorView(const Report& report, const ReportScene& scene,
                                    const ReportFonts& fonts);

// The number of the page that begins with the section or block; 0 for none and for the first page.
int PageStartingAtSection(const EditorLayout& layout, std::int32_t section);
int PageStartingAtBlock(const EditorLayout& layout, std::int32_t block);

// The four short fields of the header, in their order on the page.
struct HeaderDetail {
  const char* label;
  std::string Report::* text;
};
inline constexpr HeaderDetail kHeaderDetails[] = {{"VENUE", &Report::venue},
                                                  {"CLIENT", &Report::client},
                                                  {"DATES", &Report::dates},
                                                  {"VERSION", &Report::version}};

}  // namespace kavel
