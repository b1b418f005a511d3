// The tables of a catalogue file, stated once. Keeps no state; safe on any thread.
#pragma once

#include <filesystem>
#include <span>
#include <string>

#include "engine/catalogue/records.h"

namespace kavel {

// The layout below. Files carry it as PRAGMA user_version: major x 1000 + minor.
inline constexpr SchemaVersion kCatalogueSchema = {1, 10};

// The tables that a writer adds to catalogues older than they are, with their fixed rows: one
// statement each. They leave alone what is there.
std::span<const char* const> AddedCatalogueTables();
// The statement among these that a migration needs by itself.
extern const char* const kCreateAccessoryFrame;

// Makes an empty catalogue at `path`: every table, no row but the fixed ones. False with the
// reason in `error` when there is a file already or it cannot be made.
bool CreateEmptyCatalogue(const std::filesystem::path& path, std::string* error = nullptr);

}  // namespace kavel
