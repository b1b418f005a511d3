#include "plugin/base/icons.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "plugin/base/drawn_icons.h"
#include "plugin/base/root_path.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr int kIconCount = 14;

class IconsTest : public testing::Test {
 protected:
  IconsTest() { std::filesystem::create_directories(folder_.Path() / "res/icons"); }
  ~IconsTest() override { SetPluginRootPath({}); }

  ScratchFolder folder_;
};

TEST_F(IconsTest, EveryIconHasItsFileInTheSourceTree) {
  SetPluginRootPath(folder_.Path() / "nowhere");
  for (int i = 0; i < kIconCount; ++i) {
    const auto icon = LoadCommandIcon(static_cast<CommandIcon>(i));
    if (i == 3) {
      EXPECT_EQ(icon, nullptr);
      continue;
    }
    ASSERT_NE(icon, nullptr) << i;
    EXPECT_EQ(icon->GetWidth(), 64) << i;
    EXPECT_TRUE(icon->HasAlpha()) << i;
  }
}

TEST_F(IconsTest, AreAlsoFoundInTheFolderOfTheModules) {
  SetPluginRootPath(folder_.Path() / "nowhere");
  const std::string picture = ReadWholeFile(IconsDirectory() / "banking.png");
  SetPluginRootPath(folder_.Path());
  EXPECT_EQ(LoadPluginIcon("banking.png"), nullptr);
  std::filesystem::create_directories(folder_.Path() / "modules/icons");
  folder_.Write("modules/icons/banking.png", picture);
  EXPECT_NE(LoadPluginIcon("banking.png"), nullptr);
}

TEST_F(IconsTest, AreDrawnWithoutAReadableFile) {
  SetPluginRootPath(folder_.Path());
  folder_.Write("res/icons/ic_search.png", "no picture");
  const auto search = LoadCommandIcon(CommandIcon::kSearch);
  ASSERT_NE(search, nullptr);
  EXPECT_EQ(search->GetWidth(), 32);
  EXPECT_EQ(search->GetAlpha(13, 13), 0);  // inside the magnifying glass
  EXPECT_EQ(search->GetPixel(5, 13), (host::Rgb8{127, 134, 200}));
  EXPECT_EQ(search->GetAlpha(5, 13), 255);

  EXPECT_EQ(LoadCommandIcon(CommandIcon::kReport), nullptr);
  EXPECT_EQ(LoadCommandIcon(CommandIcon::kStack), nullptr);
}

TEST_F(IconsTest, DrawingsKeepTheirColoursAtThinPlaces) {
  const auto generator = DrawCommandIcon(CommandIcon::kGenerator);
  // Inside the beam: its own colour at its own opacity.
  EXPECT_EQ(generator->GetPixel(28, 18), (host::Rgb8{240, 208, 139}));
  EXPECT_EQ(generator->GetAlpha(28, 18), 170);
  for (const CommandIcon icon :
       {CommandIcon::kCatalog, CommandIcon::kDatabaseUpdate, CommandIcon::kConfigure,
        CommandIcon::kManager, CommandIcon::kSonde, CommandIcon::kLuxMeter}) {
    const auto drawn = DrawCommandIcon(icon);
    ASSERT_NE(drawn, nullptr);
    EXPECT_EQ(drawn->GetAlpha(0, 0), 0);
  }
}

TEST_F(IconsTest, ApplicationIconIsTheNearestInSize) {
  struct Case {
    bool dark;
    int wanted;
    int size;
  };
  for (const Case& c :
       {Case{true, 20, 16}, {false, 28, 24}, {true, 100, 64}, {true, 40, 32}, {false, -5, 16}}) {
    const host::BaseBitmap* icon = LoadAppIcon(c.dark, c.wanted);
    ASSERT_NE(icon, nullptr) << c.wanted;
    EXPECT_EQ(icon->GetWidth(), c.size) << c.wanted;
    EXPECT_EQ(LoadAppIcon(c.dark, c.size), icon) << c.wanted;
  }
  // A missing file is not retried during the run.
  SetPluginRootPath(folder_.Path());
  EXPECT_EQ(LoadAppIcon(false, 48), nullptr);
  SetPluginRootPath({});
  EXPECT_EQ(LoadAppIcon(false, 48), nullptr);
  EXPECT_NE(LoadAppIcon(true, 48), nullptr);
}

}  // namespace
}  // namespace kavel
