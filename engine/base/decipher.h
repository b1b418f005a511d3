// Decrypts AES-256-CBC files. Thread-safe.
#pragma once

#include <filesystem>
#include <stop_token>
#include <string>

namespace kavel {

// Raw bytes: a 32-byte key and a 16-byte initialisation vector.
struct CipherKey {
  std::string key;
  std::string iv;

  friend bool operator==(const CipherKey&, const CipherKey&) = default;
};

// Decrypts the whole file into `output`. Returns false, with `output` empty and the reason in
// `error`, if the key has the wrong length, the file cannot be read, the padding is invalid, or a
// stop is requested.
[[nodiscard]] bool DecryptFileToMemory(const std::filesystem::path& path, const CipherKey& key,
                                       std::string* output, std::string* error = nullptr,
                                       const std::stop_token& stop = {});

}  // namespace kavel
