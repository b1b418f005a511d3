// The editor's Edit view: the report as one sheet, with the tools that change it.
#include <algorithm>
#include <array>

#include "plugin/report/editor/text_field.h"
#include "plugin/report/editor/views.h"
#include "plugin/report/editor/widgets.h"

namespace kavel {
namespace {

using enum EditorAction;

// Kept free beside the page when DrawEditView centres it.
constexpr double kInspectorRoom = 240;
constexpr double kToolSide = 20;
// The side of a tool and a gap of 3.
constexpr double kToolPitch = 23;
constexpr double kBarHeight = 22;
// 18 above the band, 18 for the band and 6 below it.
constexpr double kMarkerHeight = 42;
constexpr double kBlockPadding = 8;

// In the order of kHeaderDetails.
constexpr EditorField kDetailFields[std::size(kHeaderDetails)] = {
    EditorField::kVenue, EditorField::kClient, EditorField::kDates, EditorField::kVersion};

// One button of the strip between blocks. The section and the place are added when the strip is
// drawn, so the table can be constant.
struct BlockOffer {
  const char* label;
  EditorAction action;
  EditorTooltip tooltip;
};
constexpr BlockOffer kBlockOffers[] = {
    {"+ Text", kAddText, {"Text", "A free paragraph typed directly on the page."}},
    {"+ Render frames",
     kAddRenderFrames,
     {"Render frames",
      "One to three renders from scene cameras, in a chosen layout. Viewport or Realistic preset, "
      "aspect from the projector."}},
    {"+ Table",
     kAddTable,
     {"Table",
      "A table filled from the scene or the projector database: inventory, placement, surfaces or "
      "power budget."}},
    {"+ All VPs view",
     kAddAllViews,
     {"All VPs view",
      "One frame per projector in the scene, seen from its own lens, with optional test pattern."}},
};

// The contents of the sheet. Each Draw function takes the top of its piece and returns its height.
class Sheet {
 public:
  // The editor must have a report. editor_ is declared before report_ and so is initialised first,
  // as the dereference needs.
  Sheet(EditorPaint& paint, double content_left)
      : paint_(paint), editor_(paint.Editor()), report_(*editor_.report), x_(content_left) {}

  // Everything above the last bar.
  double DrawContent(double top) {
    // Runs twice for each redraw, first to measure and then to draw, so both runs must arrive at
    // the same heights.
    double y = top + DrawHeaderWidget(top);
    // Without sections the last bar alone is enough, as top and end are the same place.
    if (!report_.sections.empty()) y += DrawAddSectionBar(y, true);
    for (std::size_t i = 0; i < report_.sections.size(); ++i) y += DrawEditorSection(y, i);
    return y - top;
  }

  double DrawAddSectionBar(double y, bool at_top) {
    const std::int32_t place = at_top ? kSectionAtTop : 0;
    EditorButton buttons[] = {
        {"+ Section",
         {.action = kAddSection, .sub = place},
         {at_top ? "Insert a new section at the top" : "Add a new section at the end"}},
        {"+ Page break",
         {.action = kAddSection, .sub = place | kSectionOnNewPage},
         {at_top ? "Insert a new section that starts on the next page"
                 : "Add a new section that starts on the next page"}}};
    return DrawButtonBar(y, buttons, paint_.Colours().accent, true);
  }

  // Beside the selected block, once the content is drawn. Returns its bottom.
  std::optional<double> DrawInspector(double x) {
    // DrawEditorBlock sets the selection while it draws, not while it measures. Before that, or if
    // no block is selected, there is nothing to show.
    if (!selected_) return std::nullopt;
    const auto [section, block, top] = *selected_;
    return top + DrawBlockInspector(paint_, *section, *block, {x, top});
  }

 private:
  // Points into the report, so it is good only for the redraw that set it.
  struct Selection {
    const ReportSection* section;
    const ReportBlock* block;
    double top;
  };

  ReportBox Row(double y, double height) const { return {x_, y, kContentWidth, height}; }

