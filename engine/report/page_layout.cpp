/*
 * Runs the whole report through one PageFlow and turns the pieces that it yields into either of
 * two results. LayoutReportPages gathers the pieces by page and adds bookmarks and footers;
 * LayoutReportEditorView leaves out the header and the captions and stacks the rest on one long
 * sheet. Both start from FlowReport, so the editor shows the same page breaks as the pages.
 * Headings are held back and drawn only when the content after them claims its room, so the order
 * of calls on the flow matters.
 */
#include "engine/report/page_layout.h"

#include <algorithm>
#include <iterator>

#include "engine/base/text.h"
#include "engine/display/text_measure.h"
#include "engine/report/frame_layout.h"
#include "engine/report/table_layout.h"

namespace kavel {
namespace {

// PageFlow keeps the largest gap asked for and does not add them up: the 14 after a block and the
// 24 before the next section make 24.
constexpr double kSectionGap = 24;
constexpr double kBlockGap = 14;
constexpr double kHeadingRuleHeight = 5;  // the rule is the bottom of this strip
constexpr double kUnderHeadingGap = 10;
constexpr double kCaptionLineHeight = 16;
// On the sheet a block's tools stand above its top right corner.
constexpr double kFrameToolsHeight = 18;
constexpr ReportTextStyle kFooterStyle = {.size = 7.5, .colour = PaperColours::kMutedInk};

// Wraps a text as its field in the editor does, and leaves out an empty one.
void FlowField(PageFlow& flow, const std::string& text, const ReportTextStyle& style,
               double field_width) {
  // An empty text would still wrap to one line, which Lines turns into a gap.
  if (!text.empty()) flow.Lines(flow.Wrap(text, style, field_width - 2 * kFieldPadding));
}

void FlowHeaderDetails(PageFlow& flow, const Report& report) {
  std::vector<const char*> labels;
  std::vector<WrappedText> values;
  std::size_t line_count = 0;
  for (const HeaderDetail& detail : kHeaderDetails) {
    const std::string_view text = Trimmed(report.*detail.text, kWhiteSpace);
    if (text.empty()) continue;
    labels.push_back(detail.label);
    values.push_back(flow.Wrap(text, kHeaderValueStyle, kHeaderColumnWidth - 2 * kFieldPadding));
    line_count = std::max(line_count, values.back().lines.size());
  }
  if (labels.empty()) return;

  const auto left = [](std::size_t column) {
    return static_cast<double>(column) * (kHeaderColumnWidth + kHeaderColumnGap);
  };
  flow.Gap(kHeaderDetailsGap);
  // Keeps labels and values on one page if a page can hold them; a taller set breaks between lines
  // in the loop below.
  flow.Keep(kHeaderLabelStyle.LineHeight() +
            static_cast<double>(line_count) * kHeaderValueStyle.LineHeight());
  const double top = flow.Take(kHeaderLabelStyle.LineHeight());
  for (std::size_t i = 0; i < labels.size(); ++i) {
    flow.TextRun(labels[i], kHeaderLabelStyle, left(i), top);
  }
  // Goes line by line across all columns, because each Take may turn the page, and after that
  // nothing more can be drawn on the page before.
  for (std::size_t line = 0; line < line_count; ++line) {
    const double y = flow.Take(kHeaderValueStyle.LineHeight());
    for (std::size_t i = 0; i < values.size(); ++i) {
      if (line >= values[i].lines.size()) continue;
      flow.TextRun(values[i].lines[line].Of(values[i].text), kHeaderValueStyle, left(i), y);
    }
  }
}

void FlowHeader(PageFlow& flow, const Report& report) {
  flow.SetOwner({FlowRole::kHeader});
  const double height = kKickerStyle.LineHeight();
  const double top = flow.Take(height);
  flow.Shape(DrawItemKind::kFilledBox, KickerDash(0, top + height / 2), PaperColours::kAccent);
  flow.TextRun(kKickerText, kKickerStyle, kKickerIndent, top);
  flow.Gap(kHeaderFieldGap);
  FlowField(flow, report.title, kTitleStyle, kHeaderWidth);
  flow.Gap(kHeaderFieldGap);
  FlowField(flow, report.summary, kSummaryStyle, kSummaryWidth);
  FlowHeaderDetails(flow, report);
}

// Wraps the title now, to know its height, but leaves the drawing to `place`, which the flow runs
// at the next Keep or at ReleaseHeading.
void HoldHeading(PageFlow& flow, const ReportSection& section, std::size_t index) {
  const std::string number = SectionNumberText(index);
  const double indent = flow.Fonts().MeasureText(number + " ", kHeadingStyle) + kFieldPadding;
  const WrappedText title = flow.Wrap(section.title, kHeadingStyle, kContentWidth - indent);
  // `number` is copied because the function returns before this runs. `title` still views
  // section.title, so the report must stay unchanged until the heading is placed.
  const auto place = [&flow, id = section.id, number, indent, title] {
    flow.SetOwner({FlowRole::kHeading, id});
    double y = 0;
    for (const TextLine& line : title.lines) {
      const bool is_last = &line == &title.lines.back();
      y = flow.Take(kHeadingStyle.LineHeight() + (is_last ? kHeadingRuleHeight : 0));
      if (&line == &title.lines.front()) {
        flow.TextRun(number, kHeadingStyle.In(PaperColours::kAccentInk), 0, y);
      }
      flow.TextRun(line.Of(title.text), kHeadingStyle, indent, y);
    }
    const double bottom = y + kHeadingStyle.LineHeight() + kHeadingRuleHeight;
    flow.Shape(DrawItemKind::kRule, {0, bottom - 1, kContentWidth, 1}, PaperColours::kRule);
    flow.Gap(kUnderHeadingGap);
  };
  // Must match what `place` takes, as the flow reserves this height when it decides on a page
  // turn: a title of one line needs its line height plus 5 + 10.
  flow.HoldHeading(title.Height() + kHeadingRuleHeight + kUnderHeadingGap, place);
}

void FlowBlock(PageFlow& flow, const ReportSection& section, const ReportBlock& block,
               const ReportScene& scene) {
  // Set even while a heading is held: Keep places the heading under its own owner and then returns
  // to this one.
  flow.SetOwner({FlowRole::kBody, section.id, block.id});
  if (block.HasFrames()) {
    FlowFrames(flow, section, block, scene);
  } else if (block.kind == BlockKind::kTable) {
    FlowTable(flow, FillReportTable(block.source, scene, block.table));
  } else {
    FlowField(flow, block.text, kParagraphStyle, kParagraphWidth);
  }
}

std::vector<FlowPiece> FlowReport(const Report& report, const ReportScene& scene,
                                  const ReportFonts& fonts) {
  PageFlow flow(fonts);
  if (report.show_header) FlowHeader(flow, report);
  for (std::size_t index = 0; index < report.sections.size(); ++index) {
    const ReportSection& section = report.sections[index];
    if (section.new_page) flow.NewPage();
    flow.Gap(kSectionGap);
    HoldHeading(flow, section, index);
    for (const ReportBlock& block : section.blocks) {
      FlowBlock(flow, section, block, scene);
      flow.Gap(kBlockGap);
    }
    // Needed where no block claimed room, for instance when all paragraphs are empty; the next
    // HoldHeading would otherwise replace this heading.
    flow.ReleaseHeading();
  }
  return flow.Finish();
}

// With version 2, an empty title gives "Version 2" and a filled one "Title · Version 2". Line
// feeds become spaces, because the footer is a single line.
std::string FooterTitle(const Report& report) {
  std::string text = report.title;
  if (!report.version.empty()) text += (text.empty() ? "Version " : " · Version ") + report.version;
  return ReplaceAll(std::move(text), "\n", " ");
}

void AddFooters(std::vector<ReportPage>& pages, const Report& report, const ReportFonts& fonts) {
  constexpr double kTop = kPageHeight - kPageMargin + 10;
  constexpr double kPageNumberWidth = 90;
  const auto measure = [&](std::string_view text) { return fonts.MeasureText(text, kFooterStyle); };
  const auto run = [&](const std::string& text, double x) {
    const ReportBox box = {x, kTop + 3, measure(text), kFooterStyle.LineHeight()};
    return ReportDrawItem(DrawItemKind::kText, box.Scaled(kPointsPerUnit),
                          kFooterStyle.Scaled(kPointsPerUnit), text);
  };
  const ReportDrawItem rule(DrawItemKind::kRule,
                            ReportBox{kPageMargin, kTop, kContentWidth, 0.5}.Scaled(kPointsPerUnit),
                            {.colour = PaperColours::kRule});
  const std::string title =
      ShortenText(FooterTitle(report), kContentWidth - kPageNumberWidth, measure);
  for (std::size_t i = 0; i < pages.size(); ++i) {
    const std::string number =
        "Page " + std::to_string(i + 1) + " of " + std::to_string(pages.size());
    pages[i].items.push_back(rule);
    if (!title.empty()) pages[i].items.push_back(run(title, kPageMargin));
    pages[i].items.push_back(run(number, kPageWidth - kPageMargin - measure(number)));
  }
}

// Moves the piece from its page to the end of the sheet.
void AppendEntry(EditorLayout& layout, FlowPiece& piece, int page_number, double room_above) {
  // All in points. With a sheet of 300, a room of 18 and a piece that began at 50, the shift is
  // 268, which puts its top at 318.
  const double shift = layout.height + room_above - piece.top;
  for (ReportDrawItem& item : piece.items) item.box.y += shift;
  layout.entries.push_back({.section = piece.owner.section,
                            .block = piece.owner.block,
                            .top = layout.height,
                            .height = room_above + piece.bottom - piece.top,
                            .page = page_number,
                            .items = std::move(piece.items)});
  layout.height += layout.entries.back().height;
}

// Returns 0 both when nothing matches and when the first match does not open a page; real page
// numbers start at 1.
template <class Matches>
int PageStartingAt(const EditorLayout& layout, const Matches& matches) {
  const auto found = std::ranges::find_if(layout.entries, matches);
  return found == layout.entries.end() ? 0 : found->page;
}

}  // namespace

std::vector<ReportPage> LayoutReportPages(const Report& report, const ReportScene& scene,
                                          const ReportFonts& fonts) {
  // A report without content still gets one page with a footer.
  std::vector<ReportPage> pages(1);
  std::size_t next_section = 0;
  for (FlowPiece& piece : FlowReport(report, scene, fonts)) {
    // Pieces come in page order, so this never drops a page, and the last page is the piece's own.
    pages.resize(piece.page + 1);
    ReportPage& page = pages.back();
    // A section's first piece is its heading, which is drawn even for an empty title. Moving
    // `next_section` on gives the section a single bookmark, though its later pieces carry the
    // same id.
    if (next_section < report.sections.size() &&
        piece.owner.section == report.sections[next_section].id) {
      page.bookmarks.push_back(
          {SectionNumberText(next_section) + " " + report.sections[next_section].title, piece.top});
      ++next_section;
    }
    if (page.items.empty()) {
      page.items = std::move(piece.items);
    } else {
      std::ranges::move(piece.items, std::back_inserter(page.items));
    }
  }
  AddFooters(pages, report, fonts);
  return pages;
}

EditorLayout LayoutReportEditorView(const Report& report, const ReportScene& scene,
                                    const ReportFonts& fonts) {
  std::vector<FlowPiece> pieces = FlowReport(report, scene, fonts);
  EditorLayout layout;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const FlowOwner owner = pieces[i].owner;
    if (owner.role == FlowRole::kHeader || owner.role == FlowRole::kCaption) continue;
    // Tells whether a neighbouring piece continues the same block, which a page break splits into
    // several pieces. An index past the end counts as no.
    const auto is_same_body = [&](std::size_t other) {
      return other < pieces.size() && pieces[other].owner.role == FlowRole::kBody &&
             pieces[other].owner.block == owner.block;
    };
    const ReportBlock* block = FindReportBlock(report, owner.block);
    const bool has_frames = block != nullptr && block->HasFrames();
    const bool opens_page = i > 0 && pieces[i - 1].page != pieces[i].page;
    // The continuation of a block gets a plain gap in place of the tools.
    double room_above = has_frames ? kFrameToolsHeight : 0;
    if (i > 0 && is_same_body(i - 1)) room_above = kBlockGap;
    AppendEntry(layout, pieces[i], opens_page ? pieces[i].page + 1 : 0,
                room_above * kPointsPerUnit);
    // Room for the caption goes under the block's last piece only. AppendEntry has already added
    // the entry to the sheet, so both heights must grow by the same amount.
    if (has_frames && !is_same_body(i + 1)) {
      layout.entries.back().height += kCaptionLineHeight * kPointsPerUnit;
      layout.height += kCaptionLineHeight * kPointsPerUnit;
    }
  }
  return layout;
}

// An entry with block 0 is a heading, because HoldHeading names no block in its owner.
int PageStartingAtSection(const EditorLayout& layout, std::int32_t section) {
  return PageStartingAt(layout, [&](const EditorLayoutEntry& entry) {
    return entry.section == section && entry.block == 0;
  });
}

int PageStartingAtBlock(const EditorLayout& layout, std::int32_t block) {
  return PageStartingAt(layout,
                        [&](const EditorLayoutEntry& entry) { return entry.block == block; });
}

}  // namespace kavel
