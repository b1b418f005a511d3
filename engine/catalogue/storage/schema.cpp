/*
 * Builds the SQL for a new, empty catalogue and runs it on a file that must not exist yet. The
 * base tables and the later additions are two separate lists: a new file gets both, in that order,
 * while an older catalogue is brought up to date with the second list only. All of it runs as one
 * transaction that ends by storing the schema version, so a file either holds the complete schema
 * and its version or none of it. A change to a base table's text therefore reaches new files only;
 * existing catalogues need a migration for it.
 */
#include "engine/catalogue/storage/schema.h"

#include <sqlite3.h>

#include <array>
#include <memory>

#include "engine/base/fail.h"

namespace kavel {

// The accessory's id is itself the primary key, so an accessory has at most one frame row. A row
// inserted without a frame type gets 1, which is 'Full frame' among the fixed rows of FrameType,
// so that id must keep its meaning. SQLite applies the cascade only on connections that enforce
// foreign keys. The constant stands outside the unnamed namespace and relies on the extern
// declaration in the header, because constexpr alone would give it internal linkage. It must also
// precede kAddedTables, whose constant initialiser reads it.
constexpr const char* const kCreateAccessoryFrame = R"(CREATE TABLE IF NOT EXISTS AccessoryFrame (
      IdAccessory INTEGER PRIMARY KEY REFERENCES Accessories(IdAccessory) ON DELETE CASCADE,
      IdFrameType INTEGER NOT NULL DEFAULT 1 REFERENCES FrameType(IdFrameType),
      StackMaxTableMount INTEGER,
      StackMaxCeilingMount INTEGER,
      StackHeight REAL))";

namespace {

// Scenes store projector, lens and accessory ids, so AUTOINCREMENT prevents the reuse of deleted
// ids. Dangling references are allowed: updates arrive in any order, and readers skip such rows.
constexpr std::array kTables = {
    R"(CREATE TABLE Brands (
      IdBrand INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL))",
    R"(CREATE TABLE ChipTechnology (
      IdChipTechnology INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    R"(CREATE TABLE LampType (
      IdLampType INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    R"(CREATE TABLE LensType (
      IdLensType INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    R"(CREATE TABLE AccessoryType (
      IdAccessoryType INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    R"(CREATE TABLE Projectors (
      IdProjector INTEGER PRIMARY KEY AUTOINCREMENT,
      IdBrand INTEGER NOT NULL,
      Label TEXT NOT NULL,
      Ref TEXT NOT NULL,
      MatrixH INTEGER,
      MatrixV INTEGER,
      Width REAL,
      Height REAL,
      Depth REAL,
      Model3DName TEXT,
      StackMaxWNF INTEGER,
      IdChipTechnology INTEGER,
      ChipSizeD REAL,
      IdLampType INTEGER,
      LumensNormalISO REAL,
      LumensNormalANSI REAL,
      LumensEcoISO REAL,
      LumensEcoANSI REAL,
      ImageRatioH REAL,
      ImageRatioV REAL,
      Weight REAL,
      PowerNormal220 REAL,
      PowerEco220 REAL,
      HasQuadPixelDrive INTEGER NOT NULL DEFAULT 0,
      IdPbrMaterial INTEGER,
      RefreshRate REAL,
      ContrastRatio INTEGER,
      VInclination REAL,
      HInclination REAL,
      PowerStrike220 REAL,
      ChipSizeL REAL,
      StackHeightWNF REAL,
      IdChassisColor INTEGER REFERENCES ChassisColor(IdChassisColor),
      IdLensMounting INTEGER REFERENCES LensMounting(IdLensMounting),
      IdSerie INTEGER REFERENCES Series(IdSerie)))",
    R"(CREATE TABLE Lenses (
      IdLens INTEGER PRIMARY KEY AUTOINCREMENT,
      Ref TEXT,
      Label TEXT NOT NULL,
      Model3DName TEXT,
      IdBrand INTEGER,
      Weight REAL,
      IdPbrMaterial INTEGER,
      IdLensType INTEGER,
      MinFValue REAL,
      MaxFValue REAL))",
    R"(CREATE TABLE Relations (
      IdProjector INTEGER NOT NULL,
      IdLens INTEGER NOT NULL,
      CommercialRatioMin REAL,
      CommercialRatioMax REAL,
      FormulaRatioLWSW TEXT,
      FormulaRatioLTSW TEXT,
      FormulaRatioLWL TEXT,
      FormulaRatioLTL TEXT,
      ImageCirclePolygon TEXT,
      IsDefault INTEGER NOT NULL DEFAULT 0,
      CenterLensX REAL,
      CenterLensY REAL,
      PriorityLensesRange INTEGER NOT NULL DEFAULT 0,
      LuminosityLossW REAL,
      LuminosityLossT REAL,
      PRIMARY KEY (IdProjector, IdLens)))",
    R"(CREATE TABLE Accessories (
      IdAccessory INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL,
      Ref TEXT,
      IdAccessoryType INTEGER,
      IdBrand INTEGER,
      Model3DName TEXT,
      IdPbrMaterial INTEGER,
      Weight REAL))",
    R"(CREATE TABLE RelationAccessories (
      IdProjector INTEGER NOT NULL,
      IdLens INTEGER NOT NULL,
      IdAccessory INTEGER NOT NULL,
      PRIMARY KEY (IdProjector, IdLens, IdAccessory)))",
    R"(CREATE TABLE ProjectorAccessories (
      IdProjector INTEGER NOT NULL,
      IdAccessory INTEGER NOT NULL,
      PRIMARY KEY (IdProjector, IdAccessory)))",
    R"(CREATE TABLE PbrMaterial (
      IdPbrMaterial INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL,
      AlbedoTextureId INTEGER,
      AlbedoColor TEXT,
      NormalTextureId INTEGER,
      RoughnessTextureId INTEGER,
      RoughnessValue REAL,
      MetalnessTextureId INTEGER,
      MetalnessValue REAL,
      OcclusionTextureId INTEGER,
      EmissiveTextureId INTEGER,
      EmissiveColor TEXT,
      EmissiveIntensity REAL))",
    R"(CREATE TABLE Texture (
      IdTexture INTEGER PRIMARY KEY AUTOINCREMENT,
      FileName TEXT,
      MimeType TEXT,
      FileData BLOB))",
    // A model may exist in several formats; readers pick the one that they support.
    R"(CREATE TABLE Model3D (
      Model3DName TEXT NOT NULL,
      FileFormat TEXT NOT NULL,
      ModelFile TEXT,
      PRIMARY KEY (Model3DName, FileFormat)))",
};

