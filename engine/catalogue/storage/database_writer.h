// Changes a plain catalogue file, row by row. One thread at a time; other processes and threads
// may read the file meanwhile.
//
// Every operation that fails says why in `error`, when given. Row operations change nothing then
// and open no transaction of their own.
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

  // Opens the file, made when missing, and brings its layout up to date. True at once when it is
  // open already. A file that is no database shows only at the first row operation.
  bool Open(std::string* error = nullptr);
  // Drops an open transaction and puts every change into the file itself, for which it waits up
  // to 5 seconds while others have the file open.
  void Close();

  bool BeginTransaction(std::string* error = nullptr);
  bool Commit(std::string* error = nullptr);
  bool Rollback(std::string* error = nullptr);
  bool Exec(const std::string& script, std::string* error = nullptr);
  // For the tables that have no operation below.
  bool Run(const RowStatement& row, std::string* error = nullptr);

  // Insertions return the new id, or -1. Keys given apart from a row count, not those in it.
  // Changing or deleting a row that is not there succeeds.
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
  // Its frame data and conflicts go with it.
  bool DeleteAccessory(std::int32_t accessory, std::string* error = nullptr);

  bool UpsertRelationAccessory(const RelationAccessoryRow& row, std::string* error = nullptr);
  bool DeleteRelationAccessory(std::int32_t projector, std::int32_t lens, std::int32_t accessory,
                               std::string* error = nullptr);
  bool UpsertProjectorAccessory(const ProjectorAccessoryRow& row, std::string* error = nullptr);
  bool DeleteProjectorAccessory(std::int32_t projector, std::int32_t accessory,
                                std::string* error = nullptr);

  // The id of the row with that label in a lookup table, added when there is none; -1 on failure.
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
