/*
 * Compares sRGB encoding with the standard curve over the unit range, then samples a striped
 * bitmap at edges, repeats and wide extents whose averages are known.
 */
#include "host/render/texture.h"

#include <gtest/gtest.h>

#include <cmath>

namespace host {
namespace {

TEST(ColourCoding, EncodesToTheNearestSrgbCode) {
  const ColourCoding& coding = ColourCoding::Get(true);
  for (int step = 0; step <= 20000; ++step) {
    const double value = step / 20000.0;
    const double curve =
        value <= 0.0031308 ? 12.92 * value : 1.055 * std::pow(value, 1 / 2.4) - 0.055;
    ASSERT_EQ(coding.Encode(value), std::lround(curve * 255)) << value;
  }
  // Not-a-number and values below 0 encode as 0, values above 1 as 255.
  EXPECT_EQ(coding.Encode(Vector(std::nan(""), -1, 7)), (Rgb8{0, 0, 255}));
}

TEST(ImageTexture, AveragesLinearValuesOverALargeSample) {
  const auto stripes = BaseBitmap::Alloc(8, 3);
  // Columns 0, 2, 4 and 6 turn white in all three rows.
  for (int i = 0; i < 24; i += 2) stripes->SetPixel(i % 8, i / 8, {255, 255, 255});
  const ImageTexture texture(*stripes, ColourCoding::Get(true));
  const auto at = [&](double u, double extent) {
    return texture.Sample({.p = {u, 0.5, 0}, .d = {extent, 0, 0}}).x;
  };
  EXPECT_EQ(at(0, 0), 1);
  EXPECT_EQ(at(1, 0), 0) << "no bleeding from the opposite edge";
  // -2 + 2.5 / 8 repeats to the centre of white column 2.
  EXPECT_EQ(at(-2 + 2.5 / 8, 1.0 / 8), 1);
  EXPECT_NEAR(at(2.5 / 8, 0.5), 0.5, 0.005);
  EXPECT_NEAR(at(std::nan(""), 1e300), 0.5, 0.005);
}

}  // namespace
}  // namespace host
