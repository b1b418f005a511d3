// Rasterises one line of text into coverage masks, fitted to a pixel box, with an optional outline.
// Stateless; thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/pictures/colour_ramp.h"

struct stbtt_fontinfo;

namespace kavel {

struct TextRunStyle {
  std::string text;           // UTF-8
  double sizeToWidth = 0;     // font height as a fraction of the box width
  double inkHeightToBox = 0;  // if positive, overrides it: ink height / box height
  double outlineToSize = 0;   // if positive, outline width / font height; at most 64 pixels
  double alignX = 0;          // 0 left, 1 right
  double alignY = 0;          // 0 top, 1 bottom
  double outlineWidth = 0;    // in pixels, when outlineToSize is 0
  double opacity = 1;
  Rgb fillColor = {1, 1, 1};
  Rgb outlineColor = {0, 0, 0};
};

// The masks' top left pixel is at (x, y) in the box. They have one byte per pixel, rows top-down.
struct TextRaster {
  bool valid = false;
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> fill;
  std::vector<std::uint8_t> outline;  // empty without an outline
  Rgb fillColor = {1, 1, 1};
  Rgb outlineColor = {0, 0, 0};
  double opacity = 1;
};

// The bytes of a TrueType or OpenType font, or of a collection, whose first font is used.
using FontBytes = std::span<const std::uint8_t>;

// Text too large for the box shrinks, down to a font height of 4 pixels. The result is invalid if
// there is nothing to draw, the font is unusable, or the masks cannot be allocated.
TextRaster RenderTextRun(const TextRunStyle& style, int box_width, int box_height, FontBytes font);

// Returns the advance width of a run, in pixels.
double MeasureTextWidth(const stbtt_fontinfo& font, const std::vector<std::uint32_t>& code_points,
                        double scale);

// A rectangle in a raster, with inclusive bounds.
struct RasterRegion {
  int x0 = 0;
  int y0 = 0;
  int x1 = 0;
  int y1 = 0;
};

// The bounding box of the non-zero bytes of a mask; x1 is below x0 when there are none.
RasterRegion InkBox(const std::vector<std::uint8_t>& mask, int width, int height);

// Returns `fill` dilated by `radius` pixels within the region.
std::vector<std::uint8_t> BuildOutlineCoverage(const std::vector<std::uint8_t>& fill, int width,
                                               int height, RasterRegion region, double radius);

// Blends the outline and then the fill into RGBA pixels, leaving their alpha unchanged.
void CompositeTextBitmap(const TextRaster& raster, std::vector<std::uint8_t>& rgba, int width,
                         int height);

}  // namespace kavel
