/*
 * Checks that building a test card reuses costly work and survives bad input. The fixture writes
 * image files to a scratch folder and counts calls to a fake loader, so a test can tell a cached
 * image from a new load. Text reuse is seen by comparing raster pointers. The last test drives the
 * cache alone with blobs of known size.
 */
#include "engine/card/card_builder.h"

#include <gtest/gtest.h>

#include <thread>

#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr std::size_t kTitle = 1;

class CardBuilderTest : public ::testing::Test {
 protected:
  CardBuilderTest() {
    settings_.width = 320;
    settings_.height = 180;
  }

  // Every file is a 4 x 2 image, unless it says "damaged" or "huge".
  CardBuilder MakeBuilder(std::string font) {
    return CardBuilder(std::move(font), [this](const std::filesystem::path& file) {
      // A plain counter without a lock, so a test that builds on several threads must not name
      // image files.
      ++loads_;
      if (ReadWholeFile(file) == "huge") throw std::bad_alloc();
      return ReadWholeFile(file) == "damaged" ? PixelBuffer() : MakeFilledBuffer(4, 2, 4, 9, 9, 9);
    });
  }
  BuiltTestCard Build() { return builder_.Build(settings_, files_, false); }

  const ScratchFolder folder_;
  // Must be declared before builder_, whose initialiser reads it.
  const std::string font_ = ReadWholeFile("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  CardBuilder builder_ = MakeBuilder(font_);
  TestCardSettings settings_;
  CardImageFiles files_;
  int loads_ = 0;
};

TEST_F(CardBuilderTest, RasterisesATextAgainOnlyWhenItsShapeChanges) {
  // Holding this pointer keeps the raster alive, so its address cannot be reused and make a new
  // raster look like the old one.
  const auto first = Build().texts[kTitle].raster;
  ASSERT_NE(first, nullptr);
  settings_.softTextStyle = false;
  settings_.titleBlock.opacity = 0.5;
  EXPECT_EQ(Build().texts[kTitle].raster, first);
  EXPECT_EQ(Build().texts[kTitle].paint.fillOpacity, 0.5);

  void (*const changes[])(TestCardSettings&) = {[](auto& s) { s.titleBlock.text = "B"; },
                                                [](auto& s) { s.titleBlock.size = 0.3; },
                                                [](auto& s) { s.titleBlock.x = 0.4; },
                                                [](auto& s) { s.titleBlock.y = 0.4; },
                                                [](auto& s) { s.width += 1; },
                                                [](auto& s) { s.height += 1; },
                                                [](auto& s) { s.textOutlineWidth = 0; }};
  for (const auto change : changes) {
    // Each change starts from the same settings, so one that fails to renew the raster is not
    // hidden by another.
    TestCardSettings changed = settings_;
    change(changed);
    EXPECT_NE(builder_.Build(changed, {}, false).texts[kTitle].raster, first);
  }
}

TEST_F(CardBuilderTest, LeavesOutTheTextsWithoutAUsableFont) {
  files_.names[0] = folder_.Write("logo", "");
  // The second font is cut off after 4000 bytes. Either way the eight entries stay, with null
  // rasters, because texts are found by index.
  for (const std::string& font : {std::string(), font_.substr(0, 4000)}) {
    const BuiltTestCard card = MakeBuilder(font).Build(settings_, files_, false);
    ASSERT_EQ(card.texts.size(), 8u);
    for (const PlacedCardText& text : card.texts) EXPECT_EQ(text.raster, nullptr);
    EXPECT_NE(card.images[0].image, nullptr);
  }
}

TEST_F(CardBuilderTest, LoadsAnImageOncePerVersionAndWidth) {
  files_.names = {folder_.Write("logo", "damaged"), folder_.Path() / "missing", ""};
  EXPECT_EQ(Build().images[0].image, nullptr);
  Build();
  // The failed load is remembered too, and neither the missing file nor the empty name reaches the
  // loader.
  EXPECT_EQ(loads_, 1);
  folder_.Write("logo", "repaired");
  EXPECT_NE(Build().images[0].image, nullptr);
  settings_.imageEntries[0].widthFraction = 0.5;
  Build();
  // Load 2 came from the new contents and load 3 from the new width.
  EXPECT_EQ(loads_, 3);

  folder_.Write("logo", "huge");
  // The loader's bad_alloc must end as a missing image, not escape from Build. This is load 4; at
  // opacity 0 no further load follows.
  EXPECT_EQ(Build().images[0].image, nullptr);
  settings_.imageEntries[0].opacity = 0;
  Build();
  EXPECT_EQ(loads_, 4);
}

TEST_F(CardBuilderTest, BuildsOnSeveralThreadsAtOnce) {
  std::vector<BuiltTestCard> cards(4);
  {
    // The threads join at the end of this block, before the cards are read. Each writes its own
    // element of a vector that no longer grows.
    std::vector<std::jthread> threads;
    for (BuiltTestCard& card : cards) threads.emplace_back([&] { card = Build(); });
  }
  for (const BuiltTestCard& card : cards) {
    EXPECT_EQ(card.texts[kTitle].raster->masks.fill, Build().texts[kTitle].raster->masks.fill);
  }
}

TEST(CardCache, DropsTheLeastRecentlyUsedButNeverTheNewest) {
  struct Blob {
    std::size_t Bytes() const { return size; }
    std::size_t size;
  };
  // Three blobs of 9 fit in 30, a fourth does not.
  CardCache<Blob> cache(30);
  std::string made;
  const auto use = [&](const std::string& keys, std::size_t size = 9) {
    made.clear();
    for (const char key : keys) cache.FindOrMake({key}, [&] { return made += key, Blob{size}; });
    return made;
  };
  EXPECT_EQ(use("abca"), "abc");
  // d pushes out b, since a was used again after it; a and c are hits, and making b then pushes
  // out d.
  EXPECT_EQ(use("dacb"), "db");
  // One blob above the limit empties the rest but stays itself, so the second x is a hit.
  EXPECT_EQ(use("xx", 1000), "x");
  EXPECT_EQ(use("bacbac"), "bac");

  // A second insertion of a key, as when two threads miss it, does not count twice.
  cache.FindOrMake("z", [&] { return use("z"), Blob{9}; });
  EXPECT_EQ(use("zac"), "");
}

}  // namespace
}  // namespace kavel
