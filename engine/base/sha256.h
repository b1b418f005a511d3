// SHA-256 digests of files. Thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <stop_token>
#include <string>

namespace kavel {

// An incremental digest: default-construct it, fill `block`, and compress each full block.
struct Sha256State {
  std::array<std::uint32_t, 8> h = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                                    0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
  std::array<std::uint8_t, 64> block = {};
  std::uint64_t block_len = 0;  // bytes currently in `block`
  std::uint64_t bit_len = 0;    // total message length so far, in bits
};

// Folds the full block into `h`. Does not update the two lengths.
void Sha256Compress(Sha256State& state);

// Returns the digest as 64 lower-case hex digits, or an empty string if the file cannot be read or
// a stop is requested.
std::string Sha256FileHex(const std::filesystem::path& path, const std::stop_token& stop = {});

}  // namespace kavel
