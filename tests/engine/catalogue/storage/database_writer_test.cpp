/*
 * Tests writing to a catalogue: how unknown values are stored, which rows are refused, and what
 * survives closing, concurrent reading and a killed process. WriterTest provides a fresh catalogue
 * with an open writer, and results are read back with SQL through the scratch file instead of
 * through that writer. The concurrency tests add a brand and a lens in one transaction, so unequal
 * counts reveal a partial commit. Closing matters as much as writing: it must fold the log into
 * the database and leave one file.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <thread>

#include "engine/catalogue/storage/database_writer.h"
#include "engine/catalogue/storage/schema.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

template <class Row>
Row Labelled(const std::string& label) {
  Row row;
  row.Label = label;
  return row;
}

RelationRow Relation(std::int32_t projector, std::int32_t lens, double ratio) {
  RelationRow row;
  row.IdProjector = projector;
  row.IdLens = lens;
  row.CommercialRatioMin = ratio;
  return row;
}

class WriterTest : public testing::Test {
 protected:
  WriterTest() {
    // The tables must exist before the writer opens the file. EXPECT is used because the ASSERT
    // macros return from their function, which a constructor does not allow.
    EXPECT_TRUE(CreateEmptyCatalogue(path_, &error_) && writer_.Open(&error_)) << error_;
  }

  std::string Rows(const std::string& query) const { return file_.Rows(query); }

  // The order of these members matters: path_ is taken from file_ and writer_ from path_.
  // Destruction runs the other way, so the writer goes before its file.
  const ScratchCatalogue file_;
  const std::filesystem::path path_ = file_.Path();
  std::string error_;
  ProjectorDatabaseWriter writer_{path_};
};

TEST_F(WriterTest, UnknownFieldsBecomeNull) {
  ProjectorRow row;
  row.IdBrand = 3;
  row.ContrastRatio = 0;
  // Ids held as text are read up to the first character that is no digit, after leading spaces: "
  // 7 old" gives 7, while "x7" has no leading number and gives NULL.
  row.IdLampType = " 7 old";
  row.IdChipTechnology = "x7";
  row.HasQuadPixelDrive = true;
  const std::int32_t id = writer_.InsertProjector(row, &error_);
  ASSERT_EQ(id, 1) << error_;
  // Rows joins columns with a bar and writes NULL out, so an empty label and a missing one look
  // different. A contrast of 0 is stored as a value here, whereas the untouched weight is NULL.
  EXPECT_EQ(Rows("SELECT IdBrand, Label, Ref, Model3DName, IdPbrMaterial, ContrastRatio, Weight,"
                 " IdLampType, IdChipTechnology, HasQuadPixelDrive, Width, IdSerie"
                 " FROM Projectors"),
            "3|||NULL|NULL|0|NULL|7|NULL|1|0.0|NULL");
  row.ContrastRatio = -1;
  row.Weight = 0;
  row.IdChipTechnology = "+12";
  // This number does not fit into 32 bits and becomes NULL instead of being cut to some other id.
  row.IdLampType = "99999999999";
  ASSERT_TRUE(writer_.UpdateProjector(id, row));
  EXPECT_EQ(Rows("SELECT ContrastRatio, Weight, IdChipTechnology, IdLampType FROM Projectors"),
            "NULL|0.0|12|NULL");

  LensRow lens = Labelled<LensRow>("L");
  lens.Weight = -0.5;
  EXPECT_EQ(writer_.InsertLens(lens), 1);
  EXPECT_EQ(Rows("SELECT * FROM Lenses"), "1|NULL|L|NULL|NULL|NULL|NULL|NULL|0.0|0.0");
  RelationRow relation = Relation(1, 1, 0);
  relation.LuminosityLossT = 0;
  // An offset may be negative, so -0.5 is kept here although a weight of -0.5 became NULL. Only
  // NAN marks an unknown centre.
  relation.CenterLensX = -0.5;
  relation.CenterLensY = NAN;
  EXPECT_TRUE(writer_.UpsertRelation(relation));
  EXPECT_EQ(Rows("SELECT FormulaRatioLWL, LuminosityLossW, LuminosityLossT, CenterLensX,"
                 " CenterLensY FROM Relations"),
            "|NULL|0.0|-0.5|NULL");
}

TEST_F(WriterTest, ValuesAreBoundNotWrittenIntoTheStatement) {
  const std::string label = "x'); DROP TABLE Brands; --";
  EXPECT_EQ(writer_.InsertBrand(label), 1);
  EXPECT_EQ(Rows("SELECT Label FROM Brands"), label);
  EXPECT_EQ(writer_.GetOrCreateLookupRow("LampType", label), 1);
  EXPECT_EQ(Rows("SELECT Label FROM LampType"), label);
  // A table name cannot be bound as a parameter, so it has to match a known lookup table before it
  // goes into a statement.
  EXPECT_EQ(writer_.GetOrCreateLookupRow("LampType (Label) VALUES ('x'); --", "y", &error_), -1);
}

TEST_F(WriterTest, ChangingARowKeepsWhatHangsOnIt) {
  ASSERT_TRUE(writer_.UpsertRelation(Relation(1, 2, 1.5), &error_)) << error_;
  ASSERT_TRUE(writer_.UpsertAccessory(7, Labelled<AccessoryRow>("Frame"), &error_)) << error_;
  ASSERT_TRUE(writer_.UpsertAccessoryFrame(
      {.IdAccessory = 7, .IdFrameType = 1, .StackMaxTableMount = -7, .StackHeight = 0.5}, &error_))
      << error_;
  ASSERT_TRUE(writer_.UpsertRelationAccessoryConflict({1, 2, 7, 2}, &error_)) << error_;
  ASSERT_TRUE(writer_.UpsertBrand(4, "Old"));

  // These rows must be changed in place. Deleting and inserting them again would also remove the
  // frame and the conflict that refer to accessory 7, as the deletion at the end shows.
  EXPECT_TRUE(writer_.UpsertAccessory(7, Labelled<AccessoryRow>("Better frame")));
  EXPECT_TRUE(writer_.UpsertRelation(Relation(1, 2, 2)));
  EXPECT_TRUE(writer_.UpsertBrand(4, "New"));
  EXPECT_EQ(Rows("SELECT Label FROM Accessories UNION ALL SELECT Label FROM Brands"),
            "Better frame;New");
  EXPECT_EQ(Rows("SELECT CommercialRatioMin FROM Relations"), "2.0");
  // The mount limit of -7 was stored as NULL, just like the one that was not set.
  EXPECT_EQ(Rows("SELECT * FROM AccessoryFrame"), "7|1|NULL|NULL|0.5");
  EXPECT_EQ(Rows("SELECT * FROM RelationAccessoryConflict"), "1|2|7|2");

  EXPECT_TRUE(writer_.DeleteAccessory(7));
  EXPECT_EQ(Rows("SELECT IdAccessory FROM AccessoryFrame UNION ALL"
                 " SELECT IdAccessory FROM RelationAccessoryConflict"),
            "");
}

TEST_F(WriterTest, RefusesWhatTheTablesCannotHold) {
  // The reason is compared inside the body, after the call in the first argument has run and
  // filled error_.
  const auto expect = [this](bool done, const std::string& reason) {
    EXPECT_FALSE(done);
    EXPECT_EQ(error_, reason);
  };
  ProjectorRow stray;
  // No Series row has the id 5, so the foreign key rejects the projector and the table stays
  // empty.
  stray.IdSerie = 5;
  expect(writer_.InsertProjector(stray, &error_) != -1, "FOREIGN KEY constraint failed");
  EXPECT_EQ(Rows("SELECT COUNT(*) FROM Projectors"), "0");
  expect(writer_.UpsertAccessoryFrame({.IdFrameType = 0}, &error_),
         "IdFrameType must name a FrameType row, got 0");
  // Both limits are wrong here, and the table mount is the one reported because it is checked
  // first.
  expect(writer_.UpsertAccessoryFrame(
             {.IdFrameType = 1, .StackMaxTableMount = 0, .StackMaxCeilingMount = 0}, &error_),
         "StackMaxTableMount must be at least 1, or -1 when unknown, got 0");
  expect(writer_.UpsertAccessoryFrame({.IdFrameType = 1, .StackMaxCeilingMount = 0}, &error_),
         "StackMaxCeilingMount must be at least 1, or -1 when unknown, got 0");
  expect(writer_.UpsertRelationAccessoryConflict({.ConflictType = 3}, &error_),
         "ConflictType must be 1 (shadow) or 2 (body), got 3");
  expect(writer_.GetOrCreateLookupRow("Brands", "B", &error_) != -1, "not a lookup table: Brands");
  expect(writer_.GetOrCreateLookupRow("LampType", "", &error_) != -1, "a lookup row needs a Label");
  expect(writer_.Exec("DROP TABLE Missing;", &error_), "no such table: Missing");

  // Changing or deleting a row that does not exist counts as success, and success leaves the error
  // text as it was.
  error_ = "untouched";
  EXPECT_TRUE(writer_.UpdateBrand(99, "Nobody", &error_));
  EXPECT_TRUE(writer_.DeleteLens(99, &error_));
  EXPECT_EQ(error_, "untouched");
}

TEST_F(WriterTest, LookupRowsAreMadeOnce) {
  const std::int32_t id = writer_.GetOrCreateLookupRow("AccessoryType", "Cap");
  EXPECT_GT(id, 0);
  EXPECT_EQ(writer_.GetOrCreateLookupRow("AccessoryType", "Cap"), id);
  EXPECT_EQ(Rows("SELECT COUNT(*) FROM AccessoryType"), "1");
  EXPECT_EQ(writer_.GetOrCreateLookupRow("AccessoryType", "Mount"), id + 1);
  // This row comes with the empty catalogue, so its existing id 2 is returned and nothing is
  // added.
  EXPECT_EQ(writer_.GetOrCreateLookupRow("FrameType", "Half frame"), 2);

  // Renaming the id column makes the query itself fail, which must give -1 and the message from
  // SQLite.
  ASSERT_TRUE(writer_.Exec("ALTER TABLE LampType RENAME COLUMN IdLampType TO Id"));
  EXPECT_EQ(writer_.GetOrCreateLookupRow("LampType", "Laser", &error_), -1);
  EXPECT_EQ(error_, "no such column: IdLampType");
}

TEST_F(WriterTest, AClosedWriterSaysSo) {
  ProjectorDatabaseWriter closed(path_);
  // Starting a transaction on a writer that was never opened gives a different text from the row
  // methods, which say that the database is not open.
  EXPECT_FALSE(closed.BeginTransaction(&error_));
  EXPECT_EQ(error_, "unknown error");
  EXPECT_EQ(closed.InsertBrand("B", &error_), -1);
  EXPECT_EQ(error_, "database not open");
  EXPECT_FALSE(closed.UpsertAccessoryFrame({}, &error_));
  EXPECT_EQ(error_, "database not open");

  // SQLite creates a missing file but not a missing folder. After the failed opening the writer
  // behaves like one that was never opened.
  ProjectorDatabaseWriter nowhere(file_.Folder() / "nowhere" / "catalogue.db");
  EXPECT_FALSE(nowhere.Open(&error_));
  EXPECT_EQ(error_, "unable to open database file");
  EXPECT_EQ(nowhere.InsertBrand("B", &error_), -1);
  EXPECT_EQ(error_, "database not open");
}

TEST_F(WriterTest, ClosingDropsAnOpenTransactionAndLeavesOneWholeFile) {
  // Outside a transaction an insert commits by itself, so this brand survives the Close that
  // discards the next one.
  writer_.InsertBrand("Kept");
  ASSERT_TRUE(writer_.BeginTransaction());
  writer_.InsertBrand("Dropped");
  writer_.Close();
  EXPECT_FALSE(std::filesystem::exists(path_.string() + "-wal"));

  // A file in WAL mode cannot be opened from memory.
  std::string image = ReadWholeFile(path_);
  // Format numbers of 1 at offsets 18 and 19 mean that the file no longer asks for a log.
  EXPECT_EQ(image.substr(18, 2), "\1\1");
  sqlite3* database = nullptr;
  ASSERT_EQ(sqlite3_open(":memory:", &database), SQLITE_OK);
  auto* bytes = reinterpret_cast<unsigned char*>(image.data());
  // SQLite uses the string's own memory and does not take ownership, so the image must stay alive
  // and unchanged until the connection is closed.
  sqlite3_deserialize(database, "main", bytes, image.size(), image.size(),
                      SQLITE_DESERIALIZE_READONLY);
  EXPECT_EQ(sqlite3_exec(database, "SELECT * FROM Brands", nullptr, nullptr, nullptr), SQLITE_OK);
  sqlite3_close(database);
  EXPECT_EQ(Rows("SELECT Label FROM Brands"), "Kept");
}

TEST_F(WriterTest, ClosingWaitsForReaders) {
  sqlite3* reader = nullptr;
  ASSERT_EQ(sqlite3_open_v2(path_.c_str(), &reader, SQLITE_OPEN_READONLY, nullptr), SQLITE_OK);
  // BEGIN alone takes no lock; the SELECT is what starts the read transaction.
  ASSERT_EQ(sqlite3_exec(reader, "BEGIN; SELECT * FROM Brands;", nullptr, nullptr, nullptr),
            SQLITE_OK);
  writer_.InsertBrand("New");
  // The reader leaves about 200 ms later, while Close is likely to be waiting. A Close that gave
  // up at once would leave the log and the WAL format numbers behind.
  std::thread leaves([reader] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    sqlite3_close(reader);
  });
  writer_.Close();
  leaves.join();
  EXPECT_FALSE(std::filesystem::exists(path_.string() + "-wal"));
  EXPECT_EQ(ReadWholeFile(path_).substr(18, 2), "\1\1");
}

// Each transaction adds a brand and a lens, so that a partial commit is detectable.
bool AddPair(ProjectorDatabaseWriter& writer) {
  // The first step that fails ends the chain before Commit, so the transaction is then left open
  // for the caller.
  return writer.BeginTransaction() && writer.InsertBrand("B") > 0 &&
         writer.InsertLens(Labelled<LensRow>("L")) > 0 && writer.Commit();
}
constexpr const char* kPairs =
    "SELECT (SELECT COUNT(*) FROM Brands), (SELECT COUNT(*) FROM Lenses)";

TEST_F(WriterTest, ReadersSeeWholeTransactionsAndLoseNone) {
  std::atomic<bool> done = false;
  std::vector<std::thread> readers;
  for (int i = 0; i < 4; ++i) {
    readers.emplace_back([&] {
      while (!done) {
        const std::string pairs = Rows(kPairs);
        const std::size_t bar = pairs.find('|');
        ASSERT_NE(bar, std::string::npos) << pairs;
        // One SELECT reads both counts from a single snapshot, such as "7|7", so they can differ
        // only if half a transaction became visible.
        EXPECT_EQ(pairs.substr(0, bar), pairs.substr(bar + 1));
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
      }
    });
  }
  for (int round = 0; round < 3; ++round) {
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(AddPair(writer_));
    // Closing and reopening between rounds switches the log off and on while the readers keep
    // polling. Three rounds of 20 pairs make the final 60.
    writer_.Close();
    EXPECT_TRUE(writer_.Open(&error_)) << error_;
  }
  // The readers loop until this is set, so it must come before the joins.
  done = true;
  for (std::thread& reader : readers) reader.join();
  EXPECT_EQ(Rows(kPairs), "60|60");
}

TEST_F(WriterTest, AKilledWriterLosesNothingThatItCommitted) {
  // An SQLite connection must not be carried across a fork, so the child opens its own.
  writer_.Close();
  int committed = 0;
  for (int round = 0; round < 5; ++round) {
    int pipe_ends[2];
    ASSERT_EQ(pipe(pipe_ends), 0);
    const pid_t child = fork();
    if (child == 0) {
      ProjectorDatabaseWriter writer(path_);
      // The mark is sent only after the commit has returned, so the parent never counts a pair
      // that was not committed.
      while (writer.Open() && AddPair(writer) && write(pipe_ends[1], "+", 1) == 1) {
        // Closing after every third pair lets the kill also hit a writer that is closing or
        // reopening. The counter is the child's own copy and does not change the parent's.
        if (committed++ % 3 == 0) writer.Close();
      }
      _exit(1);
    }
    // As long as the parent kept this end open, the counting loop below would never see the end of
    // the pipe.
    close(pipe_ends[1]);
    char mark;
    // Waiting for the first mark makes sure that each round commits something before the kill. The
    // delay then grows from 0 to 36 ms, so that the kill hits different moments.
    ASSERT_EQ(read(pipe_ends[0], &mark, 1), 1);
    std::this_thread::sleep_for(std::chrono::milliseconds(9 * round));
    kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    // A child that stopped by itself would have left through _exit(1), which means that a write
    // had failed.
    EXPECT_TRUE(WIFSIGNALED(status));
    // This counts the mark already read above; the loop then drains those still in the pipe.
    ++committed;
    while (read(pipe_ends[0], &mark, 1) == 1) ++committed;
    close(pipe_ends[0]);

    // After a crash a reader may open the file first; then the next writer continues.
    EXPECT_EQ(Rows("PRAGMA integrity_check"), "ok");
    const int pairs = std::stoi(Rows("SELECT COUNT(*) FROM Brands"));
    EXPECT_EQ(std::stoi(Rows("SELECT COUNT(*) FROM Lenses")), pairs);
    // The last transaction may have committed without being reported.
    EXPECT_GE(pairs, committed);
    EXPECT_LE(pairs, committed + 1);
    // The next round starts from the real count, so an unreported pair does not widen the
    // tolerance of one.
    committed = pairs;
  }
}

}  // namespace
}  // namespace kavel
