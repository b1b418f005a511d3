// Reads the tables of a catalogue file in the current or an older schema.
#pragma once

#include <sqlite3.h>

#include <stdexcept>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// The file is busy, damaged or unreadable.
struct CatalogueReadError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Begins the transaction in which all tables are read, so that a concurrent update cannot mix two
// versions. Returns the file's schema version. Throws CatalogueReadError.
SchemaVersion BeginCatalogueRead(sqlite3* database);

// Reads all tables. Tables missing from an older file stay empty, and missing columns keep their
// defaults. Throws CatalogueReadError.
CatalogueTables ReadCatalogueTables(sqlite3* database);

}  // namespace kavel