// Test for the fixed rows first: INSERT OR IGNORE would consume an id on every open.
constexpr std::array kAddedTables = {
    R"(CREATE TABLE IF NOT EXISTS ChassisColor (
      IdChassisColor INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    R"(INSERT INTO ChassisColor (Label)
      SELECT 'Black' WHERE NOT EXISTS (SELECT 1 FROM ChassisColor WHERE Label = 'Black'))",
    R"(INSERT INTO ChassisColor (Label)
      SELECT 'White' WHERE NOT EXISTS (SELECT 1 FROM ChassisColor WHERE Label = 'White'))",
    R"(CREATE TABLE IF NOT EXISTS LensMounting (
      IdLensMounting INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    R"(INSERT INTO LensMounting (Label) SELECT 'Interchangeable'
      WHERE NOT EXISTS (SELECT 1 FROM LensMounting WHERE Label = 'Interchangeable'))",
    R"(INSERT INTO LensMounting (Label)
      SELECT 'Built-In' WHERE NOT EXISTS (SELECT 1 FROM LensMounting WHERE Label = 'Built-In'))",
    R"(CREATE TABLE IF NOT EXISTS Series (
      IdSerie INTEGER PRIMARY KEY AUTOINCREMENT,
      IdBrand INTEGER NOT NULL REFERENCES Brands(IdBrand),
      Label TEXT NOT NULL,
      UNIQUE (IdBrand, Label)))",
    R"(CREATE TABLE IF NOT EXISTS Model3DMaterial (
      Model3DName TEXT NOT NULL,
      SlotIndex INTEGER NOT NULL,
      SlotName TEXT,
      IdPbrMaterial INTEGER,
      IdPbrMaterialOn INTEGER,
      PRIMARY KEY (Model3DName, SlotIndex)))",
    R"(CREATE INDEX IF NOT EXISTS idx_Model3DMaterial_IdPbrMaterial
      ON Model3DMaterial(IdPbrMaterial))",
    R"(CREATE TABLE IF NOT EXISTS FrameType (
      IdFrameType INTEGER PRIMARY KEY AUTOINCREMENT,
      Label TEXT NOT NULL UNIQUE))",
    "INSERT OR IGNORE INTO FrameType (IdFrameType, Label)"
    " VALUES (1, 'Full frame'), (2, 'Half frame')",
    kCreateAccessoryFrame,
    R"(CREATE TABLE IF NOT EXISTS RelationAccessoryConflict (
      IdProjector INTEGER NOT NULL,
      IdLens INTEGER NOT NULL,
      IdAccessory INTEGER NOT NULL REFERENCES Accessories(IdAccessory) ON DELETE CASCADE,
      ConflictType INTEGER NOT NULL,
      PRIMARY KEY (IdProjector, IdLens, IdAccessory),
      FOREIGN KEY (IdProjector, IdLens)
        REFERENCES Relations(IdProjector, IdLens) ON DELETE CASCADE))",
    R"(CREATE INDEX IF NOT EXISTS idx_RelationAccessoryConflict_IdAccessory
      ON RelationAccessoryConflict(IdAccessory))",
    R"(CREATE TABLE IF NOT EXISTS SchemaMetadata (
      TableName TEXT NOT NULL,
      ColumnName TEXT NOT NULL,
      Description TEXT,
      PRIMARY KEY (TableName, ColumnName)))",
};

