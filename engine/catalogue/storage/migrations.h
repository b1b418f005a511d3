// Migrates a catalogue file from any earlier schema to the one in schema.h.
#pragma once

struct sqlite3;

namespace kavel {

// Runs in one transaction, so readers never see a half-migrated schema. Does nothing if another
// writer holds the lock beyond the busy timeout, or if the file is not a database.
void MigrateCatalogue(sqlite3* database);

}  // namespace kavel
