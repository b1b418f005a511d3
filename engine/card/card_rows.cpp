#include "engine/card/card_rows.h"

#include <algorithm>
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
  return ClampCardFootprint(std::max(across, down), request.viewportMode);
}

bool IsOnCard(double coordinate) {
  return coordinate >= 0 && coordinate <= 1;
}

void RenderRow(const BuiltTestCard& card, const CardLayout& layout,
               const CardRenderRequest& request, std::int32_t row, std::uint8_t* pixel) {
  const CardWindow window = request.window;
  const double footprint = FootprintOf(request, layout);
  const auto encode = request.encodeSrgb ? LinearToSrgb8 : UnitToByte;
  const double v = window.vMin + (row + 0.5) * (window.vMax - window.vMin) / request.height;
  for (std::int32_t column = 0; column < request.width; ++column) {
    const double u = window.uMin + (column + 0.5) * (window.uMax - window.uMin) / request.width;
    const CardPoint at = {u * layout.width, v * layout.height, footprint};
    const Rgb colour = IsOnCard(u) && IsOnCard(v) ? SampleCardPoint(card, layout, at) : Rgb();
    *pixel++ = encode(colour.r);
    *pixel++ = encode(colour.g);
    *pixel++ = encode(colour.b);
    if (request.PixelBytes() == 4) *pixel++ = 255;
  }
}

}  // namespace

void RenderCardRows(const BuiltTestCard& card, const CardRenderRequest& request,
                    std::int32_t first_row, std::int32_t end_row, std::span<std::uint8_t> out) {
  if (request.width < 1 || out.empty()) return;
  const CardLayout layout = request.viewportMode ? ViewportCardLayout(card.layout) : card.layout;
  for (std::int32_t row = std::max(first_row, 0); row < std::min(end_row, request.height); ++row) {
    const std::size_t start = (std::int64_t{row} - first_row) * request.RowBytes();
    assert(start + request.RowBytes() <= out.size());
    RenderRow(card, layout, request, row, &out[start]);
  }
}

}  // namespace kavel
