#include "host/system/files.h"

#include <unistd.h>

#include <atomic>
#include <fstream>
#include <iterator>

#include "host/system/faults.h"
#include "host/system/ram_disk.h"

namespace host {
namespace {

std::filesystem::path PathBeside(const std::filesystem::path& file) {
  static std::atomic<unsigned> number = 0;
  std::filesystem::path beside = file;
  beside += "." + std::to_string(getpid()) + "-" + std::to_string(++number) + ".new";
  return beside;
}

bool WriteNew(const std::filesystem::path& file, std::string_view bytes) {
  std::ofstream out(file, std::ios::binary | std::ios::trunc);
  out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  out.close();
  return out.good();
}

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
  if (FailsNow(Fault::kFileRead)) return {};
  if (IsOnRamDisk(file)) return ReadRamDiskFile(file);
  std::error_code error;
  if (!std::filesystem::is_regular_file(file, error)) return {};
  std::ifstream in(file, std::ios::binary);
  std::string bytes(std::istreambuf_iterator<char>(in), {});
  if (!in.is_open() || in.bad()) return {};
  return bytes;
}

bool WriteFile(const std::filesystem::path& file, std::string_view bytes) {
  if (FailsNow(Fault::kFileWrite)) return false;
  if (IsOnRamDisk(file)) return WriteRamDiskFile(file, bytes);
  const std::filesystem::path written = PathBeside(file);
  std::error_code error;
  if (WriteNew(written, bytes)) {
    std::filesystem::rename(written, file, error);
    if (!error) return true;
  }
  std::filesystem::remove(written, error);
  return false;
}

}  // namespace host
