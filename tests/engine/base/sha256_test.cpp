/*
 * Compares Sha256FileHex with a fixed digest and with OpenSSL's result for the same bytes, and
 * expects an empty string for a missing file or a folder.
 */
#include "engine/base/sha256.h"

#include <gtest/gtest.h>
#include <openssl/evp.h>

#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

std::string OpenSslDigest(const std::string& bytes) {
  unsigned char digest[32];
  EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha256(), nullptr);
  std::string text;
  for (const unsigned char byte : digest) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

TEST(Sha256, DigestsFilesOfEveryLengthThatPadsDifferently) {
  const ScratchFolder folder;
  EXPECT_EQ(Sha256FileHex(folder.Write("abc", "abc")),
            "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  // SHA-256 appends at least 9 bytes of padding and length, so 55 bytes still fit in one 64-byte
  // block while 56 need a second.
  for (const std::size_t size : {0, 1, 55, 56, 63, 64, 65, 4095, 4096, 4097, 8192, 100000}) {
    std::string bytes(size, '\0');
    // Without i / 256 the pattern would repeat every 256 bytes, and mixed-up chunks could go
    // unnoticed.
    for (std::size_t i = 0; i < size; ++i) bytes[i] = static_cast<char>(i * 7 + i / 256);
    EXPECT_EQ(Sha256FileHex(folder.Write("file", bytes)), OpenSslDigest(bytes)) << size;
  }
}

TEST(Sha256, HasNoDigestOfWhatCannotBeRead) {
  const ScratchFolder folder;
  EXPECT_EQ(Sha256FileHex(folder.Path() / "missing"), "");
  EXPECT_EQ(Sha256FileHex(folder.Path()), "");
}

}  // namespace
}  // namespace kavel
