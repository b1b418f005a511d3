/*
 * Turns a string into a coverage mask and blends it into RGBA pixels. RenderTextRun gathers the
 * glyph data in a Run, still in font units, and DrawRun picks a pixel size, allocates the mask,
 * merges the glyphs along a moving pen and then searches the mask for ink. Outline and placement
 * come last because both start from the ink found there. The resulting TextRaster carries its
 * masks, colours, opacity and offset, so CompositeTextBitmap needs neither the font nor the style.
 * Failures yield a default TextRaster, which CompositeTextBitmap ignores because `valid` is false.
 */
#include "engine/pictures/text_raster.h"

#include <stb/stb_truetype.h>

#include <algorithm>
#include <cmath>
#include <new>

#include "engine/base/text.h"
#include "engine/math/unit_range.h"
#include "engine/pictures/font_file.h"

namespace kavel {
namespace {

constexpr double kMostBytes = 2147483648.0;  // per buffer
constexpr double kSmallestFont = 4;
constexpr double kWidestOutline = 64;

// Malformed bytes are skipped.
std::vector<std::uint32_t> DecodeUtf8(std::string_view text) {
  std::vector<std::uint32_t> code_points;
  while (!text.empty()) {
    if (const auto code_point = TakeCodePoint(text)) code_points.push_back(*code_point);
  }
  return code_points;
}

// A run in one font, measured in the font's units.
struct Run {
  stbtt_fontinfo font;
  std::vector<std::uint32_t> code_points;
  int ascent = 0;
  int em = 0;  // ascent to descent

