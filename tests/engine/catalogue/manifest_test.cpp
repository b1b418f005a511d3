/*
 * Checks the reading of the key and value text that accompanies a database file, and the check of
 * that file against it. A key is searched for in the whole text, and its value runs to the end of
 * the line. Missing keys fail the read and leave the caller's record as it was, while odd values
 * are converted to something harmless such as 0 or false. Verification reads the manifest first,
 * then compares the size, then the digest.
 */
#include "engine/catalogue/manifest.h"

#include <gtest/gtest.h>

#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

TEST(Manifest, ReadsTheValueAfterTheFirstKey) {
  const ScratchFolder folder;
  const auto path = folder.Write("projectors.manifest",
                                 "\xEF\xBB\xBFold_version=2\r\nversion=3\r\nsha256= ABCdef \r\n"
                                 "size_bytes=123abc\nencrypted= True\nschema=1.10\n"
                                 "payload_hash=FF\npayload_bytes=abc");
  DatabaseManifest manifest;
  std::string error = "untouched";
  ASSERT_TRUE(ReadProjectorsManifest(path, manifest, &error));
  EXPECT_EQ(error, "untouched");
  // The search finds version= inside old_version=, so the earlier line supplies the value 2 and
  // not 3.
  EXPECT_EQ(manifest.version, "2");
  EXPECT_EQ(manifest.sha256, "abcdef");
  EXPECT_EQ(manifest.size_bytes, 123u);
  EXPECT_TRUE(manifest.encrypted);
  // Major and minor are separate integers, so 1.10 is minor ten and not one tenth.
  EXPECT_EQ(manifest.schema, (SchemaVersion{1, 10}));
  EXPECT_EQ(manifest.payload_hash, "ff");
  EXPECT_EQ(manifest.payload_bytes, 0u);
  // The caller passes the database path, and the manifest of the same base name beside it is read.
  EXPECT_EQ(InstalledDatabaseVersion(folder.Path() / "projectors.db"), "2");
}

TEST(Manifest, ConvertsValuesAsTheyCome) {
  struct Case {
    const char* value;
    bool encrypted;
    std::uint64_t number;
  };
  const ScratchFolder folder;
  // Only 1 and true, in any case, switch encryption on, so 01 does not. A number one above the
  // 64-bit maximum becomes 0 instead of being clamped. An empty value still counts as a present
  // key.
  for (const Case& test : {
           Case{"1", true, 1},
           Case{"TRUE", true, 0},
           Case{"0", false, 0},
           Case{"yes", false, 0},
           Case{"01", false, 1},
           Case{"", false, 0},
           Case{"+7", false, 7},
           Case{"18446744073709551615", false, UINT64_MAX},
           Case{"18446744073709551616", false, 0},
       }) {
    const std::string value = test.value;
    DatabaseManifest manifest;
    ASSERT_TRUE(ReadProjectorsManifest(
        folder.Write("manifest", "version=\nsha256=\nsize_bytes=" + value + "\nencrypted=" + value),
        manifest));
    EXPECT_EQ(manifest.encrypted, test.encrypted) << value;
    EXPECT_EQ(manifest.size_bytes, test.number) << value;
  }
}

TEST(Manifest, WithoutARequiredKeyLeavesTheRecordAlone) {
  const ScratchFolder folder;
  DatabaseManifest manifest;
  manifest.version = "old";
  std::string error;
  // A space before the equals sign or a key in capitals makes the key unknown, and the last text
  // lacks the encryption key.
  for (const char* text :
       {"", "version = 1.2.3\nsha256=a\nsize_bytes=1\nencrypted=0",
        "VERSION=1\nsha256=a\nsize_bytes=1\nencrypted=0", "version=1\nsha256=a\nsize_bytes=1"}) {
    EXPECT_FALSE(ReadProjectorsManifest(folder.Write("manifest", text), manifest, &error)) << text;
    EXPECT_EQ(error, "manifest is missing required keys");
  }
  for (const auto& path : {folder.Path() / "missing", folder.Path()}) {
    EXPECT_FALSE(ReadProjectorsManifest(path, manifest, &error));
    EXPECT_EQ(error, "unable to open manifest file");
  }
  EXPECT_EQ(manifest.version, "old");
}

TEST(Manifest, VerifiesSizeThenDigest) {
  const ScratchFolder folder;
  const std::string of_abc = "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD";
  // The error starts as a marker that success must leave alone, so one returned string tells both
  // outcome and reason.
  const auto verify = [&](const std::string& digest, const std::string& bytes) {
    const auto manifest =
        folder.Write("manifest", "version=1\nsize_bytes=3\nencrypted=0\nsha256=" + digest + "\n");
    std::string error = "verified";
    const bool verified = VerifyDatabaseFile(manifest, folder.Write("file", bytes), &error);
    EXPECT_EQ(verified, error == "verified");
    return error;
  };
  EXPECT_EQ(verify(of_abc, "abc"), "verified");
  EXPECT_EQ(verify(of_abc, "abd"), "database hash mismatch");
  // An empty digest is compared like another one and doesn't skip the check.
  EXPECT_EQ(verify("", "abc"), "database hash mismatch");
  // The digest differs here too, so this message proves that the size is compared first.
  EXPECT_EQ(verify(of_abc, "abcd"), "database size mismatch");
  std::string error;
  // The manifest and the file written by the last call above are still in the folder, so only the
  // named path is missing.
  EXPECT_FALSE(VerifyDatabaseFile(folder.Path() / "manifest", folder.Path() / "none", &error));
  EXPECT_EQ(error, "unable to read database file size");
  EXPECT_FALSE(VerifyDatabaseFile(folder.Path() / "none", folder.Path() / "file", &error));
  EXPECT_EQ(error, "unable to open manifest file");
}

}  // namespace
}  // namespace kavel
