/*
 * Exercises SaveFile on real files in a scratch folder, covering both what it writes and what it
 * must leave untouched. Regular files are checked for content, rights and stray neighbours, which
 * is why the tests count directory entries after saving. Links have to be followed to their final
 * target, while pipes and open descriptors have to receive the text themselves instead of being
 * replaced.
 */
#include "engine/base/save_file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <thread>

#include "engine/base/file_descriptor.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// The mask keeps the permission, set-id and sticky bits and drops the file type. stat follows
// links, so a link reports the rights of its target.
mode_t Rights(const std::filesystem::path& path) {
  struct stat found = {};
  stat(path.c_str(), &found);
  return found.st_mode & 07777;
}

// Counts the direct entries only; a folder counts as one, whatever it holds.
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
  // The three targets fail for different reasons: the first is a folder, the second has a file as
  // its parent, and the third has no parent folder.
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
  // Relative targets start from the folder that holds the link, so the chain is link, below/next,
  // below/file. The last does not exist yet: the first save creates it and the second replaces it.
  std::filesystem::create_symlink("file", folder.Path() / "below" / "next");
  for (const char* text : {"new", "newer"}) {
    EXPECT_TRUE(SaveFile(link, text));
    EXPECT_EQ(ReadWholeFile(folder.Path() / "below" / "file"), text);
  }
  // chmod follows the links, so below/file becomes read-only.
  chmod(link.c_str(), 0444);
  EXPECT_FALSE(SaveFile(link, "lost"));
  EXPECT_EQ(ReadWholeFile(link), "newer");
  EXPECT_TRUE(std::filesystem::is_symlink(link));
  EXPECT_EQ(FileCount(folder), 2u);

  std::filesystem::create_symlink("itself", folder.Path() / "itself");
  EXPECT_FALSE(SaveFile(folder.Path() / "itself", "new"));
}

TEST(SaveFile, WritesIntoAPipeOrAnOpenOutputInPlaceOfReplacingIt) {
  const ScratchFolder folder;
  const auto pipe = folder.Path() / "pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  // The reader must exist first, since opening a pipe for writing normally waits for one.
  // O_NONBLOCK lets this open return without a writer.
  const FileDescriptor reader(pipe, O_RDONLY | O_NONBLOCK);
  EXPECT_TRUE(SaveFile(pipe, "text"));
  EXPECT_TRUE(std::filesystem::is_fifo(pipe));
  std::string received(8, 0);
  // A failed read returns -1, which is clamped to 0 before it is used as a size.
  received.resize(std::max<ssize_t>(read(reader.Number(), received.data(), received.size()), 0));
  EXPECT_EQ(received, "text");

  // As "/dev/stdout" is when the shell sends it to a file.
  const auto log = folder.Write("log", "");
  const FileDescriptor output(log, O_WRONLY);
  const auto print = [&](const std::string& text) {
    return write(output.Number(), text.data(), text.size()) == std::ssize(text);
  };
  EXPECT_TRUE(print("before, "));
  std::filesystem::create_symlink("/dev/fd/" + std::to_string(output.Number()),
                                  folder.Path() / "output");
  // The text has to land at the descriptor's current position, after the 8 bytes of "before, ".
  // Writing from the start of the file would overwrite them.
  EXPECT_TRUE(SaveFile(folder.Path() / "output", "saved"));
  EXPECT_TRUE(print(", after"));
  EXPECT_EQ(ReadWholeFile(log), "before, saved, after");
}

// The umask is process-wide, so changing it temporarily would race with other threads.
TEST(SaveFile, GivesNewFilesTheUsualRightsOnEveryThread) {
  const ScratchFolder folder;
  // A file made by the helper before the threads start shows which rights the current umask gives.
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
  // The umask must still be the same once all threads are done.
  EXPECT_EQ(Rights(folder.Write("later", "")), usual);
}

}  // namespace
}  // namespace kavel
