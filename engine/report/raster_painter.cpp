/*
 * Keeps one image surface for the picture and a cache of scaled images for repeated painting.
 * BeginPixels must succeed before anything is drawn or copied out.
 */
#include "engine/report/raster_painter.h"

#include <cairo.h>

namespace kavel {

// A surface of the same size is used again, and the white fill removes its old picture. A failed
// allocation shows up in the context's status, which is why that is checked last.
bool RasterPainter::BeginPixels(int width, int height) {
  if (surface_ == nullptr || cairo_image_surface_get_width(surface_.get()) != width ||
      cairo_image_surface_get_height(surface_.get()) != height) {
    surface_.reset(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height),
                   cairo_surface_destroy);
  }
  const ReportBox bounds = {0, 0, static_cast<double>(width), static_cast<double>(height)};
  SetTarget(surface_, bounds);
  FillRect({1, 1, 1}, bounds);
  return cairo_status(Context()) == CAIRO_STATUS_SUCCESS;
}

// The caller provides width * height * 3 bytes. The word 0xFF123456 is written as 12 34 56 (hex).
void RasterPainter::CopyPixelsTo(std::uint8_t* bytes) const {
  cairo_surface_t* const surface = surface_.get();
  cairo_surface_flush(surface);
  const unsigned char* const data = cairo_image_surface_get_data(surface);
  const std::ptrdiff_t stride = cairo_image_surface_get_stride(surface);
  const int width = cairo_image_surface_get_width(surface);
  const int height = cairo_image_surface_get_height(surface);
  for (int y = 0; y < height; ++y) {
    const auto* row = reinterpret_cast<const std::uint32_t*>(data + y * stride);
    for (int x = 0; x < width; ++x) {
      const std::uint32_t pixel = row[x];
      *bytes++ = static_cast<std::uint8_t>(pixel >> 16);
      *bytes++ = static_cast<std::uint8_t>(pixel >> 8);
      *bytes++ = static_cast<std::uint8_t>(pixel);
    }
  }
}

void RasterPainter::DrawImage(const RgbPixels& pixels, const ReportBox& box) {
  const ReportBox place = Snapped(box);
  if (!IsVisible(place)) return;
  const int width = static_cast<int>(place.w);
  const int height = static_cast<int>(place.h);
  // The size is part of the key, so one picture drawn at two sizes has two layers. If scaling
  // fails, the entry stays null and the next call tries again.
  Surface& layer = layers_[{pixels.bytes, width, height}];
  if (layer == nullptr) {
    RasterPainter scaler(Fonts());
    if (!scaler.BeginPixels(width, height)) return;
    // The qualified call runs the base version; the override would call itself without end.
    scaler.ReportPainter::DrawImage(pixels, {0, 0, place.w, place.h});
    layer = scaler.surface_;
  }
  cairo_set_source_surface(Context(), layer.get(), place.x, place.y);
  cairo_paint(Context());
}

}  // namespace kavel