  void DrawPaperButton(EditorButton button, const ReportBox& box, bool faded) {
    button.on_paper = true;
    button.faded = faded;
    DrawEditorButton(paint_, button, box);
  }

  // Square buttons that end at the right margin.
  void DrawTools(double y, std::span<const EditorButton> tools, bool faded) {
    // Counted back from the right margin: three tools start 20 + 2 * 23 = 66 before it, and the
    // third ends exactly on it.
    double x = x_ + kContentWidth - kToolSide - kToolPitch * static_cast<double>(tools.size() - 1);
    for (const EditorButton& tool : tools) {
      DrawPaperButton(tool, {x, y, kToolSide, kToolSide}, faded);
      x += kToolPitch;
    }
  }

  // Buttons centred between two rules.
  double DrawButtonBar(double y, std::span<const EditorButton> buttons, const Rgb& rule_colour,
                       bool faded) {
    constexpr double kGap = 6;
    // There is one gap more than there are buttons. Two buttons of 60 take 6 + 2 * 66 = 138, and
    // the rules share the rest of the width.
    double taken = kGap;
    for (const EditorButton& button : buttons) taken += ButtonWidth(paint_, button) + kGap;
    // Buttons wider than the content leave rules of no length instead of negative ones.
    const double rule = std::max((kContentWidth - taken) / 2, 0.0);
    paint_.Rule(rule_colour, x_, y + 11, rule);
    paint_.Rule(rule_colour, x_ + kContentWidth - rule, y + 11, rule);
    double x = x_ + rule + kGap;
    for (const EditorButton& button : buttons) {
      const double width = ButtonWidth(paint_, button);
      DrawPaperButton(button, {x, y + 1, width, kToolSide}, faded);
      x += width + kGap;
    }
    return kBarHeight;
  }

  double DrawHeaderWidget(double y) {
    if (!report_.show_header) {
      const EditorButton add = {
          "+ Header",
          {kHeaderAdd},
          {"Add the document header",
           "The title, the summary, and the venue, client, dates and version."}};
      const double width = ButtonWidth(paint_, add);
      DrawPaperButton(add, {x_ + (kContentWidth - width) / 2, y + 1, width, kToolSide}, true);
      return kBarHeight + 16;
    }
    // The height depends on the text in the fields, and the pointer test for the tools needs it
    // before anything is drawn.
    const ReportBox card = Row(y, paint_.Measure([&] { return DrawHeaderFields(y); }));
    if (paint_.IsMeasuring()) return card.h;
    AddEditorRowRegion(paint_, card);
    const EditorButton remove[] = {{"×", {kHeaderRemove}, {"Remove header"}}};
    DrawTools(y, remove, !paint_.PointerIsOver(card));
    return DrawHeaderFields(y);
  }

  double DrawHeaderFields(double top) {
    const double kicker = paint_.LineHeight(kKickerStyle);
    paint_.Fill(paint_.Colours().accent, KickerDash(x_, top + kicker / 2));
    paint_.Text(kKickerText, kKickerStyle, x_ + kKickerIndent, top, kicker);
    double y = top + kicker + kHeaderFieldGap;
    y += DrawEditorTextField(paint_, {EditorField::kTitle}, {x_, y}, kHeaderWidth);
    y += kHeaderFieldGap;
    y += DrawEditorTextField(paint_, {EditorField::kSummary}, {x_, y}, kSummaryWidth);
    y += kHeaderDetailsGap;

    const double label = paint_.LineHeight(kHeaderLabelStyle);
    double tallest = 0;
    for (int i = 0; i < std::ssize(kHeaderDetails); ++i) {
      const double x = x_ + i * (kHeaderColumnWidth + kHeaderColumnGap);
      paint_.Text(kHeaderDetails[i].label, kHeaderLabelStyle, x + kFieldPadding, y, label);
      // The details stand side by side, so the one with the most text decides the height of the
      // row.
      tallest = std::max(tallest, DrawEditorTextField(paint_, {kDetailFields[i]}, {x, y + label},
                                                      kHeaderColumnWidth));
    }
    return y + label + tallest - top;
  }

