// The comparison as a table. The header and the labels stay in place while the cells scroll. Main
// thread.
#pragma once

#include <cstddef>

#include "plugin/search/search_area.h"

namespace kavel {

class CompareTableArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;

  host::Size GetMinSize() override { return {420, 200}; }

 private:
  int StripHeight() const { return LineHeight() + 17; }
  int HeightOf(const CompareRow& row) const { return StripHeight() + (row.is_chart ? 17 : 0); }
  ScrollLayout LayOutTable();
  // Where a model's column crosses `strip` as it is scrolled now.
  host::Rect CellRect(std::size_t column, const host::Rect& strip) const;

  void Draw() override;
  void DrawCompareRow(const CompareRow& row, const host::Rect& strip);
  void DrawCompareCell(const CompareRow& row, const CompareCell& cell, const host::Rect& place);
  void DrawHeaderStrip();
  void DrawModelHeader(const CompareHeader& header, const host::Rect& place);

  // Of the last draw.
  int label_width_ = 0;
  int column_width_ = 0;
};

}  // namespace kavel
