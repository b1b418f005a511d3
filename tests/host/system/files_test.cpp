/*
 * Checks that WriteFile writes into a pipe or an open descriptor and does not replace it with a
 * new file.
 */
#include "host/system/files.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include "tests/support/scratch_folder.h"

namespace host {
namespace {

TEST(Files, WhatIsNoFileIsWrittenIntoAndStays) {
  const kavel::ScratchFolder folder;
  const auto pipe = folder.Path() / "pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  // Opened before the write, since opening a pipe for writing blocks without a reader. O_NONBLOCK
  // lets this side open without a writer.
  const int reader = open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
  EXPECT_TRUE(WriteFile(pipe, "text"));
  EXPECT_TRUE(std::filesystem::is_fifo(pipe));
  char received[8] = {};
  // Reading at most 7 of the 8 zeroed bytes keeps the text terminated.
  EXPECT_EQ(read(reader, received, 7), 4);
  EXPECT_STREQ(received, "text");
  close(reader);

  // As "/dev/stdout" is when the shell appends it to a file.
  const auto log = folder.Write("log", "before, ");
  const int output = open(log.c_str(), O_WRONLY | O_APPEND);
  EXPECT_TRUE(WriteFile("/dev/fd/" + std::to_string(output), "saved"));
  close(output);
  EXPECT_EQ(kavel::ReadWholeFile(log), "before, saved");
}

}  // namespace
}  // namespace host
