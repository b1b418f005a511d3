// What the layout produces and the painter draws. Plain values; lengths are points.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/report/page_style.h"

namespace kavel {

struct FrameKey {
  std::int32_t block = 0;
  std::int32_t frame = 0;

  friend auto operator<=>(const FrameKey&, const FrameKey&) = default;
};

enum class DrawItemKind { kFilledBox = 0, kOutline = 1, kRule = 2, kText = 3, kImage = 4 };

// A rule is a thin filled box. A text starts at the left of its box and is centred vertically.
struct ReportDrawItem {
  ReportDrawItem(DrawItemKind item_kind, const ReportBox& item_box,
                 const ReportTextStyle& item_style, std::string_view item_text = {})
      : kind(item_kind), box(item_box), style(item_style), text(item_text) {}

  DrawItemKind kind;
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
