#include "engine/catalogue/storage/catalogue_file.h"

#include <unistd.h>

#include <array>
#include <cstring>
#include <fstream>
#include <optional>
#include <utility>

#include "engine/base/fail.h"
#include "engine/base/read_file.h"
#include "engine/catalogue/storage/database_image.h"
#include "engine/catalogue/storage/sqlite_statement.h"

namespace kavel {
namespace {

constexpr std::string_view kSqliteHeader("SQLite format 3\0", 16);
constexpr int kBusyMilliseconds = 5000;  // how long to wait for a concurrent writer

DatabaseHandle Connect(const char* path, int flags) {
  sqlite3* database = nullptr;
  // Each connection is used by one thread only, so it needs no mutex.
  const int status = sqlite3_open_v2(path, &database, flags | SQLITE_OPEN_NOMUTEX, nullptr);
  DatabaseHandle handle(database);
  if (status != SQLITE_OK) return {};
  sqlite3_busy_timeout(database, kBusyMilliseconds);
  // The file is untrusted: its schema must not call functions with side effects, and a view in
  // place of a table could yield rows forever.
  sqlite3_db_config(database, SQLITE_DBCONFIG_TRUSTED_SCHEMA, 0, nullptr);
  sqlite3_db_config(database, SQLITE_DBCONFIG_ENABLE_VIEW, 0, nullptr);
  return handle;
}

// A writer killed with an empty write-ahead log leaves the file in WAL mode. SQLite then refuses to
// open it without write access to the folder, although the file is complete. Returns the file's
// bytes with WAL mode switched off, or null if the file opens normally.
std::shared_ptr<const std::string> ReadFileWithoutItsLog(const std::filesystem::path& path) {
  constexpr std::size_t kModesAt = 18;  // two bytes: 2 in WAL mode, 1 otherwise
  constexpr std::uintmax_t kLogHeader = 32;
  if (access((path.parent_path() / ".").c_str(), W_OK) == 0) return nullptr;
  std::ifstream file(path, std::ios::binary);
  if (!file.seekg(kModesAt) || file.get() != 2) return nullptr;
  std::error_code no_log;
  const std::uintmax_t log = std::filesystem::file_size(path.string() + "-wal", no_log);
  if (!no_log && log > kLogHeader) return nullptr;
  std::optional<std::string> bytes = ReadFile(path);
  if (!bytes || bytes->size() < kModesAt + 2) return nullptr;
  bytes->replace(kModesAt, 2, "\1\1");
  return std::make_shared<const std::string>(std::move(*bytes));
}

DatabaseHandle ConnectToFile(const std::filesystem::path& path) {
  if (auto bytes = ReadFileWithoutItsLog(path)) return ConnectToImage(std::move(bytes));
  return Connect(path.c_str(), SQLITE_OPEN_READONLY);
}

}  // namespace

DatabaseHandle ConnectToImage(std::shared_ptr<const std::string> image) {
  DatabaseHandle handle = Connect(":memory:", SQLITE_OPEN_READWRITE);
  if (!handle) return {};
  const auto size = static_cast<sqlite3_int64>(image->size());
  auto* bytes = reinterpret_cast<unsigned char*>(const_cast<char*>(image->data()));
  handle.get_deleter().image = std::move(image);
  const int status =
      sqlite3_deserialize(handle.get(), "main", bytes, size, size, SQLITE_DESERIALIZE_READONLY);
  return status == SQLITE_OK ? std::move(handle) : DatabaseHandle();
}

DatabaseHandle OpenDatabaseHandle(const std::filesystem::path& path, std::string* error) {
  DatabaseHandle handle;
  std::string reason = "unable to open database file";
  if (HasSQLiteHeader(path)) {
    handle = ConnectToFile(path);
  } else if (const DatabaseImage image = ReadDatabaseImage(path); image.bytes != nullptr) {
    handle = ConnectToImage(image.bytes);
  } else {
    reason = image.error;
  }
  if (!handle) Fail(error, reason);
  return handle;
}

std::string CheckFileLength(sqlite3* database) {
  SqliteStatement pages(database, "PRAGMA page_count");
  SqliteStatement page_size(database, "PRAGMA page_size");
  // Asking SQLite's own file object works for a decrypted image as well as for a file on disk.
  sqlite3_file* file = nullptr;
  sqlite3_int64 size = 0;
  if (!pages.Step() || !page_size.Step() ||
      sqlite3_file_control(database, "main", SQLITE_FCNTL_FILE_POINTER,
                           static_cast<void*>(&file)) != SQLITE_OK ||
      file->pMethods == nullptr || file->pMethods->xFileSize(file, &size) != SQLITE_OK) {
    return {};  // the next statement reports what is wrong with the file
  }
  // Whole pages may be missing because they are still in the write-ahead log.
  const sqlite3_int64 page = page_size.Int(0);
  const bool is_cut = size % page != 0 && size < page * pages.Int(0);
  return is_cut ? "the catalogue file is truncated" : "";
}

bool HasSQLiteHeader(const std::filesystem::path& path) {
  std::array<char, kSqliteHeader.size()> start;
  std::ifstream file(path, std::ios::binary);
  return file.read(start.data(), start.size()) &&
         std::memcmp(start.data(), kSqliteHeader.data(), start.size()) == 0;
}

bool ReadDatabaseUserVersion(const std::filesystem::path& path, SchemaVersion* version,
                             std::string* error) {
  const DatabaseHandle handle = ConnectToFile(path);
  const char* reason = "unable to open database file";
  if (handle) {
    SqliteStatement statement(handle.get(), "PRAGMA user_version;");
    if (statement.Step()) {
      if (version != nullptr) *version = SchemaOfUserVersion(statement.Int(0));
      return true;
    }
    reason = "unable to read PRAGMA user_version";
  }
  return Fail(error, reason);
}

SchemaVersion SchemaOfUserVersion(std::int32_t user_version) {
  if (user_version < 1) return {};
  return {user_version / 1000, user_version % 1000};
}

}  // namespace kavel
