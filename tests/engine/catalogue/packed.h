// Packed catalogue containers for tests.
#pragma once

#include <zlib.h>

#include <cstdint>
#include <string>

namespace kavel {

// `announced` is the size written to the header.
inline std::string Packed(const std::string& bytes, std::uint64_t announced, char version = 1) {
  std::string packed = "KVPZ";
  packed += version;
  packed += "???";
  for (int i = 0; i < 8; ++i) packed += static_cast<char>(announced >> 8 * i);
  uLongf size = compressBound(bytes.size());
  packed.resize(16 + size);
  compress(reinterpret_cast<Bytef*>(&packed[16]), &size,
           reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
  packed.resize(16 + size);
  return packed;
}

inline std::string Packed(const std::string& bytes) {
  return Packed(bytes, bytes.size());
}

}  // namespace kavel
