// Opens a catalogue file in any storage form: plain SQLite, encrypted SQLite, or an encrypted
// compressed container. Thread-safe; each connection must stay on one thread.
#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/catalogue/records.h"

namespace kavel {

// Closes a connection, then releases the decrypted image that it was reading from.
struct DatabaseCloser {
  std::shared_ptr<const std::string> image;
  void operator()(sqlite3* database) const { sqlite3_close(database); }
};
using DatabaseHandle = std::unique_ptr<sqlite3, DatabaseCloser>;

// Returns a read-only connection, or null with the reason in `error`. The most recent encrypted
// file is cached in decrypted form, so only the first call decrypts it.
DatabaseHandle OpenDatabaseHandle(const std::filesystem::path& path, std::string* error = nullptr);

// Returns an error if the connection's file ends in the middle of one of its pages, or an empty
// string. SQLite notices only whole missing pages, and reads the rest of a partial one as zeros.
std::string CheckFileLength(sqlite3* database);

// Returns a read-only connection to the bytes of a plain SQLite file, or null.
DatabaseHandle ConnectToImage(std::shared_ptr<const std::string> image);

// Returns true if the file starts with the SQLite header.
bool HasSQLiteHeader(const std::filesystem::path& path);

// Reads the schema version of a plain SQLite file. For any other file, returns false with the
// reason in `error` and leaves `version` unchanged.
bool ReadDatabaseUserVersion(const std::filesystem::path& path, SchemaVersion* version,
                             std::string* error = nullptr);

// Decodes SQLite's user_version: 1012 is 1.12, and an unset value is 1.0.
SchemaVersion SchemaOfUserVersion(std::int32_t user_version);

}  // namespace kavel
