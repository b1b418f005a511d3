// The arithmetic of scrolling along one axis: offsets, wheel steps, the thumb and its drag. All
// lengths are pixels. Plain values; any thread.
#pragma once

#include <optional>

namespace kavel {

struct Thumb {
  int position = 0;  // from the start of the track
  int length = 0;
  int travel = 1;  // the largest position
};

struct ScrollAxis {
  int view = 0;
  int content = 0;
  int track_start = 0;  // a fixed header lies before it
  int offset = 0;

  bool Scrolls() const { return content > view; }
  // `wanted` limited to the offsets that show content.
  int Clamped(int wanted) const;
  // Nullopt when everything is visible or the track is too short to show a thumb.
  std::optional<Thumb> GetThumb() const;
  // The nearest offset that shows a row whole; `row_start` counts from the end of the header.
  int OffsetShowing(int row_start, int row_length) const;
};

// How far a turn of the wheel moves the content; positive is towards its start. `fine` is a
// trackpad's amount in notches, 0 when absent; `coarse` counts 120 per notch.
int WheelTravel(double fine, int coarse, int line_height);

// A press in the scroll bar. A press beside the thumb first centres it under the pointer.
class ThumbDrag {
 public:
  // Nullopt without a thumb. `pointer` is the coordinate along the axis.
  static std::optional<ThumbDrag> Begin(const ScrollAxis& axis, int pointer);

  // The offset once the pointer is `moved` away from the press.
  int OffsetAfter(double moved) const;

 private:
  ThumbDrag(const ScrollAxis& axis, const Thumb& thumb) : axis_(axis), thumb_(thumb) {}
  int OffsetAt(int position) const;

  ScrollAxis axis_;
  Thumb thumb_;
};

// Indices from `first` up to, but not including, `end`.
struct RowRange {
  int first = 0;
  int end = 0;
};
// The rows of equal height below the header that are at least partly visible.
RowRange VisibleRows(const ScrollAxis& axis, int row_length, int row_count);

}  // namespace kavel
