/*
 * Checks text from its UTF-8 bytes to blended pixels, with a real font. RenderTextRun yields a
 * raster with a fill mask, an optional outline mask and a position in the box; CompositeTextBitmap
 * then lays both masks over an image. The tests measure the ink's bounding box, because exact
 * glyph pixels depend on the font. The label tests cover the layer above, which cuts long text and
 * keeps margins free.
 */
#include "engine/pictures/text_raster.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/pictures/text_label.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

FontBytes Font() {
  // The string is static because the returned view only points into it. It is read once and
  // outlives every test.
  static const std::string bytes = ReadWholeFile("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  return {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()};
}

// The ink's bounding box within the text box; right and bottom are inclusive.
struct Ink {
  // The start values are inside out, so the first inked pixel replaces all four. A mask without
  // ink keeps them, which makes Width() and Height() negative.
  int left = 1 << 20, top = 1 << 20, right = -1, bottom = -1;

  int Width() const { return right - left + 1; }
  int Height() const { return bottom - top + 1; }
};

// Adds the raster's position to the mask's own coordinates, so the result may lie partly outside
// the box. The mask needs width * height bytes; the outline mask is empty when the style has no
// outline and must not be passed then.
Ink InkOf(const TextRaster& raster, const std::vector<std::uint8_t>& mask) {
  Ink ink;
  for (int i = 0; i < raster.width * raster.height; ++i) {
    if (mask[i] == 0) continue;
    const int x = raster.x + i % raster.width, y = raster.y + i / raster.width;
    ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x),
           std::max(ink.bottom, y)};
  }
  return ink;
}

TEST(TextRaster, InkSpansThePartOfTheBoxThatIsAskedFor) {
  const TextRaster raster = RenderTextRun(
      {.text = "HpH", .inkHeightToBox = 0.5, .alignX = 0.5, .alignY = 0.5}, 1000, 200, Font());
  ASSERT_TRUE(raster.valid);
  EXPECT_TRUE(raster.outline.empty());
  const Ink ink = InkOf(raster, raster.fill);
  EXPECT_NEAR(ink.Height(), 100, 1);
  // Centred ink leaves equal gaps: the last column is 999, so the gap on the right is 999 - right.
  EXPECT_NEAR(ink.left, 999 - ink.right, 1);
  EXPECT_NEAR(ink.top, 199 - ink.bottom, 1);
}

TEST(TextRaster, AlignsTheInkWithItsOutline) {
  // Alignments outside 0 to 1 are held at the nearer end, so -1 acts as 0 and 2 as 1.
  const struct {
    double align;
    bool at_end;
  } cases[] = {{0, false}, {-1, false}, {1, true}, {2, true}};
  for (const auto& c : cases) {
    const TextRaster raster = RenderTextRun({.text = "Tool",
                                             .sizeToWidth = 0.1,
                                             .alignX = c.align,
                                             .alignY = c.align,
                                             .outlineWidth = 3,
                                             .opacity = 3},
                                            300, 100, Font());
    EXPECT_EQ(raster.opacity, 1);
    // Three pixels are left for the outline.
    const Ink ink = InkOf(raster, raster.fill);
    EXPECT_EQ(c.at_end ? 299 - ink.right : ink.left, 3) << c.align;
    EXPECT_EQ(c.at_end ? 99 - ink.bottom : ink.top, 3) << c.align;
    EXPECT_LT(InkOf(raster, raster.outline).left, ink.left);
  }
}

TEST(TextRaster, ShrinksToTheBoxDownToTheSmallestSize) {
  const std::string text(60, 'm');
  const TextRaster fits = RenderTextRun({.text = text, .sizeToWidth = 1}, 600, 50, Font());
  EXPECT_GT(InkOf(fits, fits.fill).Width(), 580);
  EXPECT_LE(InkOf(fits, fits.fill).right, 599);
  // Sixty letters in 40 pixels would get less than a pixel each. Shrinking stops before that, and
  // the text starts at the left edge and runs out of the box on the right.
  const TextRaster clipped = RenderTextRun({.text = text, .sizeToWidth = 1}, 40, 50, Font());
  EXPECT_EQ(InkOf(clipped, clipped.fill).left, 0);
  EXPECT_GT(InkOf(clipped, clipped.fill).right, 40);
}

