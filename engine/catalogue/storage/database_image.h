// Decrypted in-memory images of catalogue files. The most recent one is cached process-wide.
// Thread-safe.
#pragma once

#include <filesystem>
#include <memory>
#include <stop_token>
#include <string>

namespace kavel {

struct DatabaseImage {
  std::shared_ptr<const std::string> bytes;  // a plain SQLite file; null on failure
  std::string error;                         // set on failure
};

// Decrypts and unpacks the file at `path` with the configured key. The result is cached until the
// file or the key changes. Concurrent callers for the same file wait for a single result.
DatabaseImage ReadDatabaseImage(const std::filesystem::path& path);

// The image for the decrypted bytes of a file, which may be packed. It bypasses the cache, and
// fails if a stop interrupts the unpacking.
DatabaseImage ImageOfDecrypted(std::string bytes, const std::stop_token& stop = {});

}  // namespace kavel
