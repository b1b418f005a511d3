/*
 * Checks what is laid over a test card: the composed texts with their style and paint, and the
 * images with their file lookup, reduction and placement. Texts come as a fixed list of labels
 * followed by free texts, so the cases address them by index. For an image the cases go from
 * finding the file, through the pixel width wanted and the reduction to it, to its place on the
 * card.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/card/card_images.h"
#include "engine/card/card_texts.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

using Bytes = std::vector<std::uint8_t>;

// The values are positions in the list of items; the free texts run from 5 to the end.
enum Item { kSecondary, kTitle, kFooter, kResolution, kRatio, kFirstFreeText };

TEST(CardTexts, ComposeTheLabelsAndSkipWhatIsInvisible) {
  TestCardSettings settings;
  settings.width = 0;
  settings.titleBlock.enabled = false;
  settings.footerBlock = {.text = "invisible", .opacity = 0};
  settings.textEntries[2].text = "last";
  std::vector<std::string> texts;
  for (const CardTextItem& item : BuildCardTextItems(settings)) {
    texts.push_back(item.enabled ? item.style.text : "-");
  }
  // The width of 0 is raised to 1 before the labels are composed. A disabled title, a footer with
  // opacity 0 and empty texts all count as not enabled.
  EXPECT_EQ(texts,
            (std::vector<std::string>{"-", "-", "-", "1 x 1080", "1:1080", "-", "-", "last"}));
}

TEST(CardTexts, SizeTheTitleByItsInk) {
  // The scale is clamped to the range from 0.05 to 1.
  for (const auto& [scale, ink] : {std::pair{0.7, 0.7}, {2, 1}, {0, 0.05}}) {
    TestCardSettings settings;
    settings.titleScale = scale;
    EXPECT_DOUBLE_EQ(BuildCardTextItems(settings)[kTitle].style.inkHeightToBox, ink) << scale;
  }
}

TEST(CardTexts, FollowTheTextStyle) {
  TestCardSettings settings;
  settings.detailScale = 2;
  settings.titleBlock.opacity = 0.5;
  settings.textFillColour = {1, 1, 0};
  CardTextItems items = BuildCardTextItems(settings);
  // The soft style ignores the chosen yellow and weakens the block's opacity: 0.5 * 0.65 for the
  // fill and 0.5 * 0.45 for the outline.
  EXPECT_EQ(items[kTitle].paint.fillColour, (Rgb{0, 0, 0}));
  EXPECT_EQ(items[kTitle].paint.fillOpacity, 0.325);
  EXPECT_EQ(items[kTitle].paint.outlineOpacity, 0.225);
  EXPECT_EQ(items[kRatio].style.outlineToSize, 0.03);

  settings.softTextStyle = false;
  settings.textOpacity = 3;
  items = BuildCardTextItems(settings);
  EXPECT_EQ(items[kTitle].paint.fillColour, (Rgb{1, 1, 0}));
  EXPECT_EQ(items[kTitle].paint.outlineOpacity, 1);
  EXPECT_EQ(items[kTitle].style.outlineToSize, 0.03);
  // Outside the soft style this label has an outline of fixed width, while the title's still
  // follows the text size.
  EXPECT_EQ(items[kRatio].style.outlineToSize, 0);
  EXPECT_EQ(items[kRatio].style.outlineWidth, 4);

  settings.textOutlineWidth = -1;
  items = BuildCardTextItems(settings);
  EXPECT_EQ(items[kTitle].style.outlineToSize + items[kTitle].style.outlineWidth, 0);
}

TEST(CardImages, AreFoundBesideTheDocumentInOrder) {
  const ScratchFolder folder;
  std::filesystem::create_directories(folder.Path() / "art");
  std::filesystem::create_directories(folder.Path() / "tex/art");
  EXPECT_EQ(ResolveCardImageFile("art/a.png", folder.Path()), "");
  // The files are written from the least to the most preferred place, so each new one must win
  // over those already there. An absolute path that exists is taken as it is, even without a
  // folder.
  for (const char* better : {"tex/a.png", "a.png", "tex/art/a.png", "art/a.png"}) {
    const std::filesystem::path file = folder.Write(better, "");
    EXPECT_EQ(ResolveCardImageFile("art/a.png", folder.Path()), file);
    EXPECT_EQ(ResolveCardImageFile(file, ""), file);
  }
  EXPECT_EQ(ResolveCardImageFile("art/a.png", ""), "");
  // An absolute path that no longer exists is looked up by its file name in the document's folder.
  EXPECT_EQ(ResolveCardImageFile("/moved/a.png", folder.Path()), folder.Path() / "a.png");
  // A folder of that name exists, but a folder is not an image file.
  EXPECT_EQ(ResolveCardImageFile("art", folder.Path()), "");
}

TEST(CardImages, AreWantedOnlyWhenVisible) {
  EXPECT_EQ(CardImageTargetWidth({}, 1920), 231);
  EXPECT_EQ(CardImageTargetWidth({.widthFraction = 7}, 1920), 1920);
  for (const CardImageEntry& hidden : {CardImageEntry{.enabled = false},
                                       {.widthFraction = 0.0005},
                                       {.widthFraction = NAN},
                                       {.opacity = 0}}) {
    EXPECT_EQ(CardImageTargetWidth(hidden, 1920), 0);
  }
}

TEST(CardImages, AreReducedByWholePremultipliedBlocks) {
  // Opaque red above transparent green, and a fifth column that fills no block.
  PixelBuffer source = MakeFilledBuffer(5, 2, 4, 255, 0, 0);
  for (std::size_t i = 20; i < 40; ++i) source.pixels[i] = i % 4 == 1 ? 255 : 0;
  // Blocks are 2 by 2. Two red and two transparent pixels average to 127.5, rounded to 128, and
  // the green vanishes because it is weighted by its alpha of 0.
  EXPECT_EQ(DownsampleCardImage(source, 2).pixels, (Bytes{128, 0, 0, 128, 128, 0, 0, 128}));
  // 5 / 3 leaves whole blocks of one pixel, so the image keeps its size.
  EXPECT_EQ(DownsampleCardImage(source, 3).width, 5);
  EXPECT_EQ(DownsampleCardImage(MakeFilledBuffer(4000, 1, 4, 10, 20, 30), 1).pixels,
            (Bytes{10, 20, 30, 255}))
      << "flatter than one block";
}

TEST(CardImages, KeepTheirAspectAndStayOnTheCard) {
  const auto place = [](std::int32_t width, std::int32_t height) {
    const PlacedCardImage placed =
        PlaceCardImage({.x = 0.25, .y = 2, .widthFraction = 0.5}, {400, 200},
                       std::make_shared<CardImage>(CardImage{width, height, {}}));
    return std::array{placed.x, placed.y, placed.width, placed.height};
  };
  // x and y are shares of the free space, not of the card: 0.25 * (400 - 200) = 50. The y of 2 is
  // held at 1, which gives 200 - 50 = 150.
  EXPECT_EQ(place(4, 1), (std::array<double, 4>{50, 150, 200, 50}));
  // At half the card's width it would be 1000 high, so the height is cut to 200 and the width
  // follows as 40.
  EXPECT_EQ(place(1, 5), (std::array<double, 4>{90, 0, 40, 200}));
}

}  // namespace
}  // namespace kavel