TEST(TextRaster, OutlineWidthFollowsTheFontUpToALimit) {
  // The font size here is 0.1 * 1000 = 100 pixels. An outlineToSize above 0 takes precedence over
  // outlineWidth: 0.1 gives 10 pixels, and 1 would give 100 but is held at 64. The limit does not
  // apply to outlineWidth, which reaches its full 100.
  const struct {
    double to_size, width;
    int reach;
  } cases[] = {{1, 7, 64}, {0.1, 7, 10}, {0, 100, 100}};
  for (const auto& c : cases) {
    const TextRaster raster = RenderTextRun(
        {.text = "I", .sizeToWidth = 0.1, .outlineToSize = c.to_size, .outlineWidth = c.width},
        1000, 1000, Font());
    EXPECT_NEAR(InkOf(raster, raster.fill).left - InkOf(raster, raster.outline).left, c.reach, 1);
  }
}

TEST(TextRaster, ReadsDamagedTextAsFarAsItCan) {
  const auto fill = [](const char* text) {
    return RenderTextRun({.text = text, .sizeToWidth = 0.1}, 300, 100, Font()).fill;
  };
  // The literal is split because "\xC3A" would be read as a single hex escape. The lead byte lacks
  // its second byte, so it is dropped and the A after it must survive.
  EXPECT_EQ(fill("\xC3"
                 "A"),
            fill("A"));
  EXPECT_EQ(fill("AB\xE2\x80"), fill("AB"));
  EXPECT_EQ(fill("A\xC3\x89\x42"), fill("A\u00C9"
                                        "B"));
  EXPECT_NE(fill("A\u00C9"), fill("AE"));
}

TEST(TextRaster, IsNotValidWithoutAnythingToDraw) {
  const TextRunStyle good = {.text = "A", .sizeToWidth = 0.1};
  // Changes one field of a copy of the good style, so that a case has just one reason to fail.
  const auto with = [&](auto change) {
    TextRunStyle style = good;
    change(style);
    return style;
  };
  const struct {
    TextRunStyle style;
    int width, height;
    FontBytes font;
  } cases[] = {
      {with([](auto& s) { s.text = ""; }), 100, 100, Font()},
      {with([](auto& s) { s.text = "   "; }), 100, 100, Font()},
      {with([](auto& s) { s.text = "\xC3"; }), 100, 100, Font()},
      {with([](auto& s) { s.opacity = 0; }), 100, 100, Font()},
      {good, 0, 100, Font()},
      {good, 100, -1, Font()},
      {good, 100, 100, {}},
      {good, 100, 100, Font().first(20)},
      {good, 100, 100, Font().first(Font().size() / 2)},  // a truncated font
      {good, 100, 100, FontBytes(Font()).subspan(100)},
      {with([](auto& s) { s.outlineWidth = 50000; }), 100, 100, Font()},  // too large a mask
  };
  for (const auto& c : cases) {
    EXPECT_FALSE(RenderTextRun(c.style, c.width, c.height, c.font).valid) << &c - cases;
  }
}

TEST(TextRaster, OutlineCoversADisc) {
  std::vector<std::uint8_t> fill(9 * 9);
  fill[4 * 9 + 4] = 128;
  fill[0] = 127;  // too faint to get an outline
  const auto at = [](const std::vector<std::uint8_t>& mask, int x, int y) {
    return static_cast<int>(mask[y * 9 + x]);
  };
  // The rectangle reaches beyond the mask and must be clipped to it. Coverage falls off as radius
  // + 0.5 - distance: at (6, 4) the distance is 2, which leaves 0.5 and so 128. Only fill of 128
  // or more spreads.
  const auto two = BuildOutlineCoverage(fill, 9, 9, {-5, 0, 99, 8}, 2);
  EXPECT_EQ(at(two, 4, 4), 255);
  EXPECT_EQ(at(two, 5, 5), 255);
  EXPECT_EQ(at(two, 6, 4), 128);
  EXPECT_EQ(at(two, 6, 5), 67);  // 2.5 - sqrt(5)
  EXPECT_EQ(at(two, 6, 6), 0);
  // Faint ink keeps its own value in the outline mask but does not spread to its neighbours.
  EXPECT_EQ(at(two, 0, 0), 127);
  // The rectangle limits which pixels are written: column 3 lies next to the ink but left of the
  // rectangle, so it stays 0.
  EXPECT_EQ(at(BuildOutlineCoverage(fill, 9, 9, {4, 4, 8, 8}, 2), 3, 4), 0);
  // A thin outline covers only the ink.
  const auto thin = BuildOutlineCoverage(fill, 9, 9, {0, 0, 8, 8}, 0.4);
  // Of 81 pixels only the two inked ones are not 0, since a neighbour at distance 1 would get 0.4
  // + 0.5 - 1, which is below 0.
  EXPECT_EQ(std::count(thin.begin(), thin.end(), 0), 79);
  EXPECT_EQ(at(thin, 4, 4), 255);
}

