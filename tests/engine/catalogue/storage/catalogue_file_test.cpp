/*
 * Checks how a catalogue file becomes an SQLite connection, whether it is stored as a plain
 * database, as AES ciphertext, or as a packed container inside the ciphertext. A test builds a
 * scratch database, stores its bytes in one of these forms and reads the brand back through
 * Opened, where a failed opening yields its error text instead. TestDeployment holds the key
 * settings, so what was written there before an opening decides its outcome.
 */
#include "engine/catalogue/storage/catalogue_file.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <future>

#include "engine/catalogue/storage/sqlite_statement.h"
#include "tests/engine/catalogue/packed.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/cipher.h"

namespace kavel {
namespace {

std::string Brand(const DatabaseHandle& database) {
  // A query that fails and a table without rows both end as an empty string, because Step is false
  // in either case.
  SqliteStatement statement(database.get(), "SELECT Label FROM Brands");
  return statement.Step() ? statement.Text(0) : "";
}

// Opens the file and returns its brand, or the error.
std::string Opened(const std::filesystem::path& path) {
  std::string error;
  const DatabaseHandle database = OpenDatabaseHandle(path, &error);
  return database ? Brand(database) : error;
}

TEST(CatalogueFile, OpensEveryStorageForm) {
  const TestDeployment deployment;
  const ScratchCatalogue file(OneBrand("plain"));
  const auto enciphered = file.Write("enciphered", Enciphered(file.Bytes()));
  const auto packed = file.Write("packed", Enciphered(Packed(file.Bytes())));
  EXPECT_EQ(Opened(file.Path()), "plain");
  EXPECT_EQ(Opened(enciphered), "no catalogue key is configured");
  deployment.SetKey();
  EXPECT_EQ(Opened(enciphered), "plain");
  EXPECT_EQ(Opened(packed), "plain");

  const DatabaseHandle database = OpenDatabaseHandle(packed);
  SqliteStatement change(database.get(), "DELETE FROM Brands");
  EXPECT_FALSE(change.Step());
  EXPECT_EQ(change.Code(), SQLITE_READONLY);
}

TEST(CatalogueFile, SaysWhyItCannotBeOpened) {
  const TestDeployment deployment;
  deployment.SetKey();
  const ScratchCatalogue file(OneBrand("plain"));
  const std::string cipher = Enciphered(file.Bytes());
  // The container declares one byte less than it holds, so inflating runs out of room and ends in
  // a buffer error.
  const std::string lying = Packed(file.Bytes(), file.Bytes().size() - 1);
  struct Case {
    std::string bytes;
    const char* error;
  };
  for (const Case& test : {
           // Losing one byte leaves a length that is no multiple of the 16-byte AES block. The
           // 32-byte key of the next case has the right length, so it gets as far as decryption.
           Case{cipher.substr(0, cipher.size() - 1), "AES decryption failed"},
           Case{Enciphered(file.Bytes(), {std::string(32, 'w'), kTestKey.iv}),
                "AES decryption failed"},
           Case{Enciphered(lying), "cannot inflate the database container: buf error"},
           Case{Enciphered(""), "the catalogue is empty"},
       }) {
    // Each case overwrites the same path, so a result remembered from the case before would show
    // up as a wrong error.
    EXPECT_EQ(Opened(file.Write("enciphered", test.bytes)), test.error);
  }
  EXPECT_EQ(Opened(file.Folder() / "missing"), "unable to open input file");

  // A key of the wrong length, a key that is not hex, and a file that is not JSON.
  const auto path = file.Write("good", cipher);
  // "00" is valid hex for one byte, so it reaches the length check. The settings in the loop below
  // stop earlier and count as no key at all.
  deployment.Write(R"({"catalogue_key": "00", "catalogue_iv": "00"})");
  EXPECT_EQ(Opened(path), "invalid AES-256-CBC key or IV length");
  for (const char* json : {R"({"catalogue_key": "0x", "catalogue_iv": "00"})",
                           R"({"catalogue_key": "000", "catalogue_iv": "00"})",
                           R"({"catalogue_iv": "00"})", "[]", "{"}) {
    deployment.Write(json);
    EXPECT_EQ(Opened(path), "no catalogue key is configured") << json;
  }
  deployment.SetKey();
  EXPECT_EQ(Opened(path), "plain");
}

TEST(CatalogueFile, DeciphersAFileOnce) {
  const TestDeployment deployment;
  deployment.SetKey();
  ScratchCatalogue file(OneBrand("old"));
  const auto path = file.Write("enciphered", Enciphered(file.Bytes()));

  std::vector<std::future<DatabaseHandle>> openings;
  for (int i = 0; i < 8; ++i) {
    openings.push_back(std::async(std::launch::async, [&] { return OpenDatabaseHandle(path); }));
  }
  const DatabaseHandle first = OpenDatabaseHandle(path);
  for (auto& opening : openings) {
    // The handle's deleter holds the decrypted image, so equal pointers prove that all nine
    // openings share one decryption.
    EXPECT_EQ(opening.get().get_deleter().image, first.get_deleter().image);
  }
  // With the key gone, the file can still be opened because its decrypted contents are reused.
  deployment.Write("{}");
  EXPECT_EQ(Opened(path), "old");

  // A changed file is decrypted again; existing connections keep reading the old contents.
  deployment.SetKey();
  // The extra table needs a page of its own, so the file changes in size as well as in content.
  file.Run("UPDATE Brands SET Label = 'new'; CREATE TABLE more (a);");
  file.Write("enciphered", Enciphered(file.Bytes()));
  EXPECT_EQ(Opened(path), "new");
  EXPECT_EQ(Brand(first), "old");
}

TEST(CatalogueFile, LetsNoViewStandInForATable) {
  // The recursion has no limit, yet its first row would be available at once. The empty result
  // therefore means that the view was not read.
  const ScratchCatalogue file(
      "CREATE VIEW Brands AS WITH RECURSIVE r(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM r)"
      " SELECT i AS IdBrand, 'endless' AS Label FROM r");
  EXPECT_EQ(Opened(file.Path()), "");
}

// A file left in WAL mode by a killed writer, read without write access to its folder.
TEST(CatalogueFile, OpensWithoutTheLogThatItAsksFor) {
  const ScratchCatalogue file(OneBrand("left"));
  std::string bytes = file.Bytes();
  // Bytes 18 and 19 of the header are the write and read format numbers; 2 in both declares WAL
  // mode.
  bytes.replace(18, 2, "\2\2");
  const auto path = file.Write("left.db", bytes);
  std::filesystem::permissions(file.Folder(), std::filesystem::perms(0555));
  // "none" stands for no log file at all. The others are an empty log and one as long as a WAL
  // header but without its magic number.
  const std::string empty_logs[] = {"none", "", std::string(32, 'x')};
  for (const std::string& log : empty_logs) {
    if (log != "none") file.Write("left.db-wal", log);
    // Permission bits do not bind root, and a process that gives up root cannot take it back, so
    // the reading happens in a child.
    const pid_t reader = fork();
    if (reader == 0) {
      const bool is_other = getuid() != 0 || setuid(65534) == 0;
      // _exit skips the destructors and test reporting that belong to the parent; the exit code
      // alone carries the result.
      _exit(is_other && Opened(path) == "left" ? 0 : 1);
    }
    int status = -1;
    waitpid(reader, &status, 0);
    EXPECT_EQ(status, 0) << log.size();
  }
  std::filesystem::permissions(file.Folder(), std::filesystem::perms(0755));
}

TEST(CatalogueFile, KnowsAPlainFileByItsHeader) {
  const ScratchFolder folder;
  // The explicit length keeps the closing NUL, which is the sixteenth byte of the header.
  const std::string header("SQLite format 3\0", 16);
  EXPECT_TRUE(HasSQLiteHeader(folder.Write("a", header)));
  EXPECT_FALSE(HasSQLiteHeader(folder.Write("b", header.substr(0, 15))));
  EXPECT_FALSE(HasSQLiteHeader(folder.Write("c", "SQLite format 3 and more")));
  EXPECT_FALSE(HasSQLiteHeader(folder.Path()));
}

}  // namespace
}  // namespace kavel
