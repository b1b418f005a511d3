/*
 * Keeps the host bitmap from one drawing to the next while the size stays the same, and fills it
 * at the end.
 */
#include "plugin/report/canvas.h"

#include <algorithm>
#include <cassert>

namespace kavel {

bool ReportCanvas::Begin(int width, int height) {
  width = std::max(width, 1);
  height = std::max(height, 1);
  if (bitmap_ == nullptr || bitmap_->GetWidth() != width || bitmap_->GetHeight() != height) {
    bitmap_ = host::BaseBitmap::Alloc(width, height);
  }
  // Without the bitmap, Bitmap() reports the failure too.
  if (bitmap_ != nullptr && !BeginPixels(width, height)) bitmap_.reset();
  return bitmap_ != nullptr;
}

void ReportCanvas::End() {
  assert(bitmap_ != nullptr);
  CopyPixelsTo(bitmap_->Row(0));
}

}  // namespace kavel
