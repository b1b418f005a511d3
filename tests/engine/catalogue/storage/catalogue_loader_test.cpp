/*
 * Exercises the reading of a whole catalogue from SQLite into rows that can be looked up, across
 * table layouts, storage forms and damaged input. Most tests write SQL to a scratch file, open it
 * through ProjectorDatabase and compare rows, state or error text. The layout test prints just the
 * fields that depend on which columns exist, while the failure test also checks that a refused
 * file leaves no brands behind. The last test works below that class and shows that the read lock,
 * once taken, lasts until the connection closes.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/catalogue_loader.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/catalogue/storage/schema.h"
#include "tests/engine/catalogue/packed.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/cipher.h"

namespace kavel {
namespace {

// The columns that every layout of the table has.
const std::string kProjectorColumns =
    "IdProjector, IdBrand, Label, Ref, MatrixH, MatrixV, Width, Height, Depth, Model3DName,"
    "IdChipTechnology, ChipSizeD, IdLampType, LumensNormalISO, LumensNormalANSI, LumensEcoISO,"
    "LumensEcoANSI, ImageRatioH, ImageRatioV, Weight, PowerNormal220, PowerEco220,"
    "HasQuadPixelDrive, IdPbrMaterial, RefreshRate, ContrastRatio, VInclination, HInclination,"
    "PowerStrike220, ChipSizeL";
const std::string kLensColumns = "IdLens, Ref, Label, Model3DName, IdBrand, Weight, IdPbrMaterial";
// The priority and luminosity loss columns are left out here because the cases below add them
// where a layout has them.
const std::string kRelationColumns =
    "IdProjector, IdLens, CommercialRatioMin, CommercialRatioMax, FormulaRatioLWSW,"
    "FormulaRatioLTSW, FormulaRatioLWL, FormulaRatioLTL, ImageCirclePolygon, IsDefault,"
    "CenterLensX, CenterLensY";

// A table with one row: its id columns hold 1, `columns` hold `values`, all others NULL.
std::string OneRow(const std::string& table, const std::string& common, const std::string& columns,
                   const std::string& values, const std::string& ids) {
  // Without optional columns the comma must vanish too, or the SQL would not parse: a bare frame
  // table becomes INSERT INTO AccessoryFrame (IdAccessory) VALUES (1).
  const std::string comma = columns.empty() ? "" : ", ";
  // A comma in `ids` means two id columns, which need two ones. A relation with
  // PriorityLensesRange 7 thus gets VALUES (1, 1, 7). The columns are declared without types, so
  // SQLite stores the values as written.
  return "CREATE TABLE " + table + " (" + common + comma + columns + "); INSERT INTO " + table +
         " (" + ids + comma + columns + ") VALUES (" + (ids.find(',') == ids.npos ? "1" : "1, 1") +
         comma + values + ");";
}

// Returns the schema-dependent fields, one line per non-empty table.
std::string LayoutFields(const ProjectorDatabase& database) {
  std::ostringstream text;
  for (const ProjectorRow& row : database.Projectors()) {
    text << "P " << row.StackMaxWNF << " " << row.StackHeightWNF << " " << row.IdChassisColor << " "
         << row.IdLensMounting << " " << row.IdSerie << ";";
  }
  for (const LensRow& row : database.Lenses()) {
    text << "L " << row.IdLensType << " " << row.MinFValue << " " << row.LuminosityLoss << ";";
  }
  for (const RelationRow& row : database.Relations()) {
    text << "R " << row.PriorityLensesRange << " " << row.LuminosityLossW << " "
         << row.LuminosityLossT << ";";
  }
  // Frames are looked up by accessory, and OneRow gives its row the id 1. The pointer is null when
  // there is no such row, and nothing is printed.
  if (const AccessoryFrameRow* row = database.AccessoryFrameOf(1)) {
    text << "F " << row->IdFrameType << " " << row->StackMaxTableMount << " "
         << row->StackMaxCeilingMount << " " << row->StackHeight << ";";
  }
  for (const Model3DMaterialRow& row : database.Model3DMaterials()) {
    text << "M " << row.IdPbrMaterial << " " << row.IdPbrMaterialOn << ";";
  }
  return text.str();
}

TEST(CatalogueLoader, ReadsEveryLayout) {
  // Each of these helpers fixes the shared columns and ids of one table, so a case spells out only
  // what differs between layouts. The two lists must have the same order and length.
  const auto projector = [](const std::string& columns, const std::string& values) {
    return OneRow("Projectors", kProjectorColumns, columns, values, "IdProjector");
  };
  const auto lens = [](const std::string& columns, const std::string& values) {
    return OneRow("Lenses", kLensColumns, columns, values, "IdLens");
  };
  const auto relation = [](const std::string& columns, const std::string& values) {
    return OneRow("Relations", kRelationColumns, columns, values, "IdProjector, IdLens");
  };
  const auto frame = [](const std::string& columns, const std::string& values) {
    return OneRow("AccessoryFrame", "IdAccessory", columns, values, "IdAccessory");
  };
  const auto material = [](const std::string& columns, const std::string& values) {
    return OneRow("Model3DMaterial", "SlotIndex, Model3DName, SlotName", columns, values,
                  "SlotIndex");
  };
  const std::string stack = "StackMaxWNF, StackHeightWNF";
  // MaxFValue is stored but not printed by LayoutFields, so the expected lens lines show only the
  // type, the minimum and the loss.
  const std::string typed = "IdLensType, MinFValue, MaxFValue";
  struct Case {
    std::string sql;
    std::string fields;
  };
  // The first case has no tables and must still open. A column that is absent gives 0 for an id,
  // while a NULL stack height gives -1. StackMax and HauteurStackSF fill the same projector fields
  // as the WNF names. For losses, a lens with W 5 and T NULL gives its relation 5 and -1; a single
  // loss of 12 gives 12 and 12, and a single 0 counts as unknown. In frames, StackMax fills both
  // mounts, and FrameType 1 becomes IdFrameType 2, 2 becomes 1, and NULL becomes 2.
  for (const Case& test : {
           Case{"", ""},
           Case{projector(stack + ", IdChassisColor, IdLensMounting, IdSerie", "3, 0.5, 4, 5, 6"),
                "P 3 0.5 4 5 6;"},
           Case{projector(stack + ", IdChassisColor, IdLensMounting", "3, 0.5, 4, 5"),
                "P 3 0.5 4 5 0;"},
           Case{projector(stack + ", IdLensMounting", "3, 0.5, 5"), "P 3 0.5 0 5 0;"},
           Case{projector(stack, "3, NULL"), "P 3 -1 0 0 0;"},
           Case{projector("StackMax, HauteurStackSF", "3, 0.5"), "P 3 0.5 0 0 0;"},
           // The loss moves from the lens to its relations, unless these have their own.
           Case{lens(typed + ", LuminosityLossW, LuminosityLossT, LuminosityLoss",
                     "2, 1.8, 2, 5, NULL, 9") +
                    relation("", ""),
                "L 2 1.8 9;R 0 5 -1;"},
           Case{lens(typed + ", LuminosityLossW, LuminosityLossT", "2, 1.8, 2, NULL, NULL") +
                    relation("PriorityLensesRange", "7"),
                "L 2 1.8 0;R 7 -1 -1;"},
           Case{lens(typed + ", LuminosityLoss", "2, 1.8, 2, 12") +
                    relation("PriorityLensesRange", "-3"),
                "L 2 1.8 12;R 0 12 12;"},
           Case{lens(typed + ", LuminosityLoss", "2, 1.8, 2, 0") + relation("", ""),
                "L 2 1.8 0;R 0 -1 -1;"},
           Case{lens(typed + ", LuminosityLoss", "2, 1.8, 2, 12") +
                    relation("PriorityLensesRange, LuminosityLossW, LuminosityLossT", "1, 3, NULL"),
                "L 2 1.8 12;R 1 3 -1;"},
           Case{lens(typed, "2, NULL, 2"), "L 2 0 0;"},
           Case{lens("", ""), "L 0 0 0;"},
           Case{frame("IdFrameType, StackMaxTableMount, StackMaxCeilingMount, StackHeight",
                      "2, 3, NULL, 0.5"),
                "F 2 3 -1 0.5;"},
           Case{frame("IdFrameType, StackMax, StackHeight", "1, 3, NULL"), "F 1 3 3 -1;"},
           Case{frame("FrameType, StackMax, StackHeight", "1, 3, 0.5"), "F 2 3 3 0.5;"},
           Case{frame("FrameType, StackMax, StackHeight", "2, 3, 0.5"), "F 1 3 3 0.5;"},
           Case{frame("FrameType, StackMax, StackHeight", "NULL, 3, 0.5"), "F 2 3 3 0.5;"},
           Case{material("IdPbrMaterial, IdPbrMaterialOn", "4, 5"), "M 4 5;"},
           Case{material("IdPbrMaterial", "4"), "M 4 0;"},
       }) {
    // All layouts carry the same version number, so the loader can tell them apart only by their
    // tables and columns. The text can be appended directly because the SQL of a case is empty or
    // ends with a semicolon.
    const ScratchCatalogue file(test.sql + "PRAGMA user_version = 1001;");
    ProjectorDatabase database(file.Path());
    ASSERT_TRUE(database.Open()) << test.sql << database.Error();
    EXPECT_EQ(LayoutFields(database), test.fields) << test.sql;
  }
}

TEST(CatalogueLoader, FillsEveryTableOfThePresentLayout) {
  ScratchCatalogue file;
  ASSERT_TRUE(CreateEmptyCatalogue(file.Path()));
  // Some values are odd on purpose: a fraction in MatrixH, text in Width, a label with a NUL
  // between a and b, a polygon whose third point has no y, and another that is not JSON. Columns
  // that are not named in an INSERT show what the loader gives for missing data.
  file.Run(R"(
      INSERT INTO Brands VALUES (1, 'Zeta'), (2, 'Alpha');
      INSERT INTO Series VALUES (4, 1, 'Serie');
      INSERT INTO ChipTechnology VALUES (5, 'LCD');
      INSERT INTO LampType VALUES (6, 'Laser');
      INSERT INTO LensType VALUES (7, 'Zoom');
      INSERT INTO AccessoryType VALUES (8, 'Frame');
      INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref, MatrixH, Width, IdChipTechnology,
          HasQuadPixelDrive, IdSerie) VALUES (10, 1, 'b', 'R2', 1920.9, '0.5', 5, 1, 4),
          (11, 1, CAST(x'610062' AS TEXT), 'R1', NULL, NULL, NULL, 0, NULL);
      INSERT INTO Lenses (IdLens, Ref, Label) VALUES (20, NULL, 'm'), (21, 'a', 'z'), (22, 'q', 'a');
      INSERT INTO Relations (IdProjector, IdLens, IsDefault, ImageCirclePolygon, CenterLensX)
          VALUES (10, 21, 1, '[{"x":1,"y":2},{"x":3,"y":4},{"x":5}]', 0.25), (10, 20, 0, 'bad', 0);
      INSERT INTO Accessories (IdAccessory, Label, IdAccessoryType) VALUES (30, 'Rig', 8);
      INSERT INTO RelationAccessories VALUES (10, 21, 30);
      INSERT INTO ProjectorAccessories VALUES (10, 30);
      INSERT INTO AccessoryFrame VALUES (30, 2, 3, 4, 0.5);
      INSERT INTO RelationAccessoryConflict VALUES (10, 21, 30, 2);
      INSERT INTO PbrMaterial (IdPbrMaterial, Label, RoughnessValue) VALUES (40, 'Steel', 0.3);
      INSERT INTO Model3DMaterial VALUES ('body', 1, 'glass', 40, 41), ('body', 0, 'case', 40, 0);
  )");
  // The manifest is found by its name in the folder of the catalogue; its version is kept as text.
  file.Write("projectors.manifest", "version=7\nsha256=\nsize_bytes=0\nencrypted=0\n");
  ProjectorDatabase database(file.Path());
  ASSERT_TRUE(database.Open()) << database.Error();

  EXPECT_EQ(database.SchemaVersion(), kCatalogueSchema);
  EXPECT_EQ(database.Manifest().version, "7");
  // Brands come sorted by label and not by id: Alpha has id 2 but precedes Zeta with id 1.
  EXPECT_EQ(database.Brands()[0].Label, "Alpha");
  EXPECT_EQ(database.FindSerie(4)->Label, "Serie");
  // No statement above inserts chassis colours, lens mountings or frame types; those rows come
  // with CreateEmptyCatalogue.
  EXPECT_EQ(database.FindChassisColor(2)->Label, "White");
  EXPECT_EQ(database.FindLensMounting(1)->Label, "Interchangeable");
  EXPECT_EQ(database.FindChipTechnology(5)->Label, "LCD");
  EXPECT_EQ(database.FindLampType(6)->Label, "Laser");
  EXPECT_EQ(database.FindLensType(7)->Label, "Zoom");
  EXPECT_EQ(database.FindAccessoryType(8)->Label, "Frame");
  EXPECT_EQ(database.FindFrameType(2)->Label, "Half frame");

  EXPECT_EQ(database.Projectors()[0].Label, "a");  // cut at the NUL; "R1" sorts before "R2"
  EXPECT_EQ(database.Projectors()[0].ContrastRatio, -1);
  // The fraction is cut off and not rounded, so 1920.9 becomes 1920.
  EXPECT_EQ(database.FindProjector(10)->MatrixH, 1920);
  EXPECT_EQ(database.FindProjector(10)->Width, 0.5);
  // The id is stored as a number but held in the row as text.
  EXPECT_EQ(database.FindProjector(10)->IdChipTechnology, "5");
  EXPECT_EQ(database.FindProjector(10)->LumensNormalISO, -1);
  EXPECT_TRUE(database.FindProjector(10)->HasQuadPixelDrive);
  // The sort keys are "a" for lens 21, "m" for lens 20 and "q" for lens 22. If a missing Ref
  // counted as an empty one, lens 20 would come first.
  EXPECT_EQ(database.Lenses()[1].IdLens, 20);  // sorted by label if there is no reference

  // The third point is dropped because it lacks y, while the two complete ones are kept.
  EXPECT_EQ(database.FindRelation(10, 21)->ImageCirclePoints,
            (std::vector<Point2>{{1, 2}, {3, 4}}));
  EXPECT_EQ(database.FindRelation(10, 21)->CenterLensX, 0.25);
  EXPECT_TRUE(database.FindRelation(10, 20)->ImageCirclePoints.empty());
  // Text that cannot be parsed yields no points but stays available as it was stored.
  EXPECT_EQ(database.FindRelation(10, 20)->ImageCirclePolygon, "bad");
  EXPECT_EQ(database.DefaultRelationOf(10)->IdLens, 21);

  EXPECT_EQ(database.FindAccessory(30)->Weight, -1);
  EXPECT_EQ(database.RelationAccessoriesOf(10, 21).size(), 1u);
  EXPECT_EQ(database.ProjectorAccessoriesOf(10).size(), 1u);
  EXPECT_EQ(database.AccessoryFrameOf(30)->StackMaxCeilingMount, 4);
  EXPECT_EQ(database.ConflictTypeOf(10, 21, 30), 2);
  EXPECT_EQ(database.FindPbrMaterial(40)->RoughnessValue, 0.3);
  // The INSERT left this column out, and unlike an unknown weight it reads as 1 and not as -1.
  EXPECT_EQ(database.FindPbrMaterial(40)->EmissiveIntensity, 1);
  // Slots are ordered by SlotIndex: "glass" was inserted first but has index 1, so it comes after
  // "case".
  EXPECT_EQ(database.Model3DMaterialsOf("body")[1]->SlotName, "glass");
}

TEST(CatalogueLoader, TellsWhyAFileCannotBeRead) {
  const ScratchCatalogue newer(OneBrand("x") + "PRAGMA user_version = 2000");
  // The recursion adds 5000 brands numbered from 2, which spreads the table over many pages. Pages
  // can then be damaged or cut off while the header at the start stays intact.
  const ScratchCatalogue many(OneBrand("x") +
                              "WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i+1 FROM n LIMIT "
                              "5000) INSERT INTO Brands SELECT i, 'brand' || i FROM n;");
  std::string damaged = many.Bytes();
  // This overwrites the sixth page, bytes 20480 to 24575, so the file still looks like a database
  // until that page is read.
  damaged.replace(5 * 4096, 4096, std::string(4096, '\xAA'));
  std::string newer_format = many.Bytes();
  // The field is a big-endian number of four bytes starting at offset 44, so its last byte alone
  // makes it 5.
  newer_format[47] = 5;  // the schema format number; SQLite supports 1 to 4
  // Reading this one label would build a string of 800 million characters, two hex digits for each
  // zero byte, out of a tiny file.
  const ScratchCatalogue computed(
      "CREATE TABLE Brands (IdBrand INTEGER, Label TEXT AS (hex(zeroblob(400000000))));"
      "INSERT INTO Brands VALUES (1)");
  const ScratchFolder folder;
  struct Case {
    std::filesystem::path path;
    std::int32_t state;
  };
  // The states do not follow from whether the path exists. A folder, a text file and an empty file
  // are kUnreadable, but a file that starts with the SQLite header and fails later is kMissing,
  // like a path with nothing there. A higher major version has a state of its own.
  for (const Case& test : {
           Case{folder.Path() / "missing.db", ProjectorDatabase::kMissing},
           Case{folder.Path(), ProjectorDatabase::kUnreadable},
           Case{folder.Write("text.db", "no catalogue at all"), ProjectorDatabase::kUnreadable},
           Case{folder.Write("empty.db", ""), ProjectorDatabase::kUnreadable},
           Case{folder.Write("header.db", std::string_view("SQLite format 3\0", 16)),
                ProjectorDatabase::kMissing},
           Case{folder.Write("damaged.db", damaged), ProjectorDatabase::kMissing},
           Case{folder.Write("format.db", newer_format), ProjectorDatabase::kMissing},
           Case{folder.Write("cut.db", many.Bytes().substr(0, 10 * 4096)),
                ProjectorDatabase::kMissing},
           Case{computed.Path(), ProjectorDatabase::kMissing},
           Case{newer.Path(), ProjectorDatabase::kOtherSchema},
       }) {
    ProjectorDatabase database(test.path);
    EXPECT_FALSE(database.Open()) << test.path;
    EXPECT_EQ(database.State(), test.state) << test.path;
    EXPECT_NE(database.Error(), "") << test.path;
    // A failed opening must not leave a partly filled catalogue, even if some rows could be read
    // before the damage.
    EXPECT_FALSE(database.Loaded());
    EXPECT_TRUE(database.Brands().empty());
  }
  ProjectorDatabase database(newer.Path());
  database.Open();
  // The version is known even though the file was refused: 2000 is major 2, minor 0.
  EXPECT_EQ(database.SchemaVersion(), (SchemaVersion{2, 0}));
}

TEST(CatalogueLoader, RefusesATruncatedFileInEveryStorageForm) {
  const TestDeployment deployment;
  deployment.SetKey();
  // SQLite fills a page with rows from its end backwards, so even one missing byte at the end can
  // take away data and not just unused space.
  const ScratchCatalogue file(OneBrand("the end of the last page"));
  const std::string whole = file.Bytes();
  // Zero is the control that must open. The next four cut into a page, and 4096 removes a whole
  // one.
  for (const std::size_t missing : {0, 1, 16, 128, 4095, 4096}) {
    const std::string bytes = whole.substr(0, whole.size() - missing);
    int form = 0;
    // The bytes are cut before they are packed or enciphered, so decryption and inflation succeed
    // and only a check of the database itself can notice the loss.
    for (const std::string& stored : {bytes, Enciphered(bytes), Enciphered(Packed(bytes))}) {
      const std::string name = std::to_string(missing) + " missing, form " + std::to_string(++form);
      ProjectorDatabase database(file.Write(name, stored));
      EXPECT_EQ(database.Open(), missing == 0) << name;
      // The message is fixed only for a partly missing page. For a whole missing page the opening
      // must fail, but its text is left open.
      if (missing % 4096 != 0) {
        EXPECT_EQ(database.Error(), "the catalogue file is truncated") << name;
      }
    }
  }
  // Bytes after the last page are tolerated; only missing ones are an error.
  EXPECT_TRUE(ProjectorDatabase(file.Write("longer", whole + "\n")).Open());

  const std::string cut = whole.substr(0, whole.size() - 16);
  EXPECT_FALSE(ProjectorDatabaseWriter(file.Write("cut", cut)).Open());
  // The writer must refuse the file without changing it, since a repair or a fresh schema would
  // destroy what is left.
  EXPECT_EQ(ReadWholeFile(file.Folder() / "cut"), cut);
}

TEST(CatalogueLoader, RefusesComputedColumnsHoweverTheSchemaSpellsTheirTable) {
  // None of these equals the text 'table': one is in upper case, one is a blob, and one goes on
  // after a NUL. A check that compares the type column directly would overlook the table.
  for (const std::string type : {"'TABLE'", "CAST('table' AS BLOB)", "'table' || char(0, 120)"}) {
    const ScratchCatalogue file(
        "CREATE TABLE Brands (IdBrand INTEGER, Label TEXT AS (hex(IdBrand)));"
        "PRAGMA writable_schema = ON; UPDATE sqlite_schema SET type = " +
        type);
    ProjectorDatabase database(file.Path());
    EXPECT_FALSE(database.Open()) << type;
    EXPECT_EQ(database.Error(), "a table of the catalogue has computed columns") << type;
  }
}

TEST(CatalogueLoader, ReadsTheVersionOfPlainFilesOnly) {
  struct Case {
    const char* user_version;
    SchemaVersion version;
  };
  // The thousands are the major number and the rest is the minor one, so 1012 is 1.12 and 12 is
  // 0.12. Zero and negative numbers read as 1.0.
  for (const Case& test : {Case{"0", {1, 0}}, Case{"-5", {1, 0}}, Case{"1012", {1, 12}},
                           Case{"2003", {2, 3}}, Case{"12", {0, 12}}}) {
    const ScratchCatalogue file(std::string("CREATE TABLE t (a); PRAGMA user_version = ") +
                                test.user_version);
    SchemaVersion version;
    EXPECT_TRUE(ReadDatabaseUserVersion(file.Path(), &version));
    EXPECT_EQ(version, test.version) << test.user_version;
  }
  const ScratchFolder folder;
  // The start value is one that no file here has, so the last check proves that a failed read
  // leaves the output alone.
  SchemaVersion version = {7, 7};
  std::string error;
  EXPECT_FALSE(ReadDatabaseUserVersion(folder.Path() / "missing", &version, &error));
  EXPECT_EQ(error, "unable to open database file");
  EXPECT_FALSE(ReadDatabaseUserVersion(folder.Write("text", "no database"), &version, &error));
  EXPECT_EQ(error, "unable to read PRAGMA user_version");
  EXPECT_EQ(version, (SchemaVersion{7, 7}));
}

TEST(CatalogueLoader, LetsNoUpdateInBetweenTwoTables) {
  const ScratchCatalogue file(OneBrand("old"));
  // The update needs a connection of its own, since the locks of a connection do not block its own
  // statements.
  sqlite3* writer = nullptr;
  ASSERT_EQ(sqlite3_open(file.Path().c_str(), &writer), SQLITE_OK);
  const auto update = [writer] {
    return sqlite3_exec(writer, "UPDATE Brands SET Label = 'new'", nullptr, nullptr, nullptr);
  };
  DatabaseHandle reader = OpenDatabaseHandle(file.Path());
  // From here the reader holds its lock. Without it, an update could commit after one table was
  // read and before the next, and the rows would not fit together.
  BeginCatalogueRead(reader.get());
  EXPECT_EQ(update(), SQLITE_BUSY);
  EXPECT_EQ(ReadCatalogueTables(reader.get()).Brands.at(0).Label, "old");
  // The lock outlasts the reading of the tables and goes only with the connection, which is why
  // the same update succeeds after the reset.
  EXPECT_EQ(update(), SQLITE_BUSY);
  reader.reset();
  EXPECT_EQ(update(), SQLITE_OK);
  sqlite3_close(writer);
}

}  // namespace
}  // namespace kavel
