/*
 * Copies runs of pixels into and out of a picture stored row by row with interleaved channels, and
 * finds the fragments of one pixel in a row.
 */
#include "host/plugins/video_post_data.h"

#include <algorithm>

#include "host/system/faults.h"

namespace host {

VPBuffer::VPBuffer(int width, int height, int channels)
    : width_(width),
      height_(height),
      channels_(channels),
      values_(std::size_t(width) * height * channels) {}

std::vector<float> VPBuffer::AllocLine(int count) const {
  if (count < 1 || FailsNow(Fault::kLineBuffer)) return {};
  return std::vector<float>(std::size_t(count) * channels_);
}

// `values` counts floats, not pixels. With a width of 10 and 4 channels, x = 8 leaves room for 8
// floats: 12 would run into the next row, and 6 is not a whole number of pixels.
bool VPBuffer::Fits(int x, int y, std::size_t values) const {
  return x >= 0 && x < width_ && y >= 0 && y < height_ && values % channels_ == 0 &&
         values / channels_ <= static_cast<std::size_t>(width_ - x);
}

bool VPBuffer::GetLine(int x, int y, std::span<float> line) const {
  if (!Fits(x, y, line.size())) return false;
  std::copy_n(&values_[IndexOf(x, y)], line.size(), line.begin());
  return true;
}

bool VPBuffer::SetLine(int x, int y, std::span<const float> line) {
  if (!Fits(x, y, line.size())) return false;
  std::ranges::copy(line, &values_[IndexOf(x, y)]);
  return true;
}

std::span<const Fragment> FragmentRow::At(int index) const {
  if (index < 0 || index >= std::ssize(ends)) return {};
  // Ends of 2, 2 and 5 give pixel 0 the fragments 0 and 1, pixel 1 none, and pixel 2 the fragments
  // 2 to 4.
  const std::size_t begin = index == 0 ? 0 : ends[index - 1];
  return std::span(fragments).subspan(begin, ends[index] - begin);
}

}  // namespace host
