// The report painter on a host bitmap. Main thread.
#pragma once

#include <memory>

#include "engine/report/raster_painter.h"
#include "host/pictures/bitmap.h"

namespace kavel {

// Valid while the bitmap lives.
inline RgbPixels PixelsOf(const host::BaseBitmap& bitmap) {
  return {bitmap.GetWidth(), bitmap.GetHeight(), bitmap.Row(0)};
}

class ReportCanvas final : public RasterPainter {
 public:
  using RasterPainter::RasterPainter;

  // Sizes are raised to 1. Returns false if the pixels cannot be allocated; draw nothing then.
  [[nodiscard]] bool Begin(int width, int height);
  // Copies what was drawn into the bitmap.
  void End();
  // Null before the first Begin and after a failed one.
  const host::BaseBitmap* Bitmap() const { return bitmap_.get(); }

  void DrawBitmap(const host::BaseBitmap& bitmap, const ReportBox& box) {
    DrawImage(PixelsOf(bitmap), box);
  }

 private:
  std::unique_ptr<host::BaseBitmap> bitmap_;
};

}  // namespace kavel
