// A cursor that runs down the pages and collects what is drawn there, for the layout of the
// report's parts. It takes layout units, with x from the left margin and y from the page's top, and
// stores points. One thread at a time.
#pragma once

#include <cassert>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/report/draw_items.h"
#include "engine/report/fonts.h"

namespace kavel {

enum class FlowRole { kHeader, kHeading, kBody, kCaption };

struct FlowOwner {
  FlowRole role = FlowRole::kHeader;
  std::int32_t section = 0;
  std::int32_t block = 0;
};

// What one owner has on one page.
struct FlowPiece {
  FlowOwner owner;
  int page = 0;  // from 0
  double top = 0;
  double bottom = 0;
  std::vector<ReportDrawItem> items;
};

// A text broken into lines. It does not own the text.
struct WrappedText {
  std::string_view text;
  ReportTextStyle style;
  std::vector<TextLine> lines;

  double Height() const { return static_cast<double>(lines.size()) * style.LineHeight(); }
};

class PageFlow {
 public:
  explicit PageFlow(const ReportFonts& fonts) : fonts_(fonts) {}

  const ReportFonts& Fonts() const { return fonts_; }
  WrappedText Wrap(std::string_view text, const ReportTextStyle& style, double width) const {
    return {text, style, fonts_.WrapText(text, style, width)};
  }

  void SetOwner(const FlowOwner& owner);
  // Space before whatever comes next, unless that opens a page. The largest request counts.
  void Gap(double height);
  // Does nothing on an empty page.
  void NewPage();

  // Holds a heading back until the next Keep, so that it shares a page with what follows it.
  void HoldHeading(double height, std::function<void()> place);
  // Places a heading that nothing followed.
  void ReleaseHeading();

  // The height that fits on a page together with a held heading.
  double Room() const;
  // Turns the page unless `height`, or as much of it as any page takes, fits here. Returns whether
  // it did.
  bool Keep(double height);
  // Claims a strip that is not broken, and returns its top. `kept` is the height of all that has to
  // share the strip's page, from its top on.
  double Take(double height, double kept = 0);
  // Claims a strip for each line. No page begins or ends with a single line of a paragraph.
  void Lines(const WrappedText& text, double x = 0);

  // These draw into the strips claimed on the current page.
  void Shape(DrawItemKind kind, const ReportBox& box, const Rgb& colour);
  // Inline, because a table calls it for every cell.
  void Text(std::string_view text, const ReportTextStyle& style, const ReportBox& box) {
    if (text.empty()) return;
    Items().emplace_back(DrawItemKind::kText, OnPage(box), style.Scaled(kPointsPerUnit), text);
  }
  // One line of text with its top left corner at (x, y).
  void TextRun(std::string_view text, const ReportTextStyle& style, double x, double y);
  void Image(const ReportBox& box, const FrameKey& image);
  // Avoids reallocations while `count` more items are drawn.
  void Expect(std::size_t count);

  std::vector<FlowPiece> Finish() { return std::move(pieces_); }

 private:
  static ReportBox OnPage(const ReportBox& box) {
    return ReportBox{box.x + kPageMargin, box.y, box.w, box.h}.Scaled(kPointsPerUnit);
  }
  std::vector<ReportDrawItem>& Items() {
    assert(piece_is_open_);
    return pieces_.back().items;
  }

  const ReportFonts& fonts_;
  std::vector<FlowPiece> pieces_;
  FlowOwner owner_;
  bool piece_is_open_ = false;
  int page_ = 0;
  double y_ = kPageMargin;
  double gap_ = 0;
  double heading_height_ = 0;
  std::function<void()> place_heading_;
};

}  // namespace kavel
