// The report painter on pixels in memory. A painter belongs to one thread.
#pragma once

#include <map>
#include <tuple>

#include "engine/report/painter.h"

namespace kavel {

class RasterPainter : public ReportPainter {
 public:
  explicit RasterPainter(const ReportFonts& fonts) : ReportPainter(fonts, Medium::kPixels) {}

  // Starts a white picture. Returns false if it cannot be allocated.
  [[nodiscard]] bool BeginPixels(int width, int height);
  // Writes the picture in the form of RgbPixels.
  void CopyPixelsTo(std::uint8_t* bytes) const;

  // Keeps the scaled image as a layer, found again by the address of the pixels. Call ClearLayers
  // when pixels that were drawn change or are freed.
  void DrawImage(const RgbPixels& pixels, const ReportBox& box) override;
  void ClearLayers() { layers_.clear(); }

 private:
  Surface surface_;
  std::map<std::tuple<const std::uint8_t*, int, int>, Surface> layers_;
};

}  // namespace kavel
