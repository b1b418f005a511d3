// The result tree as a table. The pin and the model's name stay in place while the other columns
// scroll sideways. Drawing takes the same time for any number of rows. Main thread.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "plugin/search/search_area.h"

namespace kavel {

class ResultsListArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;

  // Call it whenever the tree has been rebuilt.
  void RowsChanged() { row_tops_.clear(); }

  host::Size GetMinSize() override { return {320, 220}; }
  bool InputEvent(const host::BaseContainer& message) override;
  bool Message(const host::BaseContainer& message, host::BaseContainer& result) override;

 private:
  struct Span {
    int x = 0;
    int width = 0;
  };
  // Horizontal positions before scrolling.
  struct ColumnLayout {
    Span pin;
    Span model;
    std::vector<Span> columns;
    int gap = 0;
    int frozen_width = 0;
    int total_width = 0;
  };
  struct ColumnDrag {
    std::size_t column = 0;
    int width = 0;
  };

  int HeaderStripHeight() const { return LineHeight() + 13; }
  void MeasureRows();
  int ColumnWidth(std::size_t index);
  ColumnLayout LayoutResultColumns();
  // Where a column crosses `strip` as it is scrolled now.
  host::Rect CellRect(std::size_t column, const host::Rect& strip) const;
  // The part of `strip` in which the columns scroll.
  host::Rect ScrollingPart(const host::Rect& strip) const;

  void Draw() override;
  void DrawVisibleRows();
  void DrawResultHeader();
  std::string SortLabel(const SearchColumn& column) const;
  void DrawGroupRow(const TreeRow& row, const host::Rect& place);
  void DrawModelRow(const IndexedModel& model, const host::Rect& place);
  void DrawCells(const IndexedModel& model, const host::Rect& place, bool selected);
  void DrawPinDot(host::PixelPoint centre, bool compared);

  // The column whose right boundary can be grabbed at `at`.
  std::optional<std::size_t> BoundaryAt(host::PixelPoint at) const;
  // Returns the final width, or nullopt if the drag was cancelled.
  std::optional<int> DragColumnWidth(std::size_t column);

  std::vector<int> row_tops_;  // below the header, and the end of the last row
  int measured_line_height_ = 0;
  ColumnLayout layout_;  // of the last draw
  std::optional<ColumnDrag> drag_;
};

}  // namespace kavel
