/*
 * Checks that a RAM disk stores bitmaps under URLs that work like file names for Save and Load.
 * Init yields the root, Append names an entry below it, and the entries last as long as the disk
 * object.
 */
#include "host/system/ram_disk.h"

#include <gtest/gtest.h>

#include "host/pictures/bitmap.h"

namespace host {
namespace {

TEST(RamDisk, KeepsBitmapsUntilTheyAreDeletedOrTheDiskIsReleased) {
  std::shared_ptr<RamDisk> disk = RamDisk::Create().GetValue();
  const std::shared_ptr<RamDisk> other = RamDisk::Create().GetValue();
  const Url root = disk->Init().GetValue();
  const Url url = root.Append("card.png").GetValue();
  EXPECT_EQ(root.Detect(), EntryKind::kDirectory);
  EXPECT_EQ(url.Detect(), EntryKind::kMissing);

  const auto bitmap = BaseBitmap::Alloc(2, 1);
  bitmap->SetPixel(1, 0, {1, 2, 3});
  ASSERT_TRUE(bitmap->Save(url.ToFilename(), ImageFormat::kPng));
  EXPECT_EQ(url.Detect(), EntryKind::kFile);
  EXPECT_EQ(BaseBitmap::Load(url.GetText().Utf8())->GetPixel(1, 0), (Rgb8{1, 2, 3}));
  // The same name on another disk is a different entry.
  EXPECT_EQ(other->Init().GetValue().Append("card.png").GetValue().Detect(), EntryKind::kMissing);

  EXPECT_TRUE(url.Delete());
  // The entry is already gone, so a second delete reports failure.
  EXPECT_FALSE(url.Delete());
  ASSERT_TRUE(bitmap->Save(url.ToFilename(), ImageFormat::kTiff));
  // Drops the test's owner of the disk. The URL outlives it, and loading or saving through it
  // fails without a crash.
  disk.reset();
  EXPECT_EQ(BaseBitmap::Load(url.ToFilename()), nullptr);
  EXPECT_FALSE(bitmap->Save(url.ToFilename(), ImageFormat::kPng));
}

TEST(RamDisk, AppendsOnlyPlainNamesToARoot) {
  const std::shared_ptr<RamDisk> disk = RamDisk::Create().GetValue();
  const Url root = disk->Init().GetValue();
  EXPECT_FALSE(root.Append("").IsOk());
  EXPECT_FALSE(root.Append("../card.png").IsOk());
  // Entries cannot act as directories, so names go one level deep.
  EXPECT_FALSE(root.Append("a").GetValue().Append("b").IsOk());
  EXPECT_FALSE(Url().Append("a").IsOk());
}

}  // namespace
}  // namespace host
