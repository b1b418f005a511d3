#include "engine/catalogue/storage/database_writer.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <thread>
#include <utility>

#include "engine/base/fail.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/migrations.h"
#include "engine/catalogue/storage/row_values.h"
#include "engine/catalogue/storage/sqlite_statement.h"

namespace kavel {
namespace {

constexpr int kBusyMilliseconds = 5000;

std::int32_t NoRow(std::string* error, std::string text) {
  Fail(error, std::move(text));
  return -1;
}

// Binds the value without copying it. A string ends at its first NUL byte.
void Bind(SqliteStatement& statement, int place, const SqlValue& value) {
  if (const auto* whole = std::get_if<std::int64_t>(&value)) {
    statement.Bind(place, *whole);
  } else if (const auto* real = std::get_if<double>(&value)) {
    statement.BindReal(place, *real);
  } else if (const auto* text = std::get_if<std::string>(&value)) {
    statement.Bind(place, std::string_view(text->c_str()));
  } else if (const auto* blob = std::get_if<SqlBlob>(&value)) {
    statement.BindBlob(place, blob->bytes);
  } else {
    statement.BindNull(place);
  }
}

// Requests journal mode `wanted`. Returns the resulting mode, or an empty string on error.
std::string SetJournalMode(sqlite3* database, const std::string& wanted) {
  std::string mode;
  const auto keep = [](void* out, int, char** values, char**) {
    *static_cast<std::string*>(out) = values[0];
    return 0;
  };
  sqlite3_exec(database, ("PRAGMA journal_mode=" + wanted).c_str(), keep, &mode, nullptr);
  return mode;
}

// Changing the journal mode rewrites a few header bytes. With an on-disk journal, a writer killed
// at that moment would leave a hot journal that read-only connections cannot roll back, making the
// file unreadable for them. The mode is therefore changed by way of MEMORY.

// WAL mode lets other connections read while this one writes.
void StartLog(sqlite3* database) {
  SetJournalMode(database, "MEMORY");
  if (SetJournalMode(database, "WAL") != "wal") SetJournalMode(database, "DELETE");
}

// Checkpoints and leaves WAL mode, so that the file can also be opened from memory. Returns false
// while other connections are open.
bool EndLog(sqlite3* database) {
  sqlite3_exec(database, "PRAGMA wal_checkpoint(TRUNCATE)", nullptr, nullptr, nullptr);
  const std::string mode = SetJournalMode(database, "MEMORY");
  return mode.empty() ? sqlite3_errcode(database) != SQLITE_BUSY : mode != "wal";
}

RowValues Pair(std::int32_t projector, std::int32_t lens) {
  return {{"IdProjector", projector}, {"IdLens", lens}};
}

RowValues PairAccessory(std::int32_t projector, std::int32_t lens, std::int32_t accessory) {
  return {{"IdProjector", projector}, {"IdLens", lens}, {"IdAccessory", accessory}};
}

// Table names cannot be bound, so only these may be spliced into a statement.
bool IsLookupTable(const std::string& table) {
  constexpr std::array kTables = {"ChipTechnology", "LampType",     "LensType", "AccessoryType",
                                  "ChassisColor",   "LensMounting", "FrameType"};
  return std::find(kTables.begin(), kTables.end(), table) != kTables.end();
}

}  // namespace

ProjectorDatabaseWriter::ProjectorDatabaseWriter(std::filesystem::path path)
    : path_(std::move(path)) {}

ProjectorDatabaseWriter::~ProjectorDatabaseWriter() {
  Close();
}

bool ProjectorDatabaseWriter::Open(std::string* error) {
  if (handle_ != nullptr) return true;
  sqlite3* opened = nullptr;
  if (sqlite3_open_v2(path_.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE,
                      nullptr) != SQLITE_OK) {
    Fail(error, opened != nullptr ? sqlite3_errmsg(opened) : "unable to open database");
    sqlite3_close(opened);
    return false;
  }
  sqlite3_busy_timeout(opened, kBusyMilliseconds);
  // Writing would pad a truncated file with zeros, and it would then pass for complete.
  if (const std::string truncated = CheckFileLength(opened); !truncated.empty()) {
    sqlite3_close(opened);
    return Fail(error, truncated);
  }
  handle_ = opened;
  StartLog(handle_);
  Exec("PRAGMA foreign_keys=ON;");
  MigrateCatalogue(handle_);
  return true;
}

void ProjectorDatabaseWriter::Close() {
  if (handle_ == nullptr) return;
  if (sqlite3_get_autocommit(handle_) == 0) Rollback();
  sqlite3_busy_timeout(handle_, 0);
  const auto until =
      std::chrono::steady_clock::now() + std::chrono::milliseconds(kBusyMilliseconds);
  while (!EndLog(handle_) && std::chrono::steady_clock::now() < until) {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  sqlite3_close(handle_);
  handle_ = nullptr;
}

bool ProjectorDatabaseWriter::BeginTransaction(std::string* error) {
  return Exec("BEGIN TRANSACTION;", error);
}
bool ProjectorDatabaseWriter::Commit(std::string* error) {
  return Exec("COMMIT;", error);
}
bool ProjectorDatabaseWriter::Rollback(std::string* error) {
  return Exec("ROLLBACK;", error);
}

bool ProjectorDatabaseWriter::Exec(const std::string& script, std::string* error) {
  if (handle_ == nullptr) return Fail(error, "unknown error");
  char* message = nullptr;
  if (sqlite3_exec(handle_, script.c_str(), nullptr, nullptr, &message) == SQLITE_OK) return true;
  Fail(error, message != nullptr ? message : "unknown error");
  sqlite3_free(message);
  return false;
}

bool ProjectorDatabaseWriter::Run(const RowStatement& row, std::string* error) {
  if (!IsOpen(error)) return false;
  SqliteStatement statement(handle_, row.sql);
  int place = 0;
  for (const SqlValue& value : row.values) Bind(statement, ++place, value);
  return RunStatement(statement, error);
}

int ProjectorDatabaseWriter::ChangedRows() const {
  return handle_ != nullptr ? sqlite3_changes(handle_) : 0;
}

bool ProjectorDatabaseWriter::RunStatement(SqliteStatement& statement, std::string* error) {
  statement.Step();
  return statement.Code() == SQLITE_DONE || Fail(error, sqlite3_errmsg(handle_));
}

bool ProjectorDatabaseWriter::IsOpen(std::string* error) const {
  return handle_ != nullptr || Fail(error, "database not open");
}

std::int32_t ProjectorDatabaseWriter::Insert(const RowStatement& row, std::string* error) {
  if (!Run(row, error)) return -1;
  return static_cast<std::int32_t>(sqlite3_last_insert_rowid(handle_));
}

std::int32_t ProjectorDatabaseWriter::InsertBrand(const std::string& label, std::string* error) {
  return Insert(InsertRow("Brands", {{"Label", label}}), error);
}

bool ProjectorDatabaseWriter::UpsertBrand(std::int32_t brand, const std::string& label,
                                          std::string* error) {
  return Run(UpsertRow("Brands", {{"IdBrand", brand}}, {{"Label", label}}), error);
}

bool ProjectorDatabaseWriter::UpdateBrand(std::int32_t brand, const std::string& label,
                                          std::string* error) {
  return Run(UpdateRow("Brands", {{"IdBrand", brand}}, {{"Label", label}}), error);
}

bool ProjectorDatabaseWriter::DeleteBrand(std::int32_t brand, std::string* error) {
  return Run(DeleteRow("Brands", {{"IdBrand", brand}}), error);
}

std::int32_t ProjectorDatabaseWriter::InsertProjector(const ProjectorRow& row, std::string* error) {
  return Insert(InsertRow("Projectors", ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::UpdateProjector(std::int32_t projector, const ProjectorRow& row,
                                              std::string* error) {
  return Run(UpdateRow("Projectors", {{"IdProjector", projector}}, ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::DeleteProjector(std::int32_t projector, std::string* error) {
  return Run(DeleteRow("Projectors", {{"IdProjector", projector}}), error);
}

std::int32_t ProjectorDatabaseWriter::InsertLens(const LensRow& row, std::string* error) {
  return Insert(InsertRow("Lenses", ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::UpdateLens(std::int32_t lens, const LensRow& row,
                                         std::string* error) {
  return Run(UpdateRow("Lenses", {{"IdLens", lens}}, ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::DeleteLens(std::int32_t lens, std::string* error) {
  return Run(DeleteRow("Lenses", {{"IdLens", lens}}), error);
}

bool ProjectorDatabaseWriter::UpsertRelation(const RelationRow& row, std::string* error) {
  return Run(UpsertRow("Relations", Pair(row.IdProjector, row.IdLens), ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::UpdateRelation(std::int32_t projector, std::int32_t lens,
                                             const RelationRow& row, std::string* error) {
  return Run(UpdateRow("Relations", Pair(projector, lens), ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::DeleteRelation(std::int32_t projector, std::int32_t lens,
                                             std::string* error) {
  return Run(DeleteRow("Relations", Pair(projector, lens)), error);
}

std::int32_t ProjectorDatabaseWriter::InsertAccessory(const AccessoryRow& row, std::string* error) {
  return Insert(InsertRow("Accessories", ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::UpsertAccessory(std::int32_t accessory, const AccessoryRow& row,
                                              std::string* error) {
  return Run(UpsertRow("Accessories", {{"IdAccessory", accessory}}, ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::UpdateAccessory(std::int32_t accessory, const AccessoryRow& row,
                                              std::string* error) {
  return Run(UpdateRow("Accessories", {{"IdAccessory", accessory}}, ValuesOf(row)), error);
}

bool ProjectorDatabaseWriter::DeleteAccessory(std::int32_t accessory, std::string* error) {
  return Run(DeleteRow("Accessories", {{"IdAccessory", accessory}}), error);
}

bool ProjectorDatabaseWriter::UpsertRelationAccessory(const RelationAccessoryRow& row,
                                                      std::string* error) {
  return Run(ReplaceRow("RelationAccessories",
                        PairAccessory(row.IdProjector, row.IdLens, row.IdAccessory)),
             error);
}

bool ProjectorDatabaseWriter::DeleteRelationAccessory(std::int32_t projector, std::int32_t lens,
                                                      std::int32_t accessory, std::string* error) {
  return Run(DeleteRow("RelationAccessories", PairAccessory(projector, lens, accessory)), error);
}

bool ProjectorDatabaseWriter::UpsertProjectorAccessory(const ProjectorAccessoryRow& row,
                                                       std::string* error) {
  return Run(ReplaceRow("ProjectorAccessories",
                        {{"IdProjector", row.IdProjector}, {"IdAccessory", row.IdAccessory}}),
             error);
}

bool ProjectorDatabaseWriter::DeleteProjectorAccessory(std::int32_t projector,
                                                       std::int32_t accessory, std::string* error) {
  return Run(
      DeleteRow("ProjectorAccessories", {{"IdProjector", projector}, {"IdAccessory", accessory}}),
      error);
}

std::int32_t ProjectorDatabaseWriter::GetOrCreateLookupRow(const std::string& table,
                                                           const std::string& label,
                                                           std::string* error) {
  if (!IsOpen(error)) return -1;
  if (!IsLookupTable(table)) return NoRow(error, "not a lookup table: " + table);
  if (label.empty()) return NoRow(error, "a lookup row needs a Label");
  // Test for the label first: a conflicting insert would consume an id on every call.
  const std::string missing = " WHERE NOT EXISTS (SELECT 1 FROM " + table + " WHERE Label=?1)";
  if (!Run({"INSERT INTO " + table + " (Label) SELECT ?1" + missing, {label}}, error)) return -1;

  SqliteStatement select(handle_, "SELECT Id" + table + " FROM " + table + " WHERE Label=?");
  if (!select) return NoRow(error, sqlite3_errmsg(handle_));
  select.Bind(1, std::string_view(label.c_str()));
  const std::int32_t id = select.Step() ? select.Int(0) : -1;
  if (id < 0) Fail(error, "lookup row vanished after insert: " + table + " / " + label);
  return id;
}

bool ProjectorDatabaseWriter::UpsertAccessoryFrame(const AccessoryFrameRow& row,
                                                   std::string* error) {
  if (!IsOpen(error)) return false;
  if (row.IdFrameType < 1) {
    return Fail(error,
                "IdFrameType must name a FrameType row, got " + std::to_string(row.IdFrameType));
  }
  const auto refuse = [error](const std::string& column) {
    return Fail(error, column + " must be at least 1, or -1 when unknown, got 0");
  };
  if (row.StackMaxTableMount == 0) return refuse("StackMaxTableMount");
  if (row.StackMaxCeilingMount == 0) return refuse("StackMaxCeilingMount");
  return Run(ReplaceRow("AccessoryFrame",
                        {{"IdAccessory", row.IdAccessory},
                         {"IdFrameType", row.IdFrameType},
                         {"StackMaxTableMount", OptionalCount(row.StackMaxTableMount)},
                         {"StackMaxCeilingMount", OptionalCount(row.StackMaxCeilingMount)},
                         {"StackHeight", OptionalReal(row.StackHeight)}}),
             error);
}

bool ProjectorDatabaseWriter::DeleteAccessoryFrame(std::int32_t accessory, std::string* error) {
  return Run(DeleteRow("AccessoryFrame", {{"IdAccessory", accessory}}), error);
}

bool ProjectorDatabaseWriter::UpsertRelationAccessoryConflict(
    const RelationAccessoryConflictRow& row, std::string* error) {
  if (!IsOpen(error)) return false;
  if (row.ConflictType != kShadowed && row.ConflictType != kCollides) {
    return Fail(error, "ConflictType must be 1 (shadow) or 2 (body), got " +
                           std::to_string(row.ConflictType));
  }
  return Run(ReplaceRow("RelationAccessoryConflict", {{"IdProjector", row.IdProjector},
                                                      {"IdLens", row.IdLens},
                                                      {"IdAccessory", row.IdAccessory},
                                                      {"ConflictType", row.ConflictType}}),
             error);
}

bool ProjectorDatabaseWriter::DeleteRelationAccessoryConflict(std::int32_t projector,
                                                              std::int32_t lens,
                                                              std::int32_t accessory,
                                                              std::string* error) {
  return Run(DeleteRow("RelationAccessoryConflict", PairAccessory(projector, lens, accessory)),
             error);
}

}  // namespace kavel