  float ScaleOf(double size) const { return static_cast<float>(size) / static_cast<float>(em); }
};

// Returns the advance from code point `i` to the next one.
double Advance(const stbtt_fontinfo& font, const std::vector<std::uint32_t>& code_points,
               std::size_t i, double scale) {
  const int glyph = stbtt_FindGlyphIndex(&font, static_cast<int>(code_points[i]));
  int advance = 0;
  stbtt_GetGlyphHMetrics(&font, glyph, &advance, nullptr);
  double distance = advance * scale;
  if (i + 1 < code_points.size() && (font.kern != 0 || font.gpos != 0)) {
    const int next = stbtt_FindGlyphIndex(&font, static_cast<int>(code_points[i + 1]));
    distance += stbtt_GetGlyphKernAdvance(&font, glyph, next) * scale;
  }
  return distance;
}

// Returns the height of the glyphs' bounding box, or 0 if they are all blank.
int InkHeight(const Run& run) {
  int bottom = 0;
  int top = 0;
  bool any = false;
  for (const std::uint32_t code_point : run.code_points) {
    int x0 = 0, y0 = 0, x1 = 0, y1 = 0;
    const int glyph = stbtt_FindGlyphIndex(&run.font, static_cast<int>(code_point));
    stbtt_GetGlyphBox(&run.font, glyph, &x0, &y0, &x1, &y1);
    // Blank glyphs are skipped, and the first inked one replaces the initial zeros. Otherwise a
    // lone quote mark from 500 to 700 would measure 700 instead of 200.
    if (y1 <= y0) continue;
    bottom = any ? std::min(bottom, y0) : y0;
    top = any ? std::max(top, y1) : y1;
    any = true;
  }
  return top - bottom;
}

// A relative outline follows the font size up to the cap, so it can narrow as FitSize shrinks the
// text; a fixed one keeps its width.
double OutlineOf(const TextRunStyle& style, double size) {
  if (style.outlineToSize > 0) return std::min(size * style.outlineToSize, kWidestOutline);
  return std::max(style.outlineWidth, 0.0);
}

// Returns the factor by which a run of this size must be scaled to fit; 1 or more if it fits.
double FitFactor(const TextRunStyle& style, const Run& run, double size, double height_units,
                 int box_width, int box_height) {
  const float scale = run.ScaleOf(size);
  const double margin = 2 * OutlineOf(style, size) + 2;
  const double text_width = MeasureTextWidth(run.font, run.code_points, scale);
  const double text_height = height_units * scale;
  const double width = box_width - margin;
  const double height = box_height - margin;
  double factor = 1;
  // A margin wider than the box can make the factor negative; FitSize then settles on its smallest
  // size.
  if (text_width > 0 && width < text_width) factor = width / text_width;
  if (text_height > 0 && height < text_height) factor = std::min(height / text_height, factor);
  return factor;
}

// Returns the font height in pixels.
double FitSize(const TextRunStyle& style, const Run& run, int box_width, int box_height) {
  double height_units = run.em;
  double size = box_width * style.sizeToWidth;
  const int ink = style.inkHeightToBox > 0 ? InkHeight(run) : 0;
  if (ink > 0) {
    height_units = ink;
    // Box 100, share 0.5, em 1000 and ink 700 give size 71.4, at which the ink is 50 pixels high.
    size = box_height * style.inkHeightToBox * run.em / ink;
  }
  size = std::max(size, kSmallestFont);
  // Text shrinks in proportion to its size while the margin never grows, so after one pass only
  // rounding or the smallest size can leave it too large.
  for (int shrinks = 0; shrinks < 2; ++shrinks) {
    const double factor = FitFactor(style, run, size, height_units, box_width, box_height);
    if (factor >= 1) break;
    size = std::max(factor * size, kSmallestFont);
  }
  return size;
}

// Merges one glyph into the mask. Overlapping glyphs never add up past full coverage.
void DrawGlyph(const Run& run, std::uint32_t code_point, double pen, int baseline, float scale,
               TextRaster& raster) {
  const int glyph = stbtt_FindGlyphIndex(&run.font, static_cast<int>(code_point));
  // The whole pixels of the pen place the bitmap and the rest goes into the rasteriser: a pen at
  // 12.3 gives 12 and 0.3.
  const int left = static_cast<int>(std::floor(pen));
  const float shift = static_cast<float>(pen - left);
  int x0 = 0, y0 = 0, x1 = 0, y1 = 0;
  stbtt_GetGlyphBitmapBoxSubpixel(&run.font, glyph, scale, scale, shift, 0, &x0, &y0, &x1, &y1);
  const int width = x1 - x0;
  const int height = y1 - y0;
  if (width <= 0 || height <= 0) return;
  std::vector<std::uint8_t> bitmap(static_cast<std::size_t>(width) * height);
  stbtt_MakeGlyphBitmapSubpixel(&run.font, bitmap.data(), width, height, width, scale, scale, shift,
                                0, glyph);
  for (int j = 0; j < height; ++j) {
    // `y0` counts down from the baseline, so it is negative for ink above it. The mask is sized
    // from advances and em, which glyphs may overshoot; such pixels are dropped.
    const int y = baseline + y0 + j;
    if (y < 0 || y >= raster.height) continue;
    for (int i = 0; i < width; ++i) {
      const int x = left + x0 + i;
      if (x < 0 || x >= raster.width) continue;
      std::uint8_t& pixel = raster.fill[static_cast<std::size_t>(y) * raster.width + x];
      pixel = std::max(pixel, bitmap[static_cast<std::size_t>(j) * width + i]);
    }
  }
}

// Returns the raster's offset along one axis of the box that aligns its ink, including the outline.
int PlaceInk(int box, int ink_begin, int ink_end, int pad, double align) {
  // Ink bounds are inclusive, hence the 1. Box 100, ink 10 to 59, pad 2 and align 0.5 leave 46
  // free pixels and return 2 - 10 + 23 = 15, so the ink starts at 25. Ink too large for the box
  // leaves none, and then overflows at the right or bottom.
  const double free = std::max(box - 2.0 * pad - (ink_end - ink_begin + 1), 0.0);
  return pad - ink_begin + static_cast<int>(std::lround(ClampToUnit(align) * free));
}

// Returns false if the masks would be empty or too large.
bool SizeRaster(double text_width, double text_height, double pad, TextRaster& raster) {
  // The pad and one blank pixel on either side; DrawRun starts the pen at pad + 1 to match.
  const double width = std::ceil(text_width) + 2 * pad + 2;
  const double height = std::ceil(text_height) + 2 * pad + 2;
  // The outline needs a float buffer.
  const double bytes = width * height * (pad > 0 ? sizeof(float) : 1);
  // Tested as doubles before the casts, since converting an out-of-range double to int is
  // undefined. A NaN fails the test too.
  if (!(width >= 1 && height >= 1 && bytes <= kMostBytes)) return false;
  raster.width = static_cast<int>(width);
  raster.height = static_cast<int>(height);
  raster.fill.resize(static_cast<std::size_t>(raster.width) * raster.height);
  return true;
}

TextRaster DrawRun(const TextRunStyle& style, const Run& run, int box_width, int box_height) {
  TextRaster raster;
  const double size = FitSize(style, run, box_width, box_height);
  const double outline = OutlineOf(style, size);
  const float scale = run.ScaleOf(size);
  const double text_width = MeasureTextWidth(run.font, run.code_points, scale);
  if (!SizeRaster(text_width, static_cast<double>(run.em) * scale, std::ceil(outline), raster)) {
    return {};
  }
  const int pad = static_cast<int>(std::ceil(outline));
  const int baseline =
      static_cast<int>(std::floor(pad + 1 + static_cast<double>(run.ascent) * scale));
  double pen = pad + 1;
  for (std::size_t i = 0; i < run.code_points.size(); ++i) {
    DrawGlyph(run, run.code_points[i], pen, baseline, scale, raster);
    pen += Advance(run.font, run.code_points, i, scale);
  }
  const RasterRegion ink = InkBox(raster.fill, raster.width, raster.height);
  // A blank run, such as one of spaces, stops here, before its inverted ink box could reach the
  // outline or PlaceInk.
  if (ink.x1 < ink.x0) return {};
  if (pad > 0) {
    // Coverage ends half a pixel beyond the outline width, so one pixel past the rounded-up pad
    // covers it. The region may leave the mask; BuildOutlineCoverage clips it.
    const RasterRegion reach = {ink.x0 - pad - 1, ink.y0 - pad - 1, ink.x1 + pad + 1,
                                ink.y1 + pad + 1};
    raster.outline = BuildOutlineCoverage(raster.fill, raster.width, raster.height, reach, outline);
  }
  raster.x = PlaceInk(box_width, ink.x0, ink.x1, pad, style.alignX);
  raster.y = PlaceInk(box_height, ink.y0, ink.y1, pad, style.alignY);
  raster.fillColor = style.fillColor;
  raster.outlineColor = style.outlineColor;
  raster.opacity = std::min(style.opacity, 1.0);
  raster.valid = true;
  return raster;
}

std::uint8_t BlendChannel(double colour, double alpha, std::uint8_t under) {
  return UnitToByte(ClampToUnit(colour) * alpha + under / 255.0 * (1 - alpha));
}

void BlendPixel(const Rgb& colour, double alpha, std::uint8_t* pixel) {
  if (!(alpha > 0)) return;
  const double a = std::min(alpha, 1.0);
  pixel[0] = BlendChannel(colour.r, a, pixel[0]);
  pixel[1] = BlendChannel(colour.g, a, pixel[1]);
  pixel[2] = BlendChannel(colour.b, a, pixel[2]);
}

}  // namespace

// Adds up the steps by which DrawRun moves its pen, so a change to Advance alters measuring and
// drawing together.
double MeasureTextWidth(const stbtt_fontinfo& font, const std::vector<std::uint32_t>& code_points,
                        double scale) {
  double width = 0;
  for (std::size_t i = 0; i < code_points.size(); ++i) {
    width += Advance(font, code_points, i, scale);
  }
  return width;
}

TextRaster RenderTextRun(const TextRunStyle& style, int box_width, int box_height, FontBytes font) {
  if (style.text.empty() || box_width <= 0 || box_height <= 0 || !(style.opacity > 0)) return {};
  Run run;
  if (!OpenFont(font, run.font)) return {};
  try {
    run.code_points = DecodeUtf8(style.text);
    int descent = 0;
    stbtt_GetFontVMetrics(&run.font, &run.ascent, &descent, nullptr);
    run.em = run.ascent - descent;
    if (run.code_points.empty() || run.em <= 0) return {};
    return DrawRun(style, run, box_width, box_height);
  } catch (const std::bad_alloc&) {
    return {};
  }
}

RasterRegion InkBox(const std::vector<std::uint8_t>& mask, int width, int height) {
  RasterRegion box = {width, height, -1, -1};
  for (int y = 0; y < height; ++y) {
    const auto row = mask.begin() + static_cast<std::ptrdiff_t>(y) * width;
    const auto inked = [](std::uint8_t byte) { return byte != 0; };
    const auto first = std::find_if(row, row + width, inked);
    if (first == row + width) continue;
    const auto last = std::find_if(std::make_reverse_iterator(row + width),
                                   std::make_reverse_iterator(row), inked);
    box.x0 = std::min(box.x0, static_cast<int>(first - row));
    // `last.base()` is one past the last inked byte: for 0 0 9 9 0 it is 4, so `x1` is 3.
    box.x1 = std::max(box.x1, static_cast<int>(last.base() - row) - 1);
    box.y0 = std::min(box.y0, y);
    box.y1 = y;
  }
  return box;
}

void CompositeTextBitmap(const TextRaster& raster, std::vector<std::uint8_t>& rgba, int width,
                         int height) {
  // Dividing the size keeps width * height * 4 from overflowing, and the width must be tested
  // first as it is the divisor.
  if (width <= 0 || height <= 0 || !raster.valid ||
      rgba.size() / 4 / static_cast<std::size_t>(width) < static_cast<std::size_t>(height)) {
    return;
  }
  // Clips to the picture: a raster 20 wide at x = -5 over a picture 10 wide uses columns 5 to 14,
  // which land on 0 to 9.
  const int first = std::max(0, -raster.x);
  const int last = std::min(raster.width, width - raster.x);
  for (int j = std::max(0, -raster.y); j < std::min(raster.height, height - raster.y); ++j) {
    const std::size_t source = static_cast<std::size_t>(j) * raster.width;
    const std::size_t target = static_cast<std::size_t>(raster.y + j) * width;
    for (int i = first; i < last; ++i) {
      std::uint8_t* pixel = &rgba[4 * (target + static_cast<std::size_t>(raster.x + i))];
      // The outline mask also covers the fill, so the antialiased edges of the fill blend with the
      // outline colour and not with the background.
      if (!raster.outline.empty()) {
        BlendPixel(raster.outlineColor, raster.opacity * raster.outline[source + i] / 255, pixel);
      }
      BlendPixel(raster.fillColor, raster.opacity * raster.fill[source + i] / 255, pixel);
    }
  }
}

}  // namespace kavel
