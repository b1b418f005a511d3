// Deciphering files that are stored with AES-256-CBC. Safe on any thread.
#pragma once

#include <filesystem>
#include <string>

namespace kavel {

// Raw bytes: 32 of the key, 16 of the initialisation vector.
struct CipherKey {
  std::string key;
  std::string iv;

  friend bool operator==(const CipherKey&, const CipherKey&) = default;
};

// Puts the file's whole plain text into `output`. False with the reason in `error`, when given,
// and an empty output when the key has a wrong length, the file cannot be read, or its text does
// not end as this key would have it.
bool DecryptFileToMemory(const std::filesystem::path& path, const CipherKey& key,
                         std::string* output, std::string* error = nullptr);

}  // namespace kavel
