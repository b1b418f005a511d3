/*
 * Exercises the writing of a manifest beside a catalogue database: what its text holds, which
 * inputs are refused, and that a refusal leaves no new manifest behind. The tests share a fixture
 * that gives each of them its own scratch folder and an error string, and they tell the failures
 * apart by the text in that string. The last test follows the whole path, from a live writer
 * through the manifest to the verifier and the manifest reader.
 */
#include "engine/catalogue/storage/manifest_writer.h"

#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <thread>

#include "engine/catalogue/manifest.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/catalogue/storage/schema.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

class ManifestWriterTest : public testing::Test {
 protected:
  const ScratchFolder folder_;
  const std::filesystem::path database_ = folder_.Path() / "projectors.db";
  const std::filesystem::path manifest_ = folder_.Path() / "projectors.manifest";
  std::string error_;
};

TEST_F(ManifestWriterTest, DescribesTheFile) {
  folder_.Write("projectors.db", "abc");
  ASSERT_TRUE(WriteDatabaseManifest(database_, manifest_, "2024.1", true, &error_)) << error_;
  EXPECT_EQ(ReadWholeFile(manifest_),
            "version=2024.1\n"
            "sha256=ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad\n"
            "size_bytes=3\nencrypted=1\nschema=1.0\n");
}

TEST_F(ManifestWriterTest, RefusesAVersionThatWouldAddLines) {
  folder_.Write("projectors.db", "abc");
  // Written as it stands, this version would end its own line after "1" and add a second sha256
  // line to the manifest.
  EXPECT_FALSE(WriteDatabaseManifest(database_, manifest_, "1\nsha256=00", false, &error_));
  EXPECT_EQ(error_, "version must be a single line");
  EXPECT_FALSE(std::filesystem::exists(manifest_));
}

TEST_F(ManifestWriterTest, KeepsTheOldManifestWhenItCannotWriteANewOne) {
  folder_.Write("projectors.manifest", "old");
  const auto expect = [this](const std::filesystem::path& database,
                             const std::filesystem::path& manifest, const std::string& reason) {
    EXPECT_FALSE(WriteDatabaseManifest(database, manifest, "1", false, &error_));
    EXPECT_EQ(error_, reason);
    EXPECT_EQ(ReadWholeFile(manifest_), "old");
  };
  expect(database_, manifest_, "database file does not exist");
  // A folder exists but has no size to read, so it passes the first check and fails at the second.
  expect(folder_.Path(), manifest_, "unable to read database file size");
  folder_.Write("projectors.db", "abc");
  expect(database_, folder_.Path() / "nowhere" / "manifest", "unable to create manifest file");
}

TEST_F(ManifestWriterTest, DescribesNoFileThatChangesMeanwhile) {
  // Four mebibytes keep the hashing busy long enough for the other thread to append during it.
  folder_.Write("projectors.db", std::string(4 << 20, 'a'));
  std::atomic<bool> done = false;
  std::thread writer([&] {
    std::ofstream file(database_, std::ios::app);
    while (!done) file << 'b' << std::flush;
  });
  while (std::filesystem::file_size(database_) == 4 << 20) std::this_thread::yield();
  // A fatal assertion would return here with the thread still joinable, which terminates the
  // program, so the checks before the join are not fatal.
  EXPECT_FALSE(WriteDatabaseManifest(database_, manifest_, "1", false, &error_));
  EXPECT_EQ(error_, "unable to compute database sha256");
  done = true;
  writer.join();
}

TEST_F(ManifestWriterTest, WaitsForTheLogToEnd) {
  ASSERT_TRUE(CreateEmptyCatalogue(database_));
  ProjectorDatabaseWriter writer(database_);
  ASSERT_TRUE(writer.Open());
  ASSERT_TRUE(writer.UpsertBrand(1, "B"));
  EXPECT_FALSE(WriteUnencryptedManifest(database_, manifest_, "2", &error_));
  EXPECT_EQ(error_, "database has changes in its write-ahead log");
  EXPECT_FALSE(std::filesystem::exists(manifest_));

  // Closing the last connection brings the logged changes into the main file, after which its
  // bytes can be described.
  writer.Close();
  ASSERT_TRUE(WriteUnencryptedManifest(database_, manifest_, "2", &error_)) << error_;
  EXPECT_TRUE(VerifyDatabaseFile(manifest_, database_, &error_)) << error_;
  DatabaseManifest manifest;
  ASSERT_TRUE(ReadProjectorsManifest(manifest_, manifest));
  EXPECT_EQ(manifest.schema, kCatalogueSchema);
  EXPECT_FALSE(manifest.encrypted);
}

}  // namespace
}  // namespace kavel
