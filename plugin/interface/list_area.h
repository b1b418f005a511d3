// The base of the user areas in the plug-in's windows. It keeps the palette up to date, scrolls by
// wheel and thumb, and turns clicks on the regions that Draw records into actions for the dialog.
// Main thread.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/display/hit_list.h"
#include "engine/display/scrolling.h"
#include "plugin/interface/area_action.h"
#include "plugin/interface/area_text.h"

namespace kavel {

struct AreaOptions {
  ActionKeys keys = kListActionKeys;
  bool scrolls_sideways = false;
};

// The content behind a scrolling area.
struct ScrollLayout {
  host::Size content;     // the header included
  int header_height = 0;  // stays in place; the vertical scroll bar starts below it
  int bar_inset = 0;      // between the vertical scroll bar and the right edge
};

// How many rows fit into a list that leaves room for the rest of its window.
struct RowFit {
  int rows = 0;
  int remainder = 0;  // pixels
};

class ListUserArea : public host::GeUserArea {
 public:
  explicit ListUserArea(const AreaOptions& options = {}) : options_(options) {}

  void DrawMsg() final;
  bool InputEvent(const host::BaseContainer& message) override;

  // The area may be gone afterwards.
  void SendAction(const AreaAction& action) { SendAreaAction(*this, action, options_.keys); }
  // The region under the pointer, for hover effects.
  std::optional<HitRegion> RegionAt(host::PixelPoint at) const;

  host::PixelPoint ScrollOffset() const { return scroll_; }
  // Limited to the content of the last draw. Does not redraw.
  void ScrollTo(host::PixelPoint offset);
  // The next DrawRows scrolls this row into view.
  void SetPendingRow(int row) { pending_row_ = row; }
  // A vertical line that DrawScrollThumbs adds, as while a splitter is dragged.
  void SetGuide(std::optional<int> x) { guide_x_ = x; }

  // These leave the standard font selected.
  int HeaderHeight();
  int RowHeight();
  // 16 rows while the area's size is unknown.
  RowFit VisibleRowCount();

 protected:
  // Starts with a fresh palette, no hit regions, the standard font and the background filled in.
  virtual void Draw() = 0;
  // A press that hit no region.
  virtual void OnClick(host::PixelPoint /*at*/, bool /*right_button*/) {}

  const Palette& Colours() const { return palette_; }
  void AddHit(const host::Rect& rect, std::int32_t action, std::int32_t value = 0,
              std::int32_t value2 = 0);

  // Call it in Draw before placing the content; it limits the scroll offsets.
  void SetScrollLayout(const ScrollLayout& layout);
  // The width that the vertical scroll bar, if there is one, leaves to the content.
  int UsableWidth() const;
  void ScrollPendingRowIntoView(int row_height);
  void DrawScrollThumbs();

  // Draws `count` rows of RowHeight() below a header of HeaderHeight(): sets the scroll layout,
  // calls `draw_row` for the visible rows only, and draws the thumb. Draw the header afterwards.
  void DrawRows(int count, const std::function<void(int index, const host::Rect& row)>& draw_row);
  // The part of a row that the header does not cover, for its hit region.
  host::Rect BelowHeader(const host::Rect& row) const;
  // `left` is shortened to the room that `right` leaves.
  void DrawRow(const host::Rect& row, int index, std::string_view left, std::string_view right,
               bool selected);
  void DrawHeader(std::string_view title, std::string_view right);

 private:
  enum class Axis { kHorizontal, kVertical };

  void UpdatePalette() { palette_ = Palette::FromTheme(); }
  ScrollAxis Along(Axis axis) const;
  bool ScrollsSideways() const;
  bool Wheel(const host::InputMessage& input);
  void Press(const host::InputMessage& input);
  std::optional<Axis> ScrollbarAt(host::PixelPoint at) const;
  void ScrollbarDrag(Axis axis, host::PixelPoint press);

  AreaOptions options_;
  Palette palette_;
  HitList hits_;
  ScrollLayout layout_;
  host::PixelPoint scroll_;
  std::optional<int> pending_row_;
  std::optional<int> guide_x_;
};

// The areas of the search window have their own message keys and also scroll sideways.
class SearchAreaBase : public ListUserArea {
 public:
  SearchAreaBase() : ListUserArea({.keys = kSearchActionKeys, .scrolls_sideways = true}) {}
};

}  // namespace kavel
