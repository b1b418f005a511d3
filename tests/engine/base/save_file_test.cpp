#include "engine/base/save_file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <thread>

#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

mode_t Rights(const std::filesystem::path& path) {
  struct stat found = {};
  stat(path.c_str(), &found);
  return found.st_mode & 07777;
}

std::size_t FileCount(const ScratchFolder& folder) {
  return std::distance(std::filesystem::directory_iterator(folder.Path()), {});
}

TEST(SaveFile, ReplacesAFileWholeAndKeepsItsRights) {
  const ScratchFolder folder;
  const auto path = folder.Write("file", "a long old text");
  chmod(path.c_str(), 0640);
  EXPECT_TRUE(SaveFile(path, "new"));
  EXPECT_EQ(ReadWholeFile(path), "new");
  EXPECT_EQ(Rights(path), 0640u);
  EXPECT_EQ(FileCount(folder), 1u);
}

TEST(SaveFile, LeavesNothingBehindWhenItFails) {
  const ScratchFolder folder;
  folder.Write("file", "old");
  std::filesystem::create_directory(folder.Path() / "folder");
  EXPECT_FALSE(SaveFile(folder.Path() / "folder", "new"));
  EXPECT_FALSE(SaveFile(folder.Path() / "file" / "below", "new"));
  EXPECT_FALSE(SaveFile(folder.Path() / "nowhere" / "file", "new"));
  EXPECT_EQ(ReadWholeFile(folder.Path() / "file"), "old");
  EXPECT_EQ(FileCount(folder), 2u);
}

TEST(SaveFile, WritesThroughLinksButNotToAProtectedFile) {
  const ScratchFolder folder;
  std::filesystem::create_directory(folder.Path() / "below");
  const auto link = folder.Path() / "link";
  std::filesystem::create_symlink("below/next", link);
  std::filesystem::create_symlink("file", folder.Path() / "below" / "next");
  for (const char* text : {"new", "newer"}) {
    EXPECT_TRUE(SaveFile(link, text));
    EXPECT_EQ(ReadWholeFile(folder.Path() / "below" / "file"), text);
  }
  chmod(link.c_str(), 0444);
  EXPECT_FALSE(SaveFile(link, "lost"));
  EXPECT_EQ(ReadWholeFile(link), "newer");
  EXPECT_TRUE(std::filesystem::is_symlink(link));
  EXPECT_EQ(FileCount(folder), 2u);

  std::filesystem::create_symlink("itself", folder.Path() / "itself");
  EXPECT_FALSE(SaveFile(folder.Path() / "itself", "new"));
}

// The umask is process-wide, so changing it temporarily would race with other threads.
TEST(SaveFile, GivesNewFilesTheUsualRightsOnEveryThread) {
  const ScratchFolder folder;
  const mode_t usual = Rights(folder.Write("usual", ""));
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 8; ++thread) {
    threads.emplace_back([&, thread] {
      for (int i = 0; i < 200; ++i) {
        const auto path = folder.Path() / (std::to_string(thread) + "-" + std::to_string(i));
        EXPECT_TRUE(SaveFile(path, "x"));
        EXPECT_EQ(Rights(path), usual);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(Rights(folder.Write("later", "")), usual);
}

}  // namespace
}  // namespace kavel
