// One line of text as coverage masks, fitted into a box of pixels, with an outline when asked for.
// Keeps no state; safe on any thread.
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
  double sizeToWidth = 0;     // font height as a part of the box width
  double inkHeightToBox = 0;  // above 0: the ink spans this part of the box height instead
  double outlineToSize = 0;   // above 0: outline as a part of the font height, 64 pixels at most
  double alignX = 0;          // 0 left, 1 right
  double alignY = 0;          // 0 top, 1 bottom
  double outlineWidth = 0;    // in pixels, when outlineToSize is 0
  double opacity = 1;
  Rgb fillColor = {1, 1, 1};
  Rgb outlineColor = {0, 0, 0};
};

// Column 0, row 0 lies at (x, y) of the box. The masks have one byte a pixel, rows from the top.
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

// The bytes of a TrueType or OpenType font, or of a collection whose first font counts.
using FontBytes = std::span<const std::uint8_t>;

// Text that is too large for the box shrinks, though not below a font height of 4 pixels. Not
// valid when there is nothing to draw, no usable font, or no memory for the masks.
TextRaster RenderTextRun(const TextRunStyle& style, int box_width, int box_height, FontBytes font);

// How far a run moves the pen, in pixels.
double MeasureTextWidth(const stbtt_fontinfo& font, const std::vector<std::uint32_t>& code_points,
                        double scale);

// A part of a raster; the last column and row are in it.
struct RasterRegion {
  int x0 = 0;
  int y0 = 0;
  int x1 = 0;
  int y1 = 0;
};

// The mask of everything in the region within `radius` pixels of `fill`, and `fill` itself.
std::vector<std::uint8_t> BuildOutlineCoverage(const std::vector<std::uint8_t>& fill, int width,
                                               int height, RasterRegion region, double radius);

// Blends the text into RGBA pixels: the outline, then the fill. Their alpha stays as it is.
void CompositeTextBitmap(const TextRaster& raster, std::vector<std::uint8_t>& rgba, int width,
                         int height);

}  // namespace kavel
