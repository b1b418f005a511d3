// What the layout produces and the painter draws. Plain values; lengths are points.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/report/page_style.h"

namespace kavel {

struct FrameKey {
  std::int32_t block = 0;
  std::int32_t frame = 0;

  friend auto operator<=>(const FrameKey&, const FrameKey&) = default;
};

enum class DrawItemKind { kFilledBox = 0, kOutline = 1, kRule = 2, kText = 3, kImage = 4 };

// A rule is a thin filled box. A text starts at the left of its
// box and is centred vertically in it.
struct ReportDrawItem {
  DrawItemKind kind = DrawItemKind::kFilledBox;
  ReportBox box;
  ReportTextStyle style;  // a shape uses only the colour
  std::string text;
  FrameKey image;
};

struct ReportBookmark {
  std::string title;
  double y = 0;
};

struct ReportPage {
  double width = kPageWidth * kPointsPerUnit;
  double height = kPageHeight * kPointsPerUnit;
  std::vector<ReportDrawItem> items;
  std::vector<ReportBookmark> bookmarks;  // the sections that start here
};

}  // namespace kavel
