// The single definition of the catalogue's tables. Stateless; thread-safe.
#pragma once

#include <filesystem>
#include <span>
#include <string>

#include "engine/catalogue/records.h"

namespace kavel {

// The current schema version, stored as PRAGMA user_version = major x 1000 + minor.
inline constexpr SchemaVersion kCatalogueSchema = {1, 10};

// Returns the statements that add newer tables and their fixed rows to an older catalogue. They do
// not touch existing tables or rows.
std::span<const char* const> AddedCatalogueTables();
// One of those statements, which a migration also runs on its own.
extern const char* const kCreateAccessoryFrame;

// Creates a catalogue at `path` with all tables and only the fixed rows. Returns false with the
// reason in `error` if the file already exists or cannot be created.
[[nodiscard]] bool CreateEmptyCatalogue(const std::filesystem::path& path,
                                        std::string* error = nullptr);

}  // namespace kavel
