// SHA-256 digests of files. Safe on any thread.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>

namespace kavel {

// A digest that is being made: start with one as it is, fill `block`, compress it when full.
struct Sha256State {
  std::array<std::uint32_t, 8> h = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                                    0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
  std::array<std::uint8_t, 64> block = {};
  std::uint64_t block_len = 0;  // bytes now in `block`
  std::uint64_t bit_len = 0;    // bits of the whole message so far
};

// Folds the full block into `h`. The two lengths stay as they are.
void Sha256Compress(Sha256State& state);

// The digest as 64 lower-case hexadecimal digits; empty when the file cannot be read to its end.
std::string Sha256FileHex(const std::filesystem::path& path);

}  // namespace kavel
