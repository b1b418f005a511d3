#include "engine/report/page_flow.h"

#include <algorithm>
#include <utility>

namespace kavel {
namespace {

constexpr double kBodyHeight = kPageHeight - 2 * kPageMargin;
constexpr double kBodyBottom = kPageHeight - kPageMargin + 1e-6;  // with room for rounding errors

// How many of the last `left` lines of a paragraph have to share a page, so that a page break
// leaves none of its lines alone. `above` is the number of lines before them.
std::ptrdiff_t KeptLines(std::ptrdiff_t above, std::ptrdiff_t left) {
  std::ptrdiff_t kept = 1;
  while (kept < left && (above + kept < 2 || left - kept < 2)) ++kept;
  return kept;
}

}  // namespace

void PageFlow::SetOwner(const FlowOwner& owner) {
  owner_ = owner;
  piece_is_open_ = false;
}

void PageFlow::Gap(double height) {
  if (y_ > kPageMargin) gap_ = std::max(gap_, height);
}

void PageFlow::NewPage() {
  if (y_ == kPageMargin) return;
  ++page_;
  y_ = kPageMargin;
  gap_ = 0;
  piece_is_open_ = false;
}

void PageFlow::HoldHeading(double height, std::function<void()> place) {
  heading_height_ = height;
  place_heading_ = std::move(place);
}

void PageFlow::ReleaseHeading() {
  if (place_heading_) Keep(0);
}

double PageFlow::Room() const {
  return std::max(kBodyHeight - heading_height_, kBodyHeight / 2);
}

bool PageFlow::Keep(double height) {
  const double needed = std::min(height, Room()) + heading_height_;
  const bool turns = y_ > kPageMargin && y_ + gap_ + needed > kBodyBottom;
  if (turns) NewPage();
  if (place_heading_) {
    const FlowOwner follower = owner_;
    heading_height_ = 0;
    std::exchange(place_heading_, nullptr)();
    SetOwner(follower);
  }
  return turns;
}

double PageFlow::Take(double height, double kept) {
  kept = std::max(kept, height);
  // After a long heading has been placed, the strip may still need the next page.
  if (place_heading_) Keep(kept);
  Keep(kept);
  const double top = y_ + std::exchange(gap_, 0);
  if (!std::exchange(piece_is_open_, true)) {
    pieces_.push_back({.owner = owner_, .page = page_, .top = top * kPointsPerUnit});
  }
  y_ = top + height;
  pieces_.back().bottom = y_ * kPointsPerUnit;
  return top;
}

void PageFlow::Lines(const WrappedText& text, double x) {
  const double height = text.style.LineHeight();
  const auto place = [&](const TextLine& line, std::ptrdiff_t kept) {
    const std::string_view run = line.Of(text.text);
    // An empty line is a gap, so that it cannot make a blank page.
    if (run.find_first_not_of(' ') == std::string_view::npos) {
      Gap(gap_ + height);
    } else {
      TextRun(run, text.style, x, Take(height, static_cast<double>(kept) * height));
    }
  };
  const auto opens_paragraph = [&](const TextLine& line) {
    return text.text[line.start - 1] == '\n';
  };
  for (auto first = text.lines.begin(); first != text.lines.end();) {
    const auto end = std::find_if(first + 1, text.lines.end(), opens_paragraph);
    for (auto line = first; line != end; ++line) place(*line, KeptLines(line - first, end - line));
    first = end;
  }
}

void PageFlow::Shape(DrawItemKind kind, const ReportBox& box, const Rgb& colour) {
  Items().emplace_back(kind, OnPage(box), ReportTextStyle{.colour = colour});
}

void PageFlow::TextRun(std::string_view text, const ReportTextStyle& style, double x, double y) {
  Text(text, style, {x, y, fonts_.MeasureText(text, style), style.LineHeight()});
}

void PageFlow::Image(const ReportBox& box, const FrameKey& image) {
  Items().emplace_back(DrawItemKind::kImage, OnPage(box), ReportTextStyle()).image = image;
}

void PageFlow::Expect(std::size_t count) {
  Items().reserve(Items().size() + count);
}

}  // namespace kavel
