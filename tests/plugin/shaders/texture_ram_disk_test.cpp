/*
 * Checks the in-memory disk on which the plugin keeps textures: writing, replacing, deleting and
 * releasing them, and what happens when the host refuses. The disk is created by the first call
 * that needs it and again after a release or a failure. Faults are set just before the call that
 * should meet them.
 */
#include <cstdlib>
#include <iostream>

#include "host/system/console.h"
#include "host/system/faults.h"
#include "tests/plugin/shaders/shader_fixture.h"

namespace kavel {
namespace {

// The fixture's leak check also shows that ending the module releases the disk.
class TextureRamDiskTest : public ShaderTest {
 protected:
  TextureRamDiskTest() : ShaderTest(kTestPatternShader) {}

  static std::optional<host::String> Write(const char* name, host::Rgb8 colour = {}) {
    const auto bitmap = host::BaseBitmap::Alloc(1, 1);
    bitmap->SetPixel(0, 0, colour);
    return WriteRamDiskTexture(bitmap.get(), name, host::ImageFormat::kTiff);
  }

  // Exits with the number of console lines, after copying them to the error stream.
  [[noreturn]] static void FailTwiceAndExit(host::Fault first, host::Fault second) {
    host::ClearConsole();
    for (const host::Fault fault : {first, second}) {
      // Without the disk the next write has to create it again and so can meet a fault in that
      // step as well.
      ReleaseTextureRamDisk();
      host::MakeFail(fault);
      // A write that succeeds despite the fault ends with 100, which cannot be taken for the
      // expected count of one line.
      if (Write("gobo.tif")) std::_Exit(100);
    }
    for (const host::ConsoleLine& line : host::ConsoleLines()) std::cerr << line.text;
    // Leaves without running destructors, so the fixture's checks cannot change the exit code.
    std::_Exit(static_cast<int>(host::ConsoleLines().size()));
  }
};

TEST_F(TextureRamDiskTest, StoresReplacesAndDeletesTextures) {
  EXPECT_FALSE(RamDiskTextureExists("gobo.tif"));
  const std::optional<host::String> url = Write("gobo.tif");
  ASSERT_TRUE(url);
  // The same name keeps its address while the content changes, as the loaded pixel shows.
  EXPECT_EQ(Write("gobo.tif", {1, 2, 3}), url);
  EXPECT_EQ(host::BaseBitmap::Load(url->Utf8())->GetPixel(0, 0), (host::Rgb8{1, 2, 3}));
  EXPECT_TRUE(RamDiskTextureExists("gobo.tif"));
  DeleteRamDiskTexture("gobo.tif");
  EXPECT_FALSE(RamDiskTextureExists("gobo.tif"));

  ASSERT_TRUE(Write("gobo.tif"));
  ReleaseTextureRamDisk();
  EXPECT_FALSE(RamDiskTextureExists("gobo.tif"));
  EXPECT_TRUE(Write("gobo.tif"));
}

TEST_F(TextureRamDiskTest, CreatesTheDiskOnlyWhenNeededAndAgainAfterAFailure) {
  // The calls with an empty name or no bitmap must return before they touch the disk. If one of
  // them tried to create it, it would use up the fault, and the first request for an address would
  // succeed.
  host::MakeFail(host::Fault::kRamDiskInit);
  EXPECT_FALSE(RamDiskTextureExists(""));
  DeleteRamDiskTexture({});
  EXPECT_FALSE(WriteRamDiskTexture(nullptr, "gobo.png", host::ImageFormat::kPng));
  EXPECT_FALSE(RamDiskTextureUrl("gobo.png").IsOk()) << "the failure is still pending";
  EXPECT_TRUE(RamDiskTextureUrl("gobo.png").IsOk());
}

// The warning is given once per process, so each case needs its own.
TEST_F(TextureRamDiskTest, WarnsOnlyOfTheFirstFailure) {
  // In this style the child process starts the program afresh, so it does not inherit a warning
  // already given by the parent.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // Two different failures must leave one line. The second case swaps the order, to show that
  // either kind silences the other.
  EXPECT_EXIT(FailTwiceAndExit(host::Fault::kRamDisk, host::Fault::kImageSave),
              ::testing::ExitedWithCode(1), "\\[Projector\\] texture RAM disk unavailable: .+");
  EXPECT_EXIT(FailTwiceAndExit(host::Fault::kImageSave, host::Fault::kRamDisk),
              ::testing::ExitedWithCode(1), "\\[Projector\\] cannot write texture .+/gobo.tif");
}

}  // namespace
}  // namespace kavel
