// Reading the tables of a catalogue file, in the present layout or an older one.
#pragma once

#include <sqlite3.h>

#include <stdexcept>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// The file is busy, damaged or unreadable.
struct CatalogueReadError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Starts the one transaction in which everything is read, so that an update in between cannot mix
// two versions, and returns the file's schema version. Throws CatalogueReadError.
SchemaVersion BeginCatalogueRead(sqlite3* database);

// All rows of all tables. A table or column that an older file lacks leaves its rows or fields as
// they start. Throws CatalogueReadError.
CatalogueTables ReadCatalogueTables(sqlite3* database);

}  // namespace kavel
