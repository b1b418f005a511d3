// Enciphered catalogue files in plain form. The last one read is kept for the whole process.
// Safe on any thread.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace kavel {

struct DatabaseImage {
  std::shared_ptr<const std::string> bytes;  // a plain SQLite file; null when there is none
  std::string error;                         // why there is none
};

// Deciphers and unpacks the file at `path` with the configured key, once for as long as neither
// changes. Callers that ask for the same file meanwhile wait for that one result.
DatabaseImage ReadDatabaseImage(const std::filesystem::path& path);

}  // namespace kavel