TEST(TextRaster, BlendsOutlineThenFillAndKeepsAlpha) {
  TextRaster raster;
  raster.valid = true;
  // The first mask column falls left of the image and must be skipped without shifting the others,
  // so mask column 1 lands on pixel 0.
  raster.x = -1;
  raster.y = 0;
  raster.width = 3;
  raster.height = 1;
  raster.fill = {255, 0, 255};
  raster.outline = {255, 255, 255};
  raster.fillColor = {1, 0, 0};
  raster.outlineColor = {0, 0, 1};
  raster.opacity = 0.5;
  std::vector<std::uint8_t> rgba = {0, 0, 0, 9, 0, 0, 0, 8, 7, 7, 7, 7};
  CompositeTextBitmap(raster, rgba, 3, 1);
  // Pixel 0 gets only the outline, half of 255 in blue. Pixel 1 gets the same and then half red
  // over it, which halves the blue again to 64. The alpha bytes 9 and 8 stay.
  EXPECT_EQ(rgba, (std::vector<std::uint8_t>{0, 0, 128, 9, 128, 0, 64, 8, 7, 7, 7, 7}));
  const std::vector<std::uint8_t> before = rgba;
  CompositeTextBitmap(raster, rgba, 3, 2);  // more rows than there are pixels
  EXPECT_EQ(rgba, before);

  // A channel that is NaN counts as 0.
  const TextRaster dot = {
      .valid = true, .width = 1, .height = 1, .fill = {51}, .fillColor = {std::nan(""), 0, 1}};
  rgba = {100, 100, 100, 255};
  CompositeTextBitmap(dot, rgba, 1, 1);
  // Coverage is 51 / 255 = 0.2, so 100 drops to 80 and blue gains 51.
  EXPECT_EQ(rgba, (std::vector<std::uint8_t>{80, 80, 131, 255}));
}

TEST(TextLabel, KeepsTheReadableEndOfALongText) {
  const TextRaster whole = FitTextRun("Name", 300, 30, Font());
  // Squeezing all 45 characters into 90 pixels would leave two pixels for each. Ink at least 15
  // rows high therefore shows that text was cut and not just shrunk.
  const TextRaster end = FitTextRun(std::string(40, 'W') + " Name", 90, 30, Font());
  ASSERT_TRUE(whole.valid && end.valid);
  EXPECT_GE(InkOf(end, end.fill).Height(), 15);
  EXPECT_LT(InkOf(end, end.fill).right, 90);
  // A last character that is still too small is dropped entirely, unless it is a single byte.
  EXPECT_FALSE(FitTextRun("\u00C9", 8, 30, Font()).valid);
  EXPECT_TRUE(FitTextRun("E", 8, 30, Font()).valid);
  // Text that fits is not truncated, however short its letters are.
  for (const int height : {14, 30, 96}) {
    // These letters have no ascenders, so their ink is low at any size. The width is checked
    // instead, to show that the word was not cut down.
    const TextRaster low = FitTextRun("zoom", 300, height, Font());
    EXPECT_GT(InkOf(low, low.fill).Width(), height) << height;
  }
}

TEST(TextLabel, LiesWithinItsMargins) {
  const TextLabelFrame frame = {
      .width = 100, .height = 20, .margin = 10, .channels = 3, .background = {1, 2, 3}};
  const PixelBuffer label = RenderTextLabelBuffer("Label", frame, Font());
  // Without a font the label is still a buffer of the full size, filled with the background.
  const PixelBuffer plain = RenderTextLabelBuffer("Label", frame, {});
  ASSERT_EQ(label.pixels.size(), 6000u);
  int inked = 0;
  for (int i = 0; i < 2000; ++i) {
    EXPECT_EQ(plain.pixels[3 * i + 2], 3);
    // A pixel counts as inked when its blue differs from the background's 3.
    if (label.pixels[3 * i + 2] == 3) continue;
    ++inked;
    EXPECT_TRUE(i % 100 >= 10 && i % 100 < 90) << i;
  }
  EXPECT_GT(inked, 50);
  EXPECT_EQ(RenderTextLabelBuffer("Label", {.width = 7, .height = 20}, Font()).width, 0);
  EXPECT_EQ(RenderTextLabelBuffer("Label", {.width = 70, .height = 5}, Font()).width, 0);
  // Margins that leave no room.
  EXPECT_EQ(RenderTextLabelBuffer("L", {.width = 9, .height = 9, .margin = 8}, Font()).width, 9);
  // Twice this margin is 2^31, one more than a 32-bit int can hold, so the room left must not be
  // worked out with a plain int product.
  EXPECT_EQ(RenderTextLabelBuffer("L", {.width = 9, .height = 9, .margin = 1 << 30}, Font()).width,
            9);
}

}  // namespace
}  // namespace kavel
