/*
 * Enciphers known texts into scratch files and checks that DecryptFileToMemory returns them
 * unchanged, or else fails with a fixed message and an emptied output.
 */
#include "engine/base/decipher.h"

#include <gtest/gtest.h>

#include "tests/support/cipher.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

TEST(Decipher, GivesBackPlainTextOfEveryLength) {
  const ScratchFolder folder;
  // The sizes lie on both sides of the 16-byte AES block and of 65536. A text of exactly 16 bytes
  // matters because its padding fills a further block.
  for (const std::size_t size : {0, 1, 15, 16, 17, 65535, 65536, 200000}) {
    std::string plain(size, 'a');
    for (std::size_t i = 0; i < size; i += 7) plain[i] = static_cast<char>(i);
    // The old content must be replaced even when the deciphered text is empty.
    std::string output = "old";
    std::string error;
    EXPECT_TRUE(
        DecryptFileToMemory(folder.Write("file", Enciphered(plain)), kTestKey, &output, &error))
        << size << error;
    EXPECT_TRUE(output == plain) << size;
  }
}

TEST(Decipher, SaysWhyItCannot) {
  const ScratchFolder folder;
  const std::string cipher = Enciphered(std::string(70000, 'p'));
  const auto whole = folder.Write("whole", cipher);
  // The cut leaves 65541 bytes, which is no multiple of 16, so the last block is incomplete.
  const auto cut = folder.Write("cut", cipher.substr(0, 65536 + 5));
  // This key has the right length, so it passes the length check and fails only while deciphering.
  const CipherKey wrong = {std::string(32, 'w'), kTestKey.iv};
  struct Case {
    std::filesystem::path path;
    CipherKey key;
    const char* error;
  };
  for (const Case& test : {
           Case{whole, {"short", kTestKey.iv}, "invalid AES-256-CBC key or IV length"},
           Case{whole, {kTestKey.key, "short"}, "invalid AES-256-CBC key or IV length"},
           Case{folder.Path() / "missing", kTestKey, "unable to open input file"},
           Case{whole, wrong, "AES decryption failed"},
           Case{cut, kTestKey, "AES decryption failed"},
           Case{folder.Write("empty", ""), kTestKey, "AES decryption failed"},
           Case{folder.Path(), kTestKey, "AES decryption failed"},
       }) {
    std::string output = "old";
    std::string error;
    EXPECT_FALSE(DecryptFileToMemory(test.path, test.key, &output, &error)) << test.path;
    EXPECT_EQ(error, test.error);
    // Text deciphered before the error was found must not remain in the output.
    EXPECT_EQ(output, "");
  }
  std::string error;
  EXPECT_FALSE(DecryptFileToMemory(whole, kTestKey, nullptr, &error));
  EXPECT_EQ(error, "output must not be null");
}

}  // namespace
}  // namespace kavel