  double DrawEditorSection(double y, std::size_t index) {
    // The tools fade unless the pointer is over the section, so its box has to be known before it
    // is drawn. Measuring with `hovered` false is right only as long as hovering changes no
    // height.
    const ReportBox box = Row(y, paint_.Measure([&] { return DrawSectionParts(y, index, false); }));
    // Stops nested measuring from multiplying. As it is, a block's body runs four times for a
    // redraw: when the content, its section and the block are measured, and when it is drawn.
    if (paint_.IsMeasuring()) return box.h;
    AddEditorRowRegion(paint_, box);
    return DrawSectionParts(y, index, paint_.PointerIsOver(box));
  }

  double DrawSectionParts(double top, std::size_t index, bool hovered) {
    const ReportSection& section = report_.sections[index];
    const EditorLayout* layout = editor_.layout;
    double y = top;
    // Before the first layout no page numbers are known, but a section that asks for a new page
    // has its band even then.
    y += DrawPageMarker(y, layout != nullptr ? PageStartingAtSection(*layout, section.id) : 0,
                        section.new_page ? section.id : 0);
    y += DrawSectionHeading(y, index, hovered);
    for (const ReportBlock& block : section.blocks) {
      y += DrawPageMarker(y, layout != nullptr ? PageStartingAtBlock(*layout, block.id) : 0, 0);
      // The strip carries the id of the block below it, so a new block lands above that one. A
      // section with two blocks has three strips, an empty one has just the last.
      y += DrawInsertBlockStrip(y, section.id, block.id);
      y += DrawEditorBlock(y, section, block);
    }
    return y + DrawInsertBlockStrip(y, section.id, 0) - top;
  }

  double DrawSectionHeading(double top, std::size_t index, bool hovered) {
    const ReportSection& section = report_.sections[index];
    const double y = top + 10;
    const double line = paint_.LineHeight(kHeadingStyle);
    paint_.Text(SectionNumberText(index), kHeadingStyle.In(paint_.Colours().number), x_, y + 1,
                line);
    const EditorButton tools[] = {{.label = "⤓",
                                   .command = {kToggleNewPage, section.id},
                                   .tooltip = {"Start this section on a new page"},
                                   .active = section.new_page},
                                  {"↑", {kSectionUp, section.id}, {"Move section up"}},
                                  {"↓", {kSectionDown, section.id}, {"Move section down"}},
                                  {"×", {kSectionRemove, section.id}, {"Delete section"}}};
    // The tools of a section that starts on a new page do not fade, so its active toggle stays in
    // plain sight.
    DrawTools(y, tools, !hovered && !section.new_page);
    // Room for two digits and a space whatever the number is, so the titles of all sections line
    // up.
    const double advance = paint_.Fonts().MeasureText("00 ", kHeadingStyle);
    // The four tools take 20 + 3 * 23 = 89 at the right; the 104 taken off keep the title 15 clear
    // of them.
    DrawEditorTextField(paint_, {EditorField::kSectionTitle, section.id}, {x_ + advance, y},
                        kContentWidth - 104 - advance);
    paint_.Rule(PaperColours::kRule, x_, y + line + 6, kContentWidth);
    // 10 above the heading, the line itself, 6 down to the rule and 1 for the rule.
    return 10 + line + 7;
  }

