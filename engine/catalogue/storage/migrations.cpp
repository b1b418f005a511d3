#include "engine/catalogue/storage/migrations.h"

#include <sqlite3.h>

#include <span>
#include <string>

#include "engine/catalogue/storage/schema.h"
#include "engine/catalogue/storage/sqlite_statement.h"

namespace kavel {
namespace {

bool Run(sqlite3* database, const std::string& script) {
  return sqlite3_exec(database, script.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
}

// A statement that does not apply to the file fails harmlessly; the others still run.
void RunEach(sqlite3* database, std::span<const char* const> statements) {
  for (const char* statement : statements) Run(database, statement);
}

// Rolls back the whole script if any of its statements fails.
void RunWhole(sqlite3* database, const std::string& script) {
  if (!Run(database, "SAVEPOINT step;" + script + "RELEASE step;")) {
    Run(database, "ROLLBACK TO step; RELEASE step;");
  }
}

// Returns true if the query yields a row for `text`; false also if its table is missing.
bool Finds(sqlite3* database, const char* query, const char* text) {
  SqliteStatement statement(database, query);
  statement.Bind(1, text);
  return statement.Step();
}

constexpr const char* kRenamed[] = {
    "ALTER TABLE ProjectorColor RENAME TO ChassisColor",
    "ALTER TABLE ChassisColor RENAME COLUMN IdProjectorColor TO IdChassisColor",
    "ALTER TABLE Projectors RENAME COLUMN IdProjectorColor TO IdChassisColor",
    "ALTER TABLE Projectors RENAME COLUMN StackMax TO StackMaxWNF",
    "ALTER TABLE Projectors RENAME COLUMN HauteurStackSF TO StackHeightWNF",
};

constexpr const char* kAddedColumns[] = {
    "ALTER TABLE Projectors ADD COLUMN IdChassisColor INTEGER"
    " REFERENCES ChassisColor(IdChassisColor)",
    "ALTER TABLE Projectors ADD COLUMN IdLensMounting INTEGER"
    " REFERENCES LensMounting(IdLensMounting)",
    "ALTER TABLE Projectors ADD COLUMN IdSerie INTEGER REFERENCES Series(IdSerie)",
    "ALTER TABLE Lenses ADD COLUMN IdLensType INTEGER",
    "ALTER TABLE Lenses ADD COLUMN MinFValue REAL",
    "ALTER TABLE Lenses ADD COLUMN MaxFValue REAL",
    "ALTER TABLE Relations ADD COLUMN PriorityLensesRange INTEGER NOT NULL DEFAULT 0",
    "ALTER TABLE Relations ADD COLUMN LuminosityLossW REAL",
    "ALTER TABLE Relations ADD COLUMN LuminosityLossT REAL",
    "ALTER TABLE Model3DMaterial ADD COLUMN IdPbrMaterialOn INTEGER",
};

constexpr const char* kDroppedColumns[] = {
    "ALTER TABLE Accessories DROP COLUMN Width",
    "ALTER TABLE Accessories DROP COLUMN Height",
    "ALTER TABLE Accessories DROP COLUMN Depth",
    "ALTER TABLE RelationAccessories DROP COLUMN IsRequired",
    "ALTER TABLE RelationAccessories DROP COLUMN IsDefault",
    "ALTER TABLE ProjectorAccessories DROP COLUMN IsDefault",
};

// Rebuilds AccessoryFrame if it has only one stacking limit or does not allow unknown limits.
void MigrateAccessoryFrame(sqlite3* database) {
  const auto has = [database](const char* column) {
    return Finds(database, "SELECT 1 FROM pragma_table_info('AccessoryFrame') WHERE name = ?",
                 column);
  };
  const auto must_be_known = [database](const char* column) {
    return Finds(database,
                 "SELECT 1 FROM pragma_table_info('AccessoryFrame')"
                 " WHERE name = ? AND \"notnull\" = 1",
                 column);
  };
  std::string limits;
  if (has("StackMax")) {
    limits = "StackMax, StackMax";
  } else if (must_be_known("StackMaxTableMount") || must_be_known("StackMaxCeilingMount")) {
    limits = "StackMaxTableMount, StackMaxCeilingMount";
  } else {
    return;
  }
  // The old column FrameType held 2 for a full frame.
  const std::string type =
      has("FrameType") ? "CASE FrameType WHEN 2 THEN 1 ELSE 2 END" : "IdFrameType";
  // Keep views and triggers pointing at the table name, not at the renamed table that is dropped.
  Run(database, "PRAGMA legacy_alter_table=ON");
  // Rows of deleted accessories would violate the new table's foreign key.
  RunWhole(database,
           "ALTER TABLE AccessoryFrame RENAME TO AccessoryFrame_old;" +
               std::string(kCreateAccessoryFrame) +
               ";INSERT INTO AccessoryFrame (IdAccessory, IdFrameType, StackMaxTableMount,"
               " StackMaxCeilingMount, StackHeight)"
               " SELECT IdAccessory, " +
               type + ", " + limits +
               ", StackHeight FROM AccessoryFrame_old"
               " WHERE IdAccessory IN (SELECT IdAccessory FROM Accessories);"
               "DROP TABLE AccessoryFrame_old;");
  Run(database, "PRAGMA legacy_alter_table=OFF");
}

// Moves light losses from lenses to relations, unless a relation has its own. As in the loader, a
// lens's wide/tele pair takes precedence over its single value.
void MigrateLensLoss(sqlite3* database) {
  const auto has = [database](const char* column) {
    return Finds(database, "SELECT 1 FROM pragma_table_info('Lenses') WHERE name = ?", column);
  };
  const auto copy = [](const std::string& wide, const std::string& tele, const std::string& known) {
    return "UPDATE Relations SET (LuminosityLossW, LuminosityLossT) ="
           " (SELECT " +
           wide + ", " + tele +
           " FROM Lenses l WHERE l.IdLens = Relations.IdLens)"
           " WHERE LuminosityLossW IS NULL AND LuminosityLossT IS NULL AND IdLens IN"
           " (SELECT IdLens FROM Lenses l WHERE " +
           known + ");";
  };
  const bool has_wide = has("LuminosityLossW");
  const bool has_tele = has("LuminosityLossT");
  const bool has_single = has("LuminosityLoss");
  if (!has_wide && !has_tele && !has_single) return;

  std::string script;
  if (has_wide || has_tele) {
    const std::string wide = has_wide ? "l.LuminosityLossW" : "NULL";
    const std::string tele = has_tele ? "l.LuminosityLossT" : "NULL";
    script += copy(wide, tele, wide + " >= 0 OR " + tele + " >= 0");
  }
  if (has_single) script += copy("l.LuminosityLoss", "l.LuminosityLoss", "l.LuminosityLoss > 0");
  if (has_wide) script += "ALTER TABLE Lenses DROP COLUMN LuminosityLossW;";
  if (has_tele) script += "ALTER TABLE Lenses DROP COLUMN LuminosityLossT;";
  if (has_single) script += "ALTER TABLE Lenses DROP COLUMN LuminosityLoss;";
  RunWhole(database, script +
                         "UPDATE OR IGNORE SchemaMetadata SET TableName = 'relations'"
                         " WHERE TableName = 'lenses'"
                         " AND ColumnName IN ('LuminosityLossW', 'LuminosityLossT');"
                         "DELETE FROM SchemaMetadata WHERE TableName = 'lenses'"
                         " AND ColumnName IN ('LuminosityLossW', 'LuminosityLossT');");
}

}  // namespace

void MigrateCatalogue(sqlite3* database) {
  if (!Run(database, "BEGIN IMMEDIATE")) return;
  RunEach(database, kRenamed);
  RunEach(database, AddedCatalogueTables());
  RunEach(database, kAddedColumns);
  MigrateAccessoryFrame(database);
  RunEach(database, kDroppedColumns);
  MigrateLensLoss(database);
  if (!Run(database, "COMMIT")) Run(database, "ROLLBACK");
}

}  // namespace kavel
