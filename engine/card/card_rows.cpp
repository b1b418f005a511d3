/*
 * Renders a range of output rows by sampling the card once at each pixel's centre. RenderCardRows
 * picks the layout for a view or a plain output and hands each row to RenderRow, which maps pixels
 * through the window to card coordinates and passes the colours to a PixelWriter. The writer steps
 * through the row's bytes, so pixels must be written in order, including those off the card.
 */
#include "engine/card/card_rows.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <cmath>

#include "engine/card/card_sampler.h"
#include "engine/card/srgb_tables.h"
#include "engine/math/unit_range.h"

namespace kavel {
namespace {

double FootprintOf(const CardRenderRequest& request, const CardLayout& layout) {
  const CardWindow& window = request.window;
  const double across = std::abs(window.uMax - window.uMin) * layout.width / request.width;
  const double down = std::abs(window.vMax - window.vMin) * layout.height / request.height;
  // One footprint serves both axes, so the coarser one decides. The absolute values above allow a
  // window whose bounds run backwards.
  return ClampCardFootprint(std::max(across, down), request.viewportMode);
}

bool IsOnCard(double coordinate) {
  return coordinate >= 0 && coordinate <= 1;
}

// Converts colours to bytes. Most pixels repeat their neighbour, so it keeps the last result.
class PixelWriter {
 public:
  PixelWriter(const CardRenderRequest& request, std::uint8_t* out)
      : encode_(request.encodeSrgb ? LinearToSrgb8 : UnitToByte),
        with_alpha_(request.PixelBytes() == 4),
        out_(out) {}

  void Write(const Rgb& colour) {
    if (colour != colour_) {
      colour_ = colour;
      bytes_ = {encode_(colour.r), encode_(colour.g), encode_(colour.b)};
    }
    for (const std::uint8_t byte : bytes_) *out_++ = byte;
    if (with_alpha_) *out_++ = 255;
  }

 private:
  std::uint8_t (*const encode_)(double);
  const bool with_alpha_;
  std::uint8_t* out_;
  Rgb colour_;
  // A first pixel of the default colour skips the conversion, so these zeros must be its encoding.
  std::array<std::uint8_t, 3> bytes_ = {};
};

void RenderRow(const BuiltTestCard& card, const CardLayout& layout,
               const CardRenderRequest& request, std::int32_t row, std::uint8_t* out) {
  const auto [left, top, right, bottom] = request.window;
  const std::int32_t width = request.width;
  // The half puts the sample at the pixel's centre: with 4 rows and a window from 0 to 1, row 0
  // samples v = 0.125.
  const double v = top + (row + 0.5) * (bottom - top) / request.height;
  const double y = v * layout.height;
  const double footprint = FootprintOf(request, layout);
  // Most rows cross no text or image, and need not test each of them at every pixel.
  const BuiltTestCard bare = {layout, card.greyscale, card.invert, card.linearImages, {}, {}};
  const BuiltTestCard& shown = CardRowHasOverlays(card, y) ? card : bare;
  PixelWriter writer(request, out);
  for (std::int32_t column = 0; column < width; ++column) {
    const double u = left + (column + 0.5) * (right - left) / width;
    if (IsOnCard(u) && IsOnCard(v)) {
      writer.Write(SampleCardPoint(shown, layout, {u * layout.width, y, footprint}));
    } else {
      writer.Write(Rgb());
    }
  }
}

}  // namespace

void RenderCardRows(const BuiltTestCard& card, const CardRenderRequest& request,
                    std::int32_t first_row, std::int32_t end_row, std::span<std::uint8_t> out) {
  if (request.width < 1 || out.empty()) return;
  const CardLayout layout = request.viewportMode ? ViewportCardLayout(card.layout) : card.layout;
  // An output height below 1 leaves the loop empty, so RenderRow does not divide by it.
  for (std::int32_t row = std::max(first_row, 0); row < std::min(end_row, request.height); ++row) {
    // Counted from the unclamped `first_row`: if that is -2, row 0 is written two rows into `out`.
    const std::size_t start = (std::int64_t{row} - first_row) * request.RowBytes();
    assert(start + request.RowBytes() <= out.size());
    RenderRow(card, layout, request, row, &out[start]);
  }
}

}  // namespace kavel
