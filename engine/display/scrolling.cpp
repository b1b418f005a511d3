/*
 * Converts between content offsets and thumb positions by integer proportion. GetThumb maps an
 * offset to the track, and ThumbDrag maps the pointer back, using the axis and thumb it copied at
 * the press, so later changes to the axis do not affect a running drag.
 */
#include "engine/display/scrolling.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace kavel {
namespace {

constexpr int kShortestTrack = 13;
constexpr int kShortestThumb = 26;
constexpr double kWheelNotch = 120;
constexpr double kMostNotches = 3;
constexpr int kLinesPerNotch = 2;

// value * numerator / denominator; the product of two long lists' lengths exceeds 32 bits.
int Scaled(int value, int numerator, int denominator) {
  return static_cast<int>(std::int64_t{value} * numerator / denominator);
}

}  // namespace

int ScrollAxis::Clamped(int wanted) const {
  // The inner maximum keeps the upper bound from falling below 0 when the content is shorter than
  // the view, which std::clamp does not allow.
  return std::clamp(wanted, 0, std::max(content - view, 0));
}

std::optional<Thumb> ScrollAxis::GetThumb() const {
  const int track = view - track_start;
  if (view <= 0 || !Scrolls() || track < kShortestTrack) return {};
  // With view 220, header 20, content 1000 and offset 390, the track is 200, the thumb 44, its
  // travel 156 and its position 78.
  const int length = std::max(Scaled(view, track, content), kShortestThumb);
  // A track shorter than the smallest thumb would leave no travel, and OffsetAt divides by it.
  const int travel = std::max(track - length, 1);
  return Thumb{Scaled(travel, offset, content - view), length, travel};
}

int ScrollAxis::OffsetShowing(int row_start, int row_length) const {
  if (row_start < offset) return Clamped(row_start);
  // The sum is the least offset that shows the row's end: view 100, header 20 and a row of 10 at
  // 150 give 80. A larger current offset already shows it and stays.
  return Clamped(std::max(offset, row_start + row_length + track_start - view));
}

int WheelTravel(double fine, int coarse, int line_height) {
  const double notches = fine != 0 && !std::isnan(fine) ? fine : coarse / kWheelNotch;
  return static_cast<int>(std::clamp(notches, -kMostNotches, kMostNotches) * line_height *
                          kLinesPerNotch);
}

std::optional<ThumbDrag> ThumbDrag::Begin(const ScrollAxis& axis, int pointer) {
  const std::optional<Thumb> thumb = axis.GetThumb();
  if (!thumb) return {};
  ThumbDrag drag(axis, *thumb);
  const int pressed = pointer - axis.track_start;
  if (pressed < thumb->position || pressed >= thumb->position + thumb->length) {
    drag.thumb_.position = std::clamp(pressed - thumb->length / 2, 0, thumb->travel);
    // OffsetAfter(0) returns this stored offset, so it has to follow the thumb's jump.
    drag.axis_.offset = drag.OffsetAt(drag.thumb_.position);
  }
  return drag;
}

int ThumbDrag::OffsetAfter(double moved) const {
  // One pixel of the track stands for many offsets: a thumb that is only held keeps its own.
  if (moved == 0) return axis_.offset;
  // Clamping before the cast keeps a far-away pointer within the range of int.
  return OffsetAt(static_cast<int>(std::clamp<double>(thumb_.position + moved, 0, thumb_.travel)));
}

int ThumbDrag::OffsetAt(int position) const {
  return Scaled(position, axis_.content - axis_.view, thumb_.travel);
}

RowRange VisibleRows(const ScrollAxis& axis, int row_length, int row_count) {
  const int room = axis.view - axis.track_start;
  if (room <= 0 || row_length <= 0) return {};
  // Rounds up to include a partly visible last row: offset 25, room 100 and rows of 20 give rows 1
  // to 6.
  const int end = std::min(row_count, (axis.offset + room + row_length - 1) / row_length);
  return {std::min(axis.offset / row_length, end), end};
}

}  // namespace kavel
