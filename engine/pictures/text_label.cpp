/*
 * Draws text into a label by rendering it on a work image as wide as the space between the
 * margins, then copying that into the background. FitTextRun renders repeatedly and shortens the
 * text from the front until it is legible.
 */
#include "engine/pictures/text_label.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"

namespace kavel {
namespace {

constexpr int kMostAttempts = 128;

// Returns the number of rows from the first to the last inked one, inclusive.
int InkedRows(const TextRaster& raster) {
  // These start values make the result 0 when no row is inked.
  int first = -1;
  int last = -2;
  for (int y = 0; y < raster.height; ++y) {
    const auto row = raster.fill.begin() + static_cast<std::ptrdiff_t>(y) * raster.width;
    // Coverage of 16 or less counts as blank, so faint edges do not add to the height.
    if (std::none_of(row, row + raster.width, [](std::uint8_t c) { return c > 16; })) continue;
    if (first < 0) first = y;
    last = y;
  }
  return last - first + 1;
}

void DropFirstCharacter(std::string& text) {
  // Removes the bytes that continue the first character along with it, so no partial character is
  // left.
  std::size_t length = 1;
  while (length < text.size() && ContinuesCharacter(text[length])) ++length;
  text.erase(0, length);
}

}  // namespace

TextRaster FitTextRun(std::string text, int box_width, int box_height, FontBytes font) {
  const double full_size = 0.75 * box_height;
  TextRunStyle style;
  style.text = std::move(text);
  style.sizeToWidth = full_size / box_width;
  style.alignY = 0.5;
  // Requires inked rows of about half the box height, but at least 9: a box of 40 needs 20.
  const int readable = std::max(static_cast<int>(std::int64_t{52} * box_height / 100), 9);
  TextRaster raster;
  for (int attempt = 0; attempt < kMostAttempts; ++attempt) {
    raster = RenderTextRun(style, box_width, box_height, font);
    // Text at full size does not grow when characters are dropped. A raster is as high as its font
    // plus one pixel on each side.
    const bool shrunk = raster.height < std::ceil(full_size) + 2;
    // Stops when rendering fails, when the text is at full size or readable, or when at most one
    // byte is left. If the attempts run out, the last raster is returned as it is.
    if (!raster.valid || !shrunk || InkedRows(raster) >= readable || style.text.size() < 2) break;
    DropFirstCharacter(style.text);
  }
  return raster;
}

PixelBuffer RenderTextLabelBuffer(const std::string& text, const TextLabelFrame& frame,
                                  FontBytes font) {
  if (frame.width < 8 || frame.height < 6) return {};
  const auto [r, g, b] = frame.background;
  PixelBuffer label = MakeFilledBuffer(frame.width, frame.height, frame.channels, r, g, b);
  const std::int64_t margin = std::max(frame.margin, 0);
  if (font.empty() || margin >= frame.width) return label;
  // The minimum of 8 can exceed the space left by the margins. For width 10 and margin 4, `inner`
  // is 8 but only 6 columns are copied below.
  const int inner = static_cast<int>(std::max<std::int64_t>(frame.width - 2 * margin, 8));
  // Starts with the label's background, so that the text's soft edges blend with the right colour.
  PixelBuffer work = MakeFilledBuffer(inner, frame.height, 4, r, g, b);
  CompositeTextBitmap(FitTextRun(text, inner, frame.height, font), work.pixels, inner,
                      frame.height);
  const std::int64_t copied = std::min<std::int64_t>(inner, frame.width - margin);
  for (std::int64_t y = 0; y < frame.height; ++y) {
    for (std::int64_t x = 0; x < copied; ++x) {
      // Copies only the colour, so the label keeps its opaque alpha and may have 3 or 4 channels.
      std::copy_n(&work.pixels[4 * (y * inner + x)], 3,
                  &label.pixels[label.channels * (y * frame.width + margin + x)]);
    }
  }
  return label;
}

}  // namespace kavel
