/*
 * Saves, loads and allocates small bitmaps and checks both the round trips and the refusals.
 * Patterned pictures are written as PNG and TIFF to a scratch folder and must come back identical,
 * while a tiny JPEG kept as hex text is compared with a tolerance, as its compression is lossy.
 * Damaged data, bad sizes and injected faults must give null or false.
 */
#include "host/pictures/bitmap.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/system/faults.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

// 2 x 1, grey 40 and 200.
constexpr std::string_view kJpeg =
    "ffd8ffe000104a46494600010100000100010000ffdb004300010101010101010101010101010101010101010101"
    "01010101010101010101010101010101010101010101010101010101010101010101010101010101010101010101"
    "010101ffc0000b080001000201011100ffc40014000100000000000000000000000000000009ffc4001a10000105"
    "01000000000000000000000000080006073878b7ffda0008010100003f0068021a5c21e5f8079434d7ffd9";

std::string FromHex(std::string_view hex) {
  std::string bytes;
  // Takes two digits per byte, so "ff" becomes 255; the text needs an even number of hex digits.
  for (std::size_t i = 0; i < hex.size(); i += 2) {
    bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
  }
  return bytes;
}

// Covers every value of every channel, including transparent pixels that have a colour.
std::unique_ptr<BaseBitmap> Colourful(bool with_alpha) {
  auto bitmap = BaseBitmap::Alloc(16, 16);
  if (with_alpha) bitmap->AddAlpha();
  for (int i = 0; i < 256; ++i) {
    const auto v = static_cast<std::uint8_t>(i);
    // Value 37, for example, goes to column 5 of row 2 with red 37, green 218 and alpha 37.
    bitmap->SetPixel(i % 16, i / 16, {v, static_cast<std::uint8_t>(255 - v), 77});
    bitmap->SetAlpha(i % 16, i / 16, v);
  }
  return bitmap;
}

void ExpectSamePixels(const BaseBitmap& a, const BaseBitmap& b) {
  // A failed size check leaves this helper before the loops read outside the smaller bitmap,
  // though the calling test goes on.
  ASSERT_EQ(a.GetWidth(), b.GetWidth());
  ASSERT_EQ(a.GetHeight(), b.GetHeight());
  EXPECT_EQ(a.HasAlpha(), b.HasAlpha());
  for (int y = 0; y < a.GetHeight(); ++y) {
    for (int x = 0; x < a.GetWidth(); ++x) {
      ASSERT_EQ(a.GetPixel(x, y), b.GetPixel(x, y)) << x << ", " << y;
      ASSERT_EQ(a.GetAlpha(x, y), b.GetAlpha(x, y)) << x << ", " << y;
    }
  }
}

TEST(BaseBitmap, LoadsWhatItSaved) {
  const kavel::ScratchFolder folder;
  // The name has no extension, so Load can tell the format only from the content.
  const Filename file = folder.Path() / "picture";
  for (const ImageFormat format : {ImageFormat::kPng, ImageFormat::kTiff}) {
    for (const bool with_alpha : {false, true}) {
      const auto bitmap = Colourful(with_alpha);
      ASSERT_TRUE(bitmap->Save(file, format));
      const auto loaded = BaseBitmap::Load(file);
      ASSERT_NE(loaded, nullptr);
      ExpectSamePixels(*loaded, *bitmap);
    }
    // Saving without alpha must keep the colours even of fully transparent pixels, and the loaded
    // bitmap must have no alpha channel.
    ASSERT_TRUE(Colourful(true)->Save(file, format, false));
    ExpectSamePixels(*BaseBitmap::Load(file), *Colourful(false));
  }
}

TEST(BaseBitmap, LoadsJpeg) {
  const auto bitmap = BaseBitmap::LoadFromMemory(FromHex(kJpeg));
  ASSERT_NE(bitmap, nullptr);
  EXPECT_EQ(bitmap->GetWidth(), 2);
  EXPECT_NEAR(bitmap->GetPixel(0, 0).g, 40, 2);
  EXPECT_NEAR(bitmap->GetPixel(1, 0).g, 200, 2);
}

TEST(BaseBitmap, RefusesBrokenFilesOfEveryKind) {
  const kavel::ScratchFolder folder;
  const std::string jpeg = FromHex(kJpeg);
  // Covers empty data, an unknown format, and a JPEG cut off early and just before its end; half
  // files and 9-byte stubs of the other formats follow.
  std::vector<std::string> files = {"", "BM no such format", jpeg.substr(0, 60),
                                    jpeg.substr(0, jpeg.size() - 8)};
  for (const ImageFormat format : {ImageFormat::kPng, ImageFormat::kTiff}) {
    ASSERT_TRUE(Colourful(true)->Save(folder.Path() / "whole", format));
    const std::string whole = kavel::ReadWholeFile(folder.Path() / "whole");
    files.push_back(whole.substr(0, whole.size() / 2));
    files.push_back(whole.substr(0, 9));
  }
  for (const std::string& bytes : files) {
    EXPECT_EQ(BaseBitmap::LoadFromMemory(bytes), nullptr) << bytes.size() << " bytes";
  }
  EXPECT_EQ(BaseBitmap::Load(folder.Path() / "missing"), nullptr);
  // A folder in place of a file must fail just like a missing one.
  EXPECT_EQ(BaseBitmap::Load(folder.Path()), nullptr);
}

TEST(BaseBitmap, AFailedSaveKeepsTheOldFile) {
  const kavel::ScratchFolder folder;
  const Filename file = folder.Write("picture", "old");
  // The write fails although the target exists, and the old content has to survive the attempt.
  MakeFail(Fault::kFileWrite);
  EXPECT_FALSE(Colourful(false)->Save(file, ImageFormat::kPng));
  EXPECT_EQ(kavel::ReadWholeFile(file), "old");
  // Here the parent folder does not exist.
  EXPECT_FALSE(Colourful(false)->Save(folder.Path() / "none/picture", ImageFormat::kPng));
}

TEST(BaseBitmap, AllocFailsForBadSizesOrWithoutMemory) {
  EXPECT_EQ(BaseBitmap::Alloc(0, 5), nullptr);
  EXPECT_EQ(BaseBitmap::Alloc(5, 8193), nullptr);
  MakeFail(Fault::kBitmap);
  EXPECT_EQ(BaseBitmap::Alloc(5, 5), nullptr);
  // The fault was used up by the call above, so the same size now succeeds.
  const auto bitmap = BaseBitmap::Alloc(5, 5);
  MakeFail(Fault::kAlphaChannel);
  EXPECT_FALSE(bitmap->AddAlpha());
  // Without an alpha channel every pixel counts as opaque, and the failed call must not change
  // that.
  EXPECT_EQ(bitmap->GetAlpha(1, 1), 255);
}

}  // namespace
}  // namespace host