  // A band that cuts the sheet where a page begins, or where a section asks for one. `page` and
  // `breaking_section` are 0 for none.
  double DrawPageMarker(double y, int page, std::int32_t breaking_section) {
    if (page == 0 && breaking_section == 0) return 0;
    const EditorPalette& colours = paint_.Colours();
    // The negative inset widens the band over both page margins and 1 further, so it cuts through
    // the outline of the sheet too.
    const ReportBox band = Row(y + 18, 18).Inset(-kPageMargin - 1, 0);
    paint_.Fill(colours.well, band);
    paint_.Rule(colours.rule, band.x, band.y, band.w);
    paint_.Rule(colours.rule, band.x, band.Bottom() - 1, band.w);
    if (breaking_section != 0) {
      const double width =
          paint_.Text("⤓ PAGE BREAK", SmallCapitals(colours.tag), x_, band.y, band.h);
      // The command toggles, but this button exists only while the section asks for a new page, so
      // pressing it takes the break away.
      DrawEditorButton(
          paint_, {.label = "×", .command = {kToggleNewPage, breaking_section}, .outlined = false},
          {x_ + width + 6, band.y + 1, 16, 16});
    }
    if (page != 0) {
      const std::string text = "PAGE " + std::to_string(page);
      const ReportTextStyle style = SmallCapitals(colours.muted);
      paint_.Text(text, style, x_ + kContentWidth - paint_.Fonts().MeasureText(text, style), band.y,
                  band.h);
    }
    return kMarkerHeight;
  }

  // `next_block` is 0 at the end of the section.
  double DrawInsertBlockStrip(double y, std::int32_t section, std::int32_t next_block) {
    // The height is fixed, so measuring needs no buttons.
    if (paint_.IsMeasuring()) return kBarHeight;
    std::array<EditorButton, std::size(kBlockOffers)> buttons;
    std::ranges::transform(kBlockOffers, buttons.begin(), [&](const BlockOffer& offer) {
      return EditorButton{offer.label, {offer.action, section, next_block}, offer.tooltip};
    });
    // The strip reacts 20 beyond its sides and 3 above and below, which makes the low bar easier
    // to hit.
    const bool hovered = paint_.PointerIsOver(Row(y, kBarHeight).Inset(-20, -3));
    const Rgb rule = MixColours(paint_.Colours().accent, PaperColours::kPaper, hovered ? 0 : 0.5);
    return DrawButtonBar(y, buttons, rule, !hovered);
  }

  double DrawEditorBlock(double y, const ReportSection& section, const ReportBlock& block) {
    const double height = paint_.Measure([&] { return DrawBlockBody(y, section, block); });
    if (paint_.IsMeasuring()) return height;
    const bool selected = block.id == editor_.selected_block;
    // Starts 10 left of the content and ends 100 right of it, so the tools do not fade as soon as
    // the pointer leaves the block sideways.
    const bool hovered = paint_.PointerIsOver({x_ - 10, y, kContentWidth + 110, height});
    // Both references are to elements of the report, not to locals, so the pointers still hold
    // when DrawInspector reads them.
    if (selected) selected_ = {&section, &block, y};
    if (selected || hovered) {
      paint_.Fill(selected ? paint_.Colours().accent : paint_.Colours().rule,
                  {x_ - 8, y, 2, height});
    }
    // The region covers the whole block, widened by 8 on each side to take in the bar drawn at its
    // left.
    paint_.Record(
        {.box = Row(y, height).Inset(-8, 0), .command = {kSelectBlock, section.id, block.id}});
    DrawBlockBody(y, section, block);
    const EditorButton tools[] = {{"↑", {kBlockUp, section.id, block.id}, {"Move up"}},
                                  {"↓", {kBlockDown, section.id, block.id}, {"Move down"}},
                                  {"×", {kBlockRemove, section.id, block.id}, {"Delete block"}}};
    DrawTools(y + 2, tools, !hovered && !selected);
    return height;
  }

