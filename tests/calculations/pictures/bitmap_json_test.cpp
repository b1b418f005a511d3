/*
 * Checks that a window of a bitmap turns into size, digests and alpha details, and that a window
 * outside the bitmap is refused.
 */
#include "calculations/pictures/bitmap_json.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

using Bytes = std::vector<std::uint8_t>;

TEST(BitmapJson, DigestsTheWindowWithAndWithoutAlpha) {
  const auto bitmap = host::BaseBitmap::Alloc(3, 2);
  bitmap->SetPixel(1, 1, {1, 2, 3});
  bitmap->SetPixel(2, 1, {4, 5, 6});
  Json expected = {{"width", 2},
                   {"height", 1},
                   {"rgb", PixelDigest(Bytes{1, 2, 3, 4, 5, 6})},
                   {"rgba", PixelDigest(Bytes{1, 2, 3, 255, 4, 5, 6, 255})},
                   {"alpha", false}};
  // Without a size the window runs to the edges: from 1, 1 in a 3 x 2 bitmap that leaves 2 x 1
  // pixels.
  EXPECT_EQ(BitmapToJson(bitmap.get(), {1, 1}), expected);

  ASSERT_TRUE(bitmap->AddAlpha());
  bitmap->SetAlpha(1, 1, 9);
  expected.update(
      {{"rgba", PixelDigest(Bytes{1, 2, 3, 9, 4, 5, 6, 255})}, {"alpha", true}, {"alpha_row0", 9}});
  EXPECT_EQ(BitmapToJson(bitmap.get(), {1, 1, 2, 1}), expected);
}

TEST(BitmapJson, RefusesWindowsOutsideTheBitmap) {
  const auto bitmap = host::BaseBitmap::Alloc(3, 2);
  // In the last window x + width exceeds the 32-bit range. A missing bitmap gives null even with a
  // bad window.
  for (const BitmapWindow& window :
       {BitmapWindow{0, 0, 4, 1}, {-1, 0, 1, 1}, {0, 0, 1, 0}, {0, 2}, {1, 0, INT32_MAX, 1}}) {
    EXPECT_THROW(BitmapToJson(bitmap.get(), window), std::runtime_error);
    EXPECT_EQ(BitmapToJson(nullptr, window), nullptr);
  }
}

}  // namespace
}  // namespace kavel
