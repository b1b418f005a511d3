// Opening a catalogue file, whichever way it is stored: a plain SQLite file, an enciphered one, or
// an enciphered container of a packed one. Safe on any thread; a connection belongs to one thread.
#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/catalogue/records.h"

namespace kavel {

// Closes a connection and then lets go of the deciphered file that it reads in place.
struct DatabaseCloser {
  std::shared_ptr<const std::string> image;
  void operator()(sqlite3* database) const { sqlite3_close(database); }
};
using DatabaseHandle = std::unique_ptr<sqlite3, DatabaseCloser>;

// A read-only connection to the catalogue; null with the reason in `error`, when given. The last
// enciphered file stays in memory in plain form, so that only the first call has to decipher it.
DatabaseHandle OpenDatabaseHandle(const std::filesystem::path& path, std::string* error = nullptr);

// Whether the file starts as every plain SQLite file does.
bool HasSQLiteHeader(const std::filesystem::path& path);

// The schema that a plain SQLite file states. False with the reason in `error`, when given, and
// `version` untouched when it is no such file.
bool ReadDatabaseUserVersion(const std::filesystem::path& path, SchemaVersion* version,
                             std::string* error = nullptr);

// The version behind SQLite's number for it: 1012 is 1.12; 1.0 when none was set.
SchemaVersion SchemaOfUserVersion(std::int32_t user_version);

}  // namespace kavel