  double DrawBlockBody(double top, const ReportSection& section, const ReportBlock& block) {
    const double y = top + kBlockPadding;
    if (block.kind == BlockKind::kText) {
      return kBlockPadding + DrawEditorTextField(paint_,
                                                 {EditorField::kBlockText, section.id, block.id},
                                                 {x_, y}, kParagraphWidth);
    }
    // Blocks other than text show what the last layout made of them. One that is not laid out yet
    // has a height of 0 here and takes up just the padding.
    const double height = PaintLaidOutItems(y, block.id);
    if (block.HasFrames() && height > 0) {
      const double caption = 2 + paint_.LineHeight(kCaptionStyle);
      // Paper covers the bottom strip of the laid-out items first, so that the editable caption
      // does not stand on top of what they drew there.
      paint_.Fill(PaperColours::kPaper, Row(y + height - caption, caption));
      DrawEditorTextField(paint_, {EditorField::kBlockCaption, section.id, block.id},
                          {x_, y + height - caption}, kContentWidth);
    }
    return kBlockPadding + height;
  }

  // Skips whole entries outside the view, so that a long table costs no more than a short one.
  double PaintLaidOutItems(double top, std::int32_t block) {
    if (editor_.layout == nullptr) return 0;
    std::optional<double> sheet_top;  // where the layout's y is 0
    double height = 0;
    for (const EditorLayoutEntry& entry : editor_.layout->entries) {
      if (entry.block != block) continue;
      // Fixed by the block's first entry, which lands on `top`; the others keep their distance
      // from it. If the first lies at 300 on the layout's sheet and `top` is 500, this is 200, and
      // an entry at 340 is drawn at 540.
      if (!sheet_top) sheet_top = top - entry.top / kPointsPerUnit;
      const ReportBox box =
          Row(*sheet_top + entry.top / kPointsPerUnit, entry.height / kPointsPerUnit);
      // The layout measures x from the edge of the sheet, while x_ already has the margin in it,
      // so the margin is taken off again.
      if (paint_.IsVisible(box)) paint_.Items(entry.items, {x_ - kPageMargin, *sheet_top});
      // Set for skipped entries too, or the height would change with scrolling. The last entry
      // decides, so entries have to come from top to bottom.
      height = box.Bottom() - top;
    }
    return height;
  }

  EditorPaint& paint_;
  const ReportEditor& editor_;
  const Report& report_;
  double x_;
  std::optional<Selection> selected_;
};

}  // namespace

void DrawEditView(EditorPaint& paint, const ReportBox& view) {
  ViewScroll& scroll = paint.Editor().edit_scroll;
  const EditorPaint::Clip clip(paint, view);
  paint.Fill(paint.Colours().well, view);

  // Centres the page in what the inspector leaves: a view of 1200 and a page of 800 give (1200 -
  // 240 - 800) / 2 = 80. In a narrow view the border is the least, so the page is cut off at the
  // right and not at the left.
  const double left = view.x + std::max((view.w - kInspectorRoom - kPageWidth) / 2, kViewBorder);
  const double top = view.y + kViewBorder - scroll.offset;
  Sheet sheet(paint, left + kPageMargin);
  // The paper lies under the content but grows with it, so the height has to be known before
  // either is drawn.
  const double content = paint.Measure([&] { return sheet.DrawContent(top + kPageMargin); });
  const ReportBox paper = {left, top, kPageWidth,
                           std::max(content + 14 + 2 * kPageMargin, kPageHeight)};
  paint.Fill(PaperColours::kPaper, paper);
  paint.Outline(paint.Colours().rule, paper);

  double bottom = top + kPageMargin + sheet.DrawContent(top + kPageMargin);
  bottom += sheet.DrawAddSectionBar(bottom, false) + kPageMargin;
  // The inspector of the last block may reach further down, and has to be scrolled to as well.
  bottom = std::max(bottom, sheet.DrawInspector(paper.Right() + 10).value_or(bottom));
  // `bottom` is a position in the scrolled view. Adding the offset back makes the height the same
  // at every scroll position: 1300 at offset 0 is 1100 at offset 200.
  scroll.content_height = bottom + kViewBorder + scroll.offset - view.y;
  // Drawn after content_height is set, so that the scrollbar has the height of this redraw.
  DrawEditorScrollbar(paint, EditorRegionKind::kEditScrollbar, view, scroll);
}

}  // namespace kavel
