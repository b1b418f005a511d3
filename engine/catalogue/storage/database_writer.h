// Edits a plain catalogue file row by row. Not thread-safe, but other threads and processes may
// read the file concurrently.
//
// Failing operations report the reason in `error` unless it is null. A failed row operation changes
// nothing. Row operations do not open transactions.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "engine/catalogue/records.h"
#include "engine/catalogue/storage/row_statement.h"

struct sqlite3;

namespace kavel {

class SqliteStatement;

class ProjectorDatabaseWriter {
 public:
  explicit ProjectorDatabaseWriter(std::filesystem::path path);
  ~ProjectorDatabaseWriter();
  ProjectorDatabaseWriter(const ProjectorDatabaseWriter&) = delete;
  ProjectorDatabaseWriter& operator=(const ProjectorDatabaseWriter&) = delete;

  // Opens or creates the file and migrates it to the current schema. Returns true immediately if it
  // is already open. A truncated file is refused; one that is not a database fails only at the
  // first row operation.
  bool Open(std::string* error = nullptr);
  // Rolls back any open transaction and checkpoints all changes into the main file, waiting up to 5
  // seconds for other connections.
  void Close();

  bool BeginTransaction(std::string* error = nullptr);
  bool Commit(std::string* error = nullptr);
  bool Rollback(std::string* error = nullptr);
  bool Exec(const std::string& script, std::string* error = nullptr);
  // Runs a statement directly, for tables that have no dedicated operation below.
  bool Run(const RowStatement& row, std::string* error = nullptr);
  // The number of rows that the last row operation changed; 0 while the writer is closed.
  int ChangedRows() const;

  // Inserts return the new id, or -1 on failure. Keys passed as arguments override those in the
  // row. Updating or deleting a missing row succeeds.
  std::int32_t InsertBrand(const std::string& label, std::string* error = nullptr);
  bool UpsertBrand(std::int32_t brand, const std::string& label, std::string* error = nullptr);
  bool UpdateBrand(std::int32_t brand, const std::string& label, std::string* error = nullptr);
  bool DeleteBrand(std::int32_t brand, std::string* error = nullptr);

  std::int32_t InsertProjector(const ProjectorRow& row, std::string* error = nullptr);
  bool UpdateProjector(std::int32_t projector, const ProjectorRow& row,
                       std::string* error = nullptr);
  bool DeleteProjector(std::int32_t projector, std::string* error = nullptr);

  std::int32_t InsertLens(const LensRow& row, std::string* error = nullptr);
  bool UpdateLens(std::int32_t lens, const LensRow& row, std::string* error = nullptr);
  bool DeleteLens(std::int32_t lens, std::string* error = nullptr);

  bool UpsertRelation(const RelationRow& row, std::string* error = nullptr);
  bool UpdateRelation(std::int32_t projector, std::int32_t lens, const RelationRow& row,
                      std::string* error = nullptr);
  bool DeleteRelation(std::int32_t projector, std::int32_t lens, std::string* error = nullptr);

  std::int32_t InsertAccessory(const AccessoryRow& row, std::string* error = nullptr);
  bool UpsertAccessory(std::int32_t accessory, const AccessoryRow& row,
                       std::string* error = nullptr);
  bool UpdateAccessory(std::int32_t accessory, const AccessoryRow& row,
                       std::string* error = nullptr);
  // Also deletes the accessory's frame data and conflicts.
  bool DeleteAccessory(std::int32_t accessory, std::string* error = nullptr);

  bool UpsertRelationAccessory(const RelationAccessoryRow& row, std::string* error = nullptr);
  bool DeleteRelationAccessory(std::int32_t projector, std::int32_t lens, std::int32_t accessory,
                               std::string* error = nullptr);
  bool UpsertProjectorAccessory(const ProjectorAccessoryRow& row, std::string* error = nullptr);
  bool DeleteProjectorAccessory(std::int32_t projector, std::int32_t accessory,
                                std::string* error = nullptr);

  // Returns the id of the lookup row with that label, inserting it if needed; -1 on failure.
  std::int32_t GetOrCreateLookupRow(const std::string& table, const std::string& label,
                                    std::string* error = nullptr);

  bool UpsertAccessoryFrame(const AccessoryFrameRow& row, std::string* error = nullptr);
  bool DeleteAccessoryFrame(std::int32_t accessory, std::string* error = nullptr);
  bool UpsertRelationAccessoryConflict(const RelationAccessoryConflictRow& row,
                                       std::string* error = nullptr);
  bool DeleteRelationAccessoryConflict(std::int32_t projector, std::int32_t lens,
                                       std::int32_t accessory, std::string* error = nullptr);

 private:
  bool IsOpen(std::string* error) const;
  // Runs a bound statement that yields no rows.
  bool RunStatement(SqliteStatement& statement, std::string* error);
  std::int32_t Insert(const RowStatement& row, std::string* error);

  std::filesystem::path path_;
  sqlite3* handle_ = nullptr;
};

}  // namespace kavel
