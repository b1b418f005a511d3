#include "engine/catalogue/storage/database_image.h"

#include <chrono>
#include <exception>
#include <future>
#include <mutex>
#include <optional>

#include "engine/base/file_stamp.h"
#include "engine/catalogue/storage/catalogue_key.h"
#include "engine/catalogue/storage/packed_database.h"

namespace kavel {
namespace {

using Clock = std::chrono::steady_clock;

// Limits retries, since every model load asks for the file.
constexpr std::chrono::seconds kRetryAfter(10);

struct StoredFile {
  std::filesystem::path path;
  FileStamp stamp;

  friend bool operator==(const StoredFile&, const StoredFile&) = default;
};

// The most recent decryption, whether finished or still running.
struct Attempt {
  StoredFile file;
  CipherKey key;
  std::shared_future<DatabaseImage> result;
  Clock::time_point expires;
};

struct DatabaseImageCache {
  std::mutex mutex;
  StoredFile file;                           // the last file that was decrypted successfully
  std::shared_ptr<const std::string> bytes;  // its decrypted contents
  Attempt attempt;
};

DatabaseImageCache& Cache() {
  static DatabaseImageCache cache;
  return cache;
}

DatabaseImage Decipher(const std::filesystem::path& path, const CipherKey& key) {
  try {
    std::string bytes;
    std::string error;
    if (!DecryptFileToMemory(path, key, &bytes, &error)) return {nullptr, error};
    return ImageOfDecrypted(std::move(bytes));
  } catch (const std::exception&) {
    return {nullptr, "not enough memory for the catalogue"};
  }
}

}  // namespace

DatabaseImage ImageOfDecrypted(std::string bytes, const std::stop_token& stop) {
  if (IsPackedDatabase(bytes)) {
    std::string unpacked;
    std::string error;
    if (!UnpackDatabaseContainer(bytes, &unpacked, &error, stop)) return {nullptr, error};
    bytes = std::move(unpacked);
  }
  if (bytes.empty()) return {nullptr, "the catalogue is empty"};
  return {std::make_shared<const std::string>(std::move(bytes)), {}};
}

DatabaseImage ReadDatabaseImage(const std::filesystem::path& path) {
  DatabaseImageCache& cache = Cache();
  const StoredFile file = {path, StampOfFile(path)};
  {
    const std::lock_guard lock(cache.mutex);
    if (cache.bytes != nullptr && cache.file == file) return {cache.bytes, {}};
  }
  const std::optional<CipherKey> key = ConfiguredCatalogueKey();
  if (!key) return {nullptr, "no catalogue key is configured"};

  std::promise<DatabaseImage> promise;
  {
    std::unique_lock lock(cache.mutex);
    const Attempt& last = cache.attempt;
    if (last.file == file && last.key == *key && Clock::now() < last.expires) {
      const std::shared_future<DatabaseImage> result = last.result;
      lock.unlock();
      return result.get();
    }
    cache.attempt = {file, *key, promise.get_future().share(), Clock::time_point::max()};
  }
  const DatabaseImage image = Decipher(path, *key);
  {
    const std::lock_guard lock(cache.mutex);
    if (image.bytes != nullptr) {
      cache.file = file;
      cache.bytes = image.bytes;
    } else if (cache.attempt.file == file) {
      cache.attempt.expires = Clock::now() + kRetryAfter;
    }
  }
  promise.set_value(image);
  return image;
}

}  // namespace kavel