// Joins both lists into one script for a single sqlite3_exec call, which stops at the first
// statement that fails. COMMIT is then never reached, and closing the connection rolls back what
// ran before.
std::string EmptyCatalogueScript() {
  std::string script = "BEGIN;";
  // The list entries carry no semicolon of their own, so one is added after each. Projectors
  // already refers to ChassisColor, LensMounting and Series, which the second list creates; SQLite
  // accepts this because it looks up a parent table when rows are written, not when the child
  // table is created.
  for (const char* statement : kTables) script.append(statement).append(";");
  for (const char* statement : kAddedTables) script.append(statement).append(";");
  // Schema 1.10 gives 1 * 1000 + 10 = 1010. The minor number must stay below 1000, or 1.1000 and
  // 2.0 would both be stored as 2000.
  const std::int32_t version = kCatalogueSchema.major * 1000 + kCatalogueSchema.minor;
  // The version is part of the database file's header and obeys the transaction, so it becomes
  // visible together with the tables that it describes.
  return script + "PRAGMA user_version = " + std::to_string(version) + ";COMMIT;";
}

}  // namespace

// The statements must run in list order, since the fixed rows and the indexes need their tables.
// Running them again changes nothing: tables and indexes use IF NOT EXISTS, and rows are tested
// for or ignored. For the same reason, a column added to one of these texts does not reach a
// catalogue that already has the table. Setting user_version is not among them. The span views a
// constant with static storage, so it stays valid for the whole run of the program.
std::span<const char* const> AddedCatalogueTables() {
  return kAddedTables;
}

bool CreateEmptyCatalogue(const std::filesystem::path& path, std::string* error) {
  std::error_code ignored;
  // If the check itself fails, exists returns false and the attempt goes on, leaving it to SQLite
  // to report the problem. The base tables are created without IF NOT EXISTS, so the script would
  // also fail on a file that already has them.
  if (std::filesystem::exists(path, ignored)) return Fail(error, "there is a file already");

  sqlite3* opened = nullptr;
  const int status = sqlite3_open(path.c_str(), &opened);
  // SQLite usually hands out a connection even when opening fails, and that one must be closed
  // too, so ownership is taken before the status is looked at. If no memory was available the
  // pointer is null and the deleter is not called.
  const std::unique_ptr<sqlite3, int (*)(sqlite3*)> closes(opened, sqlite3_close);
  if (status != SQLITE_OK || sqlite3_exec(opened, EmptyCatalogueScript().c_str(), nullptr, nullptr,
                                          nullptr) != SQLITE_OK) {
    // The message belongs to the connection, so it has to be passed on here, before `closes` is
    // destroyed at the end of the function.
    return Fail(error, sqlite3_errmsg(opened));
  }
  return true;
}

}  // namespace kavel
