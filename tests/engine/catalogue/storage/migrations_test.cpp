/*
 * Checks how opening a writer upgrades older catalogue files in place, by building a file from SQL
 * text, migrating it and reading rows and column lists back. The expected values cover converted
 * rows, agreement with a newly created catalogue, and what the loader sees before and after. The
 * last two tests bring in a second connection that holds a lock and a child process that is killed
 * partway. Tests build their old tables before they call Migrate, since that call also creates a
 * database where there is none.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <sstream>
#include <thread>

#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/catalogue/storage/schema.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

// The oldest schema: no series, a different name for colours, one stacking limit, and one light
// loss per lens.
constexpr const char* kOldest = R"(
  PRAGMA user_version = 1002;
  CREATE TABLE Brands (IdBrand INTEGER PRIMARY KEY, Label TEXT);
  INSERT INTO Brands VALUES (1, 'B');
  CREATE TABLE ProjectorColor (IdProjectorColor INTEGER PRIMARY KEY, Label TEXT UNIQUE);
  INSERT INTO ProjectorColor VALUES (5, 'Grey'), (6, 'White');
  CREATE TABLE Projectors (IdProjector INTEGER PRIMARY KEY, IdBrand, Label, Ref, MatrixH, MatrixV,
    Width, Height, Depth, Model3DName, StackMax INTEGER, IdChipTechnology, ChipSizeD, IdLampType,
    LumensNormalISO, LumensNormalANSI, LumensEcoISO, LumensEcoANSI, ImageRatioH, ImageRatioV,
    Weight, PowerNormal220, PowerEco220, HasQuadPixelDrive, IdPbrMaterial, RefreshRate,
    ContrastRatio, VInclination, HInclination, PowerStrike220, ChipSizeL, HauteurStackSF REAL,
    IdProjectorColor INTEGER REFERENCES ProjectorColor(IdProjectorColor));
  INSERT INTO Projectors (IdProjector, IdBrand, Label, StackMax, HauteurStackSF, IdProjectorColor)
    VALUES (1, 1, 'P', 3, 0.25, 5);
  CREATE TABLE Lenses (IdLens INTEGER PRIMARY KEY, Ref, Label, Model3DName, IdBrand, Weight,
    IdPbrMaterial, IdLensType, MinFValue, MaxFValue, LuminosityLoss REAL);
  INSERT INTO Lenses (IdLens, Label, LuminosityLoss) VALUES (4, 'L', 12), (5, 'M', 0);
  CREATE TABLE Relations (IdProjector, IdLens, CommercialRatioMin, CommercialRatioMax,
    FormulaRatioLWSW, FormulaRatioLTSW, FormulaRatioLWL, FormulaRatioLTL, ImageCirclePolygon,
    IsDefault, CenterLensX, CenterLensY, PRIMARY KEY (IdProjector, IdLens));
  INSERT INTO Relations (IdProjector, IdLens) VALUES (1, 4), (1, 5), (2, 4);
  CREATE TABLE Accessories (IdAccessory INTEGER PRIMARY KEY, Label, Ref, IdAccessoryType, IdBrand,
    Model3DName, IdPbrMaterial, Weight, Width, Height, Depth);
  INSERT INTO Accessories (IdAccessory, Label) VALUES (7, 'F'), (8, 'H');
  CREATE TABLE RelationAccessories (IdProjector, IdLens, IdAccessory, IsRequired, IsDefault,
    PRIMARY KEY (IdProjector, IdLens, IdAccessory));
  CREATE TABLE ProjectorAccessories (IdProjector, IdAccessory, IsDefault,
    PRIMARY KEY (IdProjector, IdAccessory));
  INSERT INTO ProjectorAccessories VALUES (1, 7, 1);
  CREATE TABLE AccessoryFrame (IdAccessory INTEGER PRIMARY KEY, FrameType INTEGER NOT NULL,
    StackMax INTEGER NOT NULL, StackHeight REAL);
  INSERT INTO AccessoryFrame VALUES (7, 2, 3, 0.5), (8, 1, 2, NULL), (99, 1, 2, NULL);
)";

// Gives each test its own catalogue file. SQL is run on it and queried through ScratchCatalogue,
// whose results join columns with "|" and rows with ";".
class MigrationsTest : public testing::Test {
 protected:
  // Opening the writer is the whole migration, and the writer is gone when this returns, so later
  // queries see a finished file. A failed assertion leaves only this helper, and the calling test
  // goes on.
  void Migrate() {
    ProjectorDatabaseWriter writer(path_);
    std::string error;
    ASSERT_TRUE(writer.Open(&error)) << error;
  }
  std::string Rows(const std::string& query) const { return file_.Rows(query); }
  // Joins the column names with spaces in the order of the table, so a test can check where a
  // migration puts the columns that it adds.
  std::string Columns(const std::string& table) const {
    return Rows("SELECT group_concat(name, ' ') FROM pragma_table_info('" + table + "')");
  }

  const ScratchCatalogue file_;
  const std::filesystem::path path_ = file_.Path();
};

TEST_F(MigrationsTest, TheOldestLayoutBecomesTheNewest) {
  file_.Run(kOldest);
  Migrate();
  // Existing colours keep their numbers because projectors refer to them. White is already there
  // under 6, so only Black is added, with the next free number 7.
  EXPECT_EQ(Rows("SELECT * FROM ChassisColor"), "5|Grey;6|White;7|Black");
  EXPECT_EQ(Rows("SELECT StackMaxWNF, StackHeightWNF, IdChassisColor, IdLensMounting, IdSerie"
                 " FROM Projectors"),
            "3|0.25|5|NULL|NULL");
  // The loss of 12 on lens 4 goes to both of its relations, including the one of projector 2,
  // which has no row. The 0 on lens 5 means that no loss is known and becomes NULL.
  EXPECT_EQ(Rows("SELECT IdLens, LuminosityLossW, LuminosityLossT, PriorityLensesRange"
                 " FROM Relations"),
            "4|12.0|12.0|0;5|NULL|NULL|0;4|12.0|12.0|0");
  // The two frame types swap their numbers: 2 becomes 1 and 1 becomes 2. The single StackMax fills
  // both the table and the ceiling limit, so 3 becomes 3 and 3. The row for accessory 99 is
  // dropped because there is no such accessory.
  EXPECT_EQ(Rows("SELECT * FROM AccessoryFrame"), "7|1|3|3|0.5;8|2|2|2|NULL");
  // A migrated file keeps its old version number, so this number cannot tell whether a migration
  // has run.
  EXPECT_EQ(Rows("PRAGMA user_version"), "1002");

  const std::filesystem::path newest = file_.Folder() / "newest.db";
  ASSERT_TRUE(CreateEmptyCatalogue(newest));
  // The tables excluded here are ones that a migration does not add.
  const std::string columns =
      "SELECT m.name, (SELECT group_concat(name) FROM"
      " (SELECT name FROM pragma_table_info(m.name) ORDER BY name))"
      " FROM sqlite_schema m WHERE type IN ('table', 'index') AND name NOT LIKE 'sqlite_%'"
      " AND name NOT IN ('AccessoryType', 'ChipTechnology', 'LampType', 'LensType', 'Model3D',"
      " 'PbrMaterial', 'Texture') ORDER BY m.name";
  // Names are sorted within each table, so a column appended at the end of an old table counts the
  // same as one declared in the middle of a new one.
  EXPECT_EQ(Rows(columns), SqlRows(newest, columns));

  const std::string everything =
      "SELECT sql FROM sqlite_schema UNION ALL SELECT * FROM"
      " sqlite_sequence";
  const std::string before = Rows(everything);
  Migrate();
  EXPECT_EQ(Rows(everything), before);
}

// Returns the contents as the loader sees them, regardless of schema.
std::string ReadCatalogue(const std::filesystem::path& path) {
  ProjectorDatabase catalogue(path);
  EXPECT_TRUE(catalogue.Open());
  std::ostringstream text;
  for (const ProjectorRow& row : catalogue.Projectors()) {
    text << row.Label << " " << row.StackMaxWNF << " " << row.StackHeightWNF << "\n";
  }
  for (const RelationRow& row : catalogue.Relations()) {
    text << row.IdLens << " " << row.LuminosityLossW << " " << row.LuminosityLossT << "\n";
  }
  for (const AccessoryRow& row : catalogue.Accessories()) {
    // Each accessory needs a frame row here, which holds for 7 and 8 in kOldest.
    const AccessoryFrameRow* frame = catalogue.AccessoryFrameOf(row.IdAccessory);
    text << row.Label << " " << frame->IdFrameType << " " << frame->StackMaxTableMount << " "
         << frame->StackMaxCeilingMount << " " << frame->StackHeight << "\n";
  }
  return text.str();
}

TEST_F(MigrationsTest, ReadersFindWhatTheyFoundBefore) {
  file_.Run(kOldest);
  const std::string before = ReadCatalogue(path_);
  // The loader converts an old layout by itself: even before the migration the frame types come
  // out swapped and the single limit is doubled. Missing values read as -1, as for the height of H
  // and for the loss of lens 5, which is stored as 0.
  EXPECT_EQ(before, "P 3 0.25\n4 12 12\n5 -1 -1\n4 12 12\nF 1 3 3 0.5\nH 2 2 2 -1\n");
  Migrate();
  EXPECT_EQ(ReadCatalogue(path_), before);
}

TEST_F(MigrationsTest, ANewFileGetsOnlyTheTablesOfAWriter) {
  // There is no file yet, so opening the writer creates one. It holds the tables that a migration
  // adds, but not the main ones such as Projectors or Lenses.
  Migrate();
  EXPECT_EQ(Rows("SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'"
                 " ORDER BY name"),
            "AccessoryFrame;ChassisColor;FrameType;LensMounting;Model3DMaterial;"
            "RelationAccessoryConflict;SchemaMetadata;Series");
  EXPECT_EQ(Rows("SELECT Label FROM ChassisColor"), "Black;White");
}

TEST_F(MigrationsTest, FramesMayHaveUnknownLimits) {
  // Both limits are declared NOT NULL in this layout. The constraint has to go while the row
  // stays, or the upsert below could not store unknown limits.
  file_.Run(R"(
    CREATE TABLE Accessories (IdAccessory INTEGER PRIMARY KEY);
    INSERT INTO Accessories VALUES (7);
    CREATE TABLE AccessoryFrame (IdAccessory INTEGER PRIMARY KEY, IdFrameType INTEGER,
      StackMaxTableMount INTEGER NOT NULL, StackMaxCeilingMount INTEGER NOT NULL, StackHeight);
    INSERT INTO AccessoryFrame VALUES (7, 2, 3, 4, 0.5);)");
  ProjectorDatabaseWriter writer(path_);
  ASSERT_TRUE(writer.Open());
  EXPECT_EQ(Rows("SELECT * FROM AccessoryFrame"), "7|2|3|4|0.5");
  // Members left out of the initialiser keep their defaults, which are stored as NULL and replace
  // the 3, 4 and 0.5 of the old row.
  EXPECT_TRUE(writer.UpsertAccessoryFrame({.IdAccessory = 7, .IdFrameType = 1}));
  EXPECT_EQ(Rows("SELECT * FROM AccessoryFrame"), "7|1|NULL|NULL|NULL");
}

TEST_F(MigrationsTest, ViewsGoOnNamingTheirTables) {
  // The view matters because SQLite can rewrite views, or refuse a change, when a table that they
  // name is renamed or replaced. Reading through it afterwards proves that it still reaches the
  // migrated table, with row 99 gone.
  file_.Run(std::string(kOldest) + "CREATE VIEW Frames AS SELECT IdAccessory FROM AccessoryFrame;");
  Migrate();
  EXPECT_EQ(Rows("SELECT * FROM Frames"), "7;8");
  EXPECT_EQ(Rows("SELECT name FROM pragma_table_info('Lenses') WHERE name LIKE 'Lumi%'"), "");
}

TEST_F(MigrationsTest, LightLossesMoveToTheRelations) {
  struct Case {
    const char* columns;  // columns of Lenses
    const char* lens;     // their values
    const char* losses;   // expected for a relation without its own
  };
  // A specific column wins over the general one: with W at 5 and the general loss at 12, T stays
  // NULL and does not become 12. Where both specific values are -1, they count as unknown and the
  // general 12 fills both. A general loss of 0 gives NULL.
  for (const Case& c : {
           Case{"LuminosityLossW REAL", "5", "5.0|NULL"},
           Case{"LuminosityLossT REAL", "5", "NULL|5.0"},
           Case{"LuminosityLossW REAL, LuminosityLossT REAL", "5, 9", "5.0|9.0"},
           Case{"LuminosityLossW REAL, LuminosityLoss REAL", "5, 12", "5.0|NULL"},
           Case{"LuminosityLossW REAL, LuminosityLossT REAL, LuminosityLoss REAL", "-1, -1, 12",
                "12.0|12.0"},
           Case{"LuminosityLoss REAL", "0", "NULL|NULL"},
           Case{"Weight REAL", "1", "NULL|NULL"},
       }) {
    SCOPED_TRACE(c.columns);
    // Each case needs a fresh file, since the one before it has already been migrated.
    std::filesystem::remove(path_);
    file_.Run(std::string("CREATE TABLE Lenses (IdLens INTEGER PRIMARY KEY, ") + c.columns +
              "); INSERT INTO Lenses VALUES (4, " + c.lens + R"();
      CREATE TABLE Relations (IdProjector, IdLens, LuminosityLossW REAL, LuminosityLossT REAL);
      INSERT INTO Relations VALUES (1, 4, NULL, NULL), (2, 4, 1, NULL);
      CREATE TABLE SchemaMetadata (TableName, ColumnName, Description,
        PRIMARY KEY (TableName, ColumnName));
      INSERT INTO SchemaMetadata VALUES ('lenses', 'LuminosityLossW', 'percent');)");
    Migrate();
    // The second relation has its own W of 1 and takes nothing from the lens, not even a T that it
    // lacks. With 5 and 9 on the lens, the rows become 5 and 9, then 1 and NULL.
    EXPECT_EQ(Rows("SELECT LuminosityLossW, LuminosityLossT FROM Relations"),
              std::string(c.losses) + ";1.0|NULL");
    EXPECT_EQ(Columns("Lenses").find("Luminosity"), std::string::npos);
    // Columns that the small table lacks are appended in a fixed order, and these three come last.
    EXPECT_TRUE(Columns("Lenses").ends_with("IdLensType MinFValue MaxFValue"));
    // The description moves along with the losses to the relations. In the case with only a Weight
    // column there is nothing to move, so its row keeps the table name "lenses".
    const bool moved = std::string(c.columns).find("Luminosity") != std::string::npos;
    EXPECT_EQ(Rows("SELECT TableName FROM SchemaMetadata"), moved ? "relations" : "lenses");
  }
}

TEST_F(MigrationsTest, AReaderDelaysTheMigration) {
  file_.Run(kOldest);
  sqlite3* reader = nullptr;
  ASSERT_EQ(sqlite3_open_v2(path_.c_str(), &reader, SQLITE_OPEN_READONLY, nullptr), SQLITE_OK);
  // BEGIN alone takes no lock in SQLite. The SELECT takes a shared one, and the open transaction
  // holds it after the rows have been read.
  sqlite3_exec(reader, "BEGIN; SELECT * FROM Brands;", nullptr, nullptr, nullptr);
  std::thread leaves([reader] {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    sqlite3_close(reader);
  });
  // The migration starts while the lock is held and can only succeed by waiting, since the reader
  // closes after 300 ms. A failure in Migrate returns here, so the thread is still joined.
  Migrate();
  leaves.join();
  EXPECT_EQ(Rows("SELECT * FROM AccessoryFrame"), "7|1|3|3|0.5;8|2|2|2|NULL");
}

TEST_F(MigrationsTest, AKilledMigrationLeavesOneLayoutOrTheOther) {
  // Keep the schema small: SQLite reparses it on every change.
  const std::string old_tables =
      "CREATE TABLE Lenses (IdLens, LuminosityLoss); CREATE TABLE Relations (IdProjector, IdLens);";
  const std::string layout = "SELECT group_concat(sql) FROM sqlite_schema";
  file_.Run(old_tables);
  const std::string old_layout = Rows(layout);
  // The time of one undisturbed migration sets the scale for the kills below, and its result is
  // the new layout to compare with.
  const auto start = std::chrono::steady_clock::now();
  Migrate();
  const auto took = std::chrono::steady_clock::now() - start;
  const std::string new_layout = Rows(layout);
  constexpr int kRounds = 5;
  for (int round = 0; round < kRounds; ++round) {
    std::filesystem::remove(path_);
    file_.Run(old_tables);
    const pid_t child = fork();
    // The child must never go on into the test framework. It keeps its writer open and waits in
    // pause until the signal ends it, so no destructor tidies up the file.
    if (child == 0) {
      ProjectorDatabaseWriter writer(path_);
      writer.Open();
      pause();
    }
    // Spreads the kills over the measured time: at 0, 1/5, 2/5, 3/5 and 4/5 of it. With 50 ms
    // measured, round 3 would wait 30 ms.
    std::this_thread::sleep_for(took * round / kRounds);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const std::string found = Rows(layout);
    // A mixture of the two layouts, such as a loss moved to Relations but still present in Lenses,
    // would match neither string.
    EXPECT_TRUE(found == old_layout || found == new_layout) << found;
    // Whatever the kill left, the next writer has to bring the file to the new layout.
    Migrate();
    EXPECT_EQ(Rows(layout), new_layout);
  }
}

}  // namespace
}  // namespace kavel
