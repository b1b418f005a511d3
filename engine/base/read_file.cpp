/*
 * Appends 64 KiB pieces until a read falls short; the bytes of that short read still count, and
 * only the stream's bad state tells an error from the end.
 */
#include "engine/base/read_file.h"

#include <fstream>
#include <vector>

namespace kavel {

std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  std::string bytes;
  std::vector<char> chunk(64 * 1024);
  do {
    file.read(chunk.data(), static_cast<std::streamsize>(chunk.size()));
    bytes.append(chunk.data(), static_cast<std::size_t>(file.gcount()));
  } while (file);
  if (file.bad()) return std::nullopt;
  return bytes;
}

}  // namespace kavel
