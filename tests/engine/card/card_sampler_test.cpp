// The geometry is checked by the cases of level L11.
#include "engine/card/card_sampler.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/card/card_rows.h"
#include "engine/card/card_shading.h"
#include "engine/card/srgb_tables.h"

namespace kavel {
namespace {

using Bytes = std::vector<std::uint8_t>;

// Black, with only the frame.
BuiltTestCard BlankCard(double width, double height) {
  BuiltTestCard card;
  card.layout = {{.showCentreCross = false,
                  .showCentreArrows = false,
                  .showGrid = false,
                  .showEdgeArrows = false,
                  .showDiagonals = false,
                  .showCornerArrows = false,
                  .showCircles = false,
                  .backgroundColour = Rgb()},
                 width,
                 height};
  // Empty entries for the five labels and three free texts, so tests can fill any of them by
  // index.
  card.texts.resize(8);
  return card;
}

// One row of pixels at (10, 10).
PlacedCardText Text(const Bytes& fill, const Bytes& outline, const CardTextPaint& paint) {
  // The mask's width comes from the fill, so a non-empty outline needs the same length.
  const int width = static_cast<int>(fill.size());
  return {std::make_shared<CardTextRaster>(TextRaster{true, 10, 10, width, 1, fill, outline}),
          paint};
}

PlacedCardImage Pixel(const Bytes& rgba) {
  return {std::make_shared<CardImage>(CardImage{1, 1, rgba}), 10, 10, 1, 1, 1};
}

Rgb At(const BuiltTestCard& card, double x) {
  // 10.5 is the middle of the one row that Text and Pixel draw.
  return SampleCardPoint(card, card.layout, {x, 10.5});
}

TEST(CardSampler, BlendsTheOutlineOnlyWhereTheFillLeavesRoom) {
  BuiltTestCard card = BlankCard(20, 20);
  card.texts[0] = Text({255, 0}, {255, 255}, {{1, 0, 0}, {0, 1, 0}, 0.5, 1});
  EXPECT_EQ(At(card, 10.5), (Rgb{0.5, 0, 0}));
  // Halfway between the pixel centres the fill is 0.5, which at opacity 0.5 adds 0.25 red. The
  // outline gets the other half and covers what the red left: 0.5 * (1 - 0.25) = 0.375.
  EXPECT_EQ(At(card, 11), (Rgb{0.25, 0.375, 0}));
  // The last pixel's centre is at 11.5, so at its edge the outline has faded to half.
  EXPECT_EQ(At(card, 12), (Rgb{0, 0.5, 0}));
  for (const double outside : {12.5, 9.5, double{NAN}}) EXPECT_EQ(At(card, outside).g, 0);
}

TEST(CardSampler, DrawsImagesBetweenLabelsAndFreeTextsAndTheFrameOnTop) {
  BuiltTestCard card = BlankCard(20, 20);
  card.texts[4] = Text({255}, {}, {.fillColour = {1, 0, 0}});
  card.images = {Pixel({0, 255, 0, 255})};
  EXPECT_EQ(At(card, 10.5), (Rgb{0, 1, 0}));
  card.texts[5] = Text({255}, {}, {.fillColour = {0, 0, 1}});
  EXPECT_EQ(At(card, 10.5), (Rgb{0, 0, 1}));
  // Narrowing the card brings its right edge within half a pixel of the point, so the frame now
  // covers the free text.
  card.layout.width = 11;
  EXPECT_EQ(At(card, 10.5), card.layout.frameColour);
}

TEST(CardSampler, UnpremultipliesImagesBeforeDecodingThem) {
  BuiltTestCard card = BlankCard(20, 20);
  // The stored red 51 over alpha 102 is 0.5 at opacity 0.4. The second image has alpha 0 and must
  // add nothing, without a division by zero.
  card.images = {Pixel({51, 0, 0, 102}), Pixel({0, 0, 0, 0})};
  EXPECT_DOUBLE_EQ(At(card, 10.5).r, 0.5 * 0.4);
  EXPECT_DOUBLE_EQ(At(card, 11).r, 0.5 * 0.2) << "it fades out at its edge";
  card.linearImages = true;
  // The colour 0.5 is decoded first and weighted by alpha afterwards; decoding the stored 51 would
  // come out much darker.
  EXPECT_NEAR(At(card, 10.5).r, 0.2145 * 0.4, 1e-4);
}

TEST(CardRows, WriteOnlyTheRowsThatExistAndBlackOutsideTheCard) {
  BuiltTestCard card = BlankCard(100, 100);
  card.layout.showFrame = false;
  card.layout.backgroundColour = {2, 0.5, -1};
  // Room for three rows of two RGBA pixels. The 7s reveal any write to row -1 or row 1, which the
  // image of height 1 does not have.
  Bytes out(3 * 8, 7);
  RenderCardRows(card, {.width = 2, .height = 1, .window = {0, 0, 2, 1}, .channels = 4}, -1, 2,
                 out);
  // The window is twice as wide as the card, so the second pixel lies outside: black, but opaque.
  // The background colour is clamped to 255, 128 and 0.
  EXPECT_EQ(
      out, (Bytes{7, 7, 7, 7, 7, 7, 7, 7, 255, 128, 0, 255, 0, 0, 0, 255, 7, 7, 7, 7, 7, 7, 7, 7}));
}

TEST(CardRows, ShowWhatTheSamplerShows) {
  BuiltTestCard card = BlankCard(20, 20);
  card.greyscale = card.invert = true;
  card.texts[0] = Text({255}, {}, {});
  card.images = {Pixel({0, 255, 0, 255})};
  // Moves the image off the text's row, so that both are visible in the comparison.
  card.images[0].y = 4;
  Bytes expected;
  for (int y = 0; y < 40; ++y) {
    for (int x = 0; x < 40; ++x) {
      // Each card pixel covers two output pixels, so the centres lie at 0.25 and 0.75.
      const CardPoint at = {x / 2.0 + 0.25, y / 2.0 + 0.25, kSmallestCardFootprint};
      // In greyscale the three channels are equal, so the red one stands for all.
      expected.insert(expected.end(), 3, LinearToSrgb8(SampleCardPoint(card, card.layout, at).r));
    }
  }
  Bytes out(expected.size());
  RenderCardRows(card, {.width = 40, .height = 40, .encodeSrgb = true}, 0, 40, out);
  EXPECT_EQ(out, expected);
}

TEST(SrgbTables, ClampTheirArguments) {
  for (const double low : {0.0, -1.0, double{NAN}}) {
    // Neither result can be negative here if both are clamped, so a sum of 0 checks the two at
    // once; NaN counts as low.
    EXPECT_EQ(SRGBToLinear(low) + LinearToSrgb8(low), 0);
  }
  for (const double high : {1.0, 2.0}) EXPECT_EQ(SRGBToLinear(high) * LinearToSrgb8(high), 255);
}

TEST(CardFootprint, GrowsWithTheSlantAndNeedsAMatchingQuad) {
  const CardLayout layout = BlankCard(200, 100).layout;
  const Point2 uv = {0.25, 0.75};
  // 100 card pixels per unit. A slant stretches the footprint by 1 / cos.
  const CardSurfaceHit hit = {{0.5, 0.25, -1}, {0.5, 0.25, 0}, {}, {2, 0, 0}, {0, 1, 0}, 0.03};
  const auto estimate = [&](auto change) {
    CardSurfaceHit changed = hit;
    change(changed);
    // -1 marks a refused estimate, as a real footprint is positive.
    return EstimateCardFootprint(layout, uv, changed).value_or(-1);
  };
  EXPECT_NEAR(estimate([](auto&) {}), 3, 1e-9);
  // Moving the start sideways by sqrt(3) at height 1 makes the ray 2 long, so the cosine is 1/2
  // and 3 becomes 6.
  EXPECT_NEAR(estimate([](auto& h) { h.ray_start.x += std::sqrt(3); }), 6, 1e-9);
  EXPECT_NEAR(estimate([](auto& h) { h.ray_start.y += std::sqrt(99); }), 30, 1e-9);
  EXPECT_EQ(estimate([](auto& h) { h.ray_start = h.point; }), -1);
  EXPECT_EQ(estimate([](auto& h) { h.ray_start = {}; }), -1) << "in the quad's plane";
  // Two equal sides span no area, so the quad has no normal.
  EXPECT_EQ(estimate([](auto& h) { h.b = h.a; }), -1);
  // The point no longer agrees with uv, although it is off by just 0.3 card pixels.
  EXPECT_EQ(estimate([](auto& h) { h.point.y += 0.003; }), -1);
  EXPECT_EQ(estimate([](auto& h) { h.pixel_size = 0; }), -1);
  EXPECT_EQ(estimate([](auto& h) { h.pixel_size = 1e5; }), -1);
}

}  // namespace
}  // namespace kavel
