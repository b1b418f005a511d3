// Brings a catalogue file up to the layout of schema.h, whichever it had before.
#pragma once

struct sqlite3;

namespace kavel {

// All or nothing, so that readers never meet a layout half changed. Nothing happens when another
// writer keeps the file longer than the connection waits, or when the file is no database.
void MigrateCatalogue(sqlite3* database);

}  // namespace kavel
