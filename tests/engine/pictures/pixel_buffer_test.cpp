/*
 * Checks the small byte images made for swatches, ramps, icons and textures. The expected bytes
 * pin down rounding, channel counts and row order. Input that cannot give an image, such as too
 * few grey bytes, must give an empty buffer.
 */
#include "engine/pictures/pixel_buffer.h"

#include <gtest/gtest.h>

#include <cmath>

namespace kavel {
namespace {

using Bytes = std::vector<std::uint8_t>;

// Reads every fourth byte, so it suits only buffers with four channels.
Bytes AlphasOf(const PixelBuffer& buffer) {
  Bytes alphas;
  for (std::size_t i = 3; i < buffer.pixels.size(); i += 4) alphas.push_back(buffer.pixels[i]);
  return alphas;
}

TEST(PixelBuffer, SwatchesAndRampsHaveTheirOpacity) {
  EXPECT_EQ(AlphasOf(MakeWhiteSwatch4x4()), Bytes(16, 77));
  const PixelBuffer dark = MakeDarkSwatch8x8(3);
  EXPECT_EQ(dark.pixels.size(), 192u);
  // The fourth byte is the red of the second pixel, which shows that three channels carry no
  // alpha.
  EXPECT_EQ(Bytes(dark.pixels.begin(), dark.pixels.begin() + 4), (Bytes{38, 39, 47, 38}));
  EXPECT_EQ(MakeDarkSwatch8x8(1).pixels.size(), 256u);

  // 0.126 rounds to 13 %.
  const PixelBuffer ramp = MakeAlphaRampBuffer({0, 0.5, 1, 2}, 0.126);
  // With 13 %, 0.5 becomes 0.5 * 0.13 * 255 = 16.6, so 17, and 1 becomes 33. An unrounded 0.126
  // would give 16 and 32. The value 2 is held at 1.
  EXPECT_EQ(AlphasOf(ramp), (Bytes{0, 0, 0, 0, 17, 17, 17, 17, 33, 33, 33, 33, 33, 33, 33, 33}));
  EXPECT_EQ(AlphasOf(MakeAlphaRampBuffer({std::nan("")}, 1)), Bytes(4, 0));
  EXPECT_EQ(MakeAlphaRampBuffer({}, 1).width, 0);
  EXPECT_EQ(OpacityPercent(-1), 0);
  EXPECT_EQ(OpacityPercent(2), 100);
}

TEST(PixelBuffer, GreyMasksBecomeIcons) {
  const auto alphas = [](std::int32_t width, std::int32_t height, const Bytes& grey,
                         std::int32_t size) {
    return AlphasOf(GreyToSquareAlphaIcon({width, height, grey}, size));
  };
  // The brightest pixel is stretched to 255 and fractions are cut off: 100 * 255 / 200 = 127.5
  // gives 127. When shrinking, the largest mean is the reference, so 15 * 255 / 35 gives 109.
  EXPECT_EQ(alphas(2, 2, {0, 100, 50, 200}, 4),
            (Bytes{0, 0, 127, 127, 0, 0, 127, 127, 63, 63, 255, 255, 63, 63, 255, 255}));
  // Means of two pixels each: 15, 0, 35 and 5.
  EXPECT_EQ(alphas(4, 2, {10, 20, 0, 0, 30, 40, 0, 10}, 2), (Bytes{109, 0, 255, 36}));
  EXPECT_EQ(alphas(3, 3, {9, 0, 0, 0, 0, 0, 0, 0, 0}, 2), (Bytes{255, 0, 0, 0}));
  EXPECT_TRUE(alphas(2, 1, {0, 0}, 2).empty());
  EXPECT_TRUE(alphas(2, 2, {9, 9, 9}, 2).empty());
  EXPECT_TRUE(alphas(1, 1, {9}, 0).empty());
}

TEST(PixelBuffer, GreyImagesGetColourAndMayBeFlipped) {
  const GreyImage image = {3, 2, {1, 2, 3, 4, 5, 6}};
  // Flipping swaps the rows but keeps the order of the pixels within a row.
  EXPECT_EQ(GreyToColourBuffer(image, 3, true).pixels,
            (Bytes{4, 4, 4, 5, 5, 5, 6, 6, 6, 1, 1, 1, 2, 2, 2, 3, 3, 3}));
  const PixelBuffer rgba = GreyToColourBuffer(image, 4, false);
  EXPECT_EQ(Bytes(rgba.pixels.begin(), rgba.pixels.begin() + 5), (Bytes{1, 1, 1, 255, 2}));
  EXPECT_TRUE(GreyToColourBuffer({3, 2, {1}}, 4, false).pixels.empty());
}

TEST(PixelBuffer, TexturesHaveEdgesOfAPowerOfTwo) {
  for (const auto& [size, edge] :
       {std::pair{-5, 8}, {1, 8}, {9, 16}, {1024, 1024}, {1025, 2048}, {5000, 4096}}) {
    EXPECT_EQ(PowerOfTwoTextureEdge(size), edge) << size;
  }
}

}  // namespace
}  // namespace kavel
