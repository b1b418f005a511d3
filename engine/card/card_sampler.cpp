/*
 * Computes the final colour of a point on the card. SampleCardPoint starts with the geometry, lays
 * texts and images over it, then the frame, and applies greyscale and inversion last so that they
 * affect everything. Overlays are filtered bilinearly through TexelSquare, after a test that the
 * point is near them. SampleCardSupersampled averages several such points when a sample is wider
 * than the largest footprint. CardRowHasOverlays uses the same row test as the painters, so a
 * caller may leave out the overlays for a whole row.
 */
#include "engine/card/card_sampler.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/card/srgb_tables.h"

namespace kavel {
namespace {

// The four texels around a point given in texels. Its distance from the grid must fit an int.
struct TexelSquare {
  // Texel centres lie at halves. For 3.2, x is 2 and fx is 0.7: texel 3, centred at 3.5, gets 0.7
  // and texel 2 gets 0.3. The weights need x and y, which must therefore be declared first.
  explicit TexelSquare(const Point2& at)
      : x(static_cast<int>(std::floor(at.x - 0.5))),
        y(static_cast<int>(std::floor(at.y - 0.5))),
        fx(at.x - 0.5 - x),
        fy(at.y - 0.5 - y) {}

  int x;  // of the top-left one
  int y;
  double fx;  // the weights of the right and the bottom ones
  double fy;
};

bool IsInside(int x, int y, int width, int height) {
  return x >= 0 && y >= 0 && x < width && y < height;
}

// False for NaN.
bool IsBetween(double value, double low, double high) {
  return value >= low && value <= high;
}

// Filtering spreads texts and images a little beyond their pixels.
bool ReachesRow(const PlacedCardText& text, double y) {
  if (text.raster == nullptr) return false;
  return IsBetween(y - text.raster->masks.y, text.raster->ink.y0 - 1, text.raster->ink.y1 + 2);
}

bool ReachesRow(const PlacedCardImage& placed, double y) {
  return placed.image != nullptr && IsBetween(y - placed.y, -1, placed.height + 1);
}

void PaintText(const PlacedCardText& text, const CardPoint& at, Rgb& colour) {
  if (!ReachesRow(text, at.y)) return;
  const TextRaster& masks = text.raster->masks;
  const Point2 local = {at.x - masks.x, at.y - masks.y};
  // Together with the row test, this rejects NaN and distant points before TexelSquare converts
  // the coordinates to int.
  if (!IsBetween(local.x, text.raster->ink.x0 - 1, text.raster->ink.x1 + 2)) return;
  const double fill = SampleCoverageBilinear(masks.fill, masks.width, masks.height, local);
  if (!masks.outline.empty() && fill < 1) {
    const double outline = SampleCoverageBilinear(masks.outline, masks.width, masks.height, local);
    // The outline counts only where the fill leaves room, so a translucent fill does not show it
    // through: a fill coverage of 0.25 leaves at most 0.75.
    BlendOver(colour, text.paint.outlineColour, outline * (1 - fill) * text.paint.outlineOpacity);
  }
  BlendOver(colour, text.paint.fillColour, fill * text.paint.fillOpacity);
}

// Premultiplied RGBA, 0..255. Texels outside the image are transparent.
std::array<double, 4> SampleImageBilinear(const CardImage& image, const Point2& at) {
  const TexelSquare square(at);
  std::array<double, 4> sum = {};
  for (int j = 0; j < 2; ++j) {
    for (int i = 0; i < 2; ++i) {
      const int x = square.x + i;
      const int y = square.y + j;
      if (!IsInside(x, y, image.width, image.height)) continue;
      const double weight = (i ? square.fx : 1 - square.fx) * (j ? square.fy : 1 - square.fy);
      const std::uint8_t* texel = &image.pixels[4 * (std::size_t{1} * y * image.width + x)];
      for (int c = 0; c < 4; ++c) sum[c] += weight * texel[c];
    }
  }
  return sum;
}

void PaintImage(const PlacedCardImage& placed, bool linear, const CardPoint& at, Rgb& colour) {
  const Point2 local = {at.x - placed.x, at.y - placed.y};
  if (!ReachesRow(placed, at.y) || !IsBetween(local.x, -1, placed.width + 1)) return;
  const CardImage& image = *placed.image;
  const auto [r, g, b, alpha] = SampleImageBilinear(
      image, {local.x * image.width / placed.width, local.y * image.height / placed.height});
  if (alpha <= 0) return;
  // Dividing by alpha undoes both the premultiplication and the 0..255 range: 64 / 128 gives 0.5.
  // The sRGB curve applies to such straight colours, so the conversion to linear must come after.
  Rgb texel = {r / alpha, g / alpha, b / alpha};
  if (linear) texel = {SRGBToLinear(texel.r), SRGBToLinear(texel.g), SRGBToLinear(texel.b)};
  BlendOver(colour, texel, alpha * placed.opacity / 255);
}

void PaintOverlays(const BuiltTestCard& card, const CardPoint& at, Rgb& colour) {
  const std::span<const PlacedCardText> texts = card.texts;
  // The minimum keeps `first` and `subspan` within range when there are fewer texts than the layer
  // index.
  const std::size_t below = std::min(texts.size(), BuiltTestCard::imageLayer);
  for (const PlacedCardText& text : texts.first(below)) PaintText(text, at, colour);
  for (const PlacedCardImage& image : card.images) PaintImage(image, card.linearImages, at, colour);
  for (const PlacedCardText& text : texts.subspan(below)) PaintText(text, at, colour);
}

// A band of the full line width inside the card's edge.
void PaintFrame(const CardLayout& layout, const CardPoint& at, Rgb& colour) {
  const double to_edge = std::min({at.x, layout.width - at.x, at.y, layout.height - at.y});
  // With a line width of 2 and a footprint of 1, a sample 1 from the edge is fully covered, one at
  // 2 half and one at 2.5 not at all.
  BlendOver(colour, layout.frameColour, (layout.lineWidth - to_edge) / at.footprint + 0.5);
}

Rgb Luminance(const Rgb& colour) {
  // The weights add up to 1, so greys stay as they are.
  const double y = 0.2126 * colour.r + 0.7152 * colour.g + 0.0722 * colour.b;
  return {y, y, y};
}

}  // namespace

double ClampCardFootprint(double footprint, bool viewport) {
  const double smallest = viewport ? kSmallestViewportFootprint : kSmallestCardFootprint;
  // A NaN footprint fails the comparison and becomes the smallest.
  return footprint > smallest ? std::min(footprint, kLargestCardFootprint) : smallest;
}

bool CardRowHasOverlays(const BuiltTestCard& card, double y) {
  const auto reaches = [y](const auto& overlay) { return ReachesRow(overlay, y); };
  return std::ranges::any_of(card.texts, reaches) || std::ranges::any_of(card.images, reaches);
}

Rgb SampleCardPoint(const BuiltTestCard& card, const CardLayout& layout, const CardPoint& at) {
  Rgb colour = SampleCardGeometry(layout, at);
  PaintOverlays(card, at, colour);
  if (layout.showFrame) PaintFrame(layout, at, colour);
  if (card.greyscale) colour = Luminance(colour);
  if (card.invert) colour = {1 - colour.r, 1 - colour.g, 1 - colour.b};
  return colour;
}

Rgb SampleCardSupersampled(const BuiltTestCard& card, const CardPoint& at) {
  const double size = at.footprint;
  if (!(size > kLargestCardFootprint)) return SampleCardPoint(card, card.layout, at);
  const int steps = static_cast<int>(std::min(std::ceil(size / kLargestCardFootprint), 4.0));
  // The limit matters only once the steps are capped at 4; beyond that the points no longer cover
  // the whole sample.
  const double footprint = std::min(kLargestCardFootprint, size / steps);
  Rgb sum;
  for (int row = 0; row < steps; ++row) {
    for (int column = 0; column < steps; ++column) {
      // Points lie at the centres of equal cells: with 4 steps, at -3/8, -1/8, 1/8 and 3/8 of the
      // size from `at`.
      const CardPoint part = {at.x - size / 2 + (column + 0.5) * size / steps,
                              at.y - size / 2 + (row + 0.5) * size / steps, footprint};
      const Rgb colour = SampleCardPoint(card, card.layout, part);
      sum = {sum.r + colour.r, sum.g + colour.g, sum.b + colour.b};
    }
  }
  const int count = steps * steps;
  return {sum.r / count, sum.g / count, sum.b / count};
}

double SampleCoverageBilinear(std::span<const std::uint8_t> mask, int width, int height,
                              const Point2& at) {
  const TexelSquare square(at);
  const auto texel = [&](int x, int y) {
    // Texels beyond the mask count as 0, so the coverage fades out at the border and nothing is
    // read past it.
    return IsInside(x, y, width, height) ? mask[std::size_t{1} * y * width + x] / 255.0 : 0.0;
  };
  const auto row = [&](int y) {
    const double left = texel(square.x, y);
    return left + (texel(square.x + 1, y) - left) * square.fx;
  };
  const double top = row(square.y);
  return top + (row(square.y + 1) - top) * square.fy;
}

}  // namespace kavel
