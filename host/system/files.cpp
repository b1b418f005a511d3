#include "host/system/files.h"

#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <fstream>
#include <iterator>

#include "host/system/faults.h"
#include "host/system/ram_disk.h"

namespace host {
namespace {

// Whether the path stands for an open descriptor of this process, as "/dev/fd/1" does.
bool IsDescriptor(const std::filesystem::path& file) {
  std::error_code none;
  return (std::filesystem::is_regular_file(file, none) || std::filesystem::is_other(file, none)) &&
         std::filesystem::equivalent(file.parent_path(), "/dev/fd", none);
}

// Follows symbolic links, also to a file that does not exist yet, but not beyond a descriptor.
std::filesystem::path TargetOf(std::filesystem::path file) {
  constexpr int kMostLinks = 40;
  std::error_code none;
  for (int i = 0; i < kMostLinks && std::filesystem::is_symlink(file, none); ++i) {
    if (IsDescriptor(file)) break;
    file = file.parent_path() / std::filesystem::read_symlink(file, none);
  }
  return file;
}

// Renaming would also replace a file that is write-protected. Root may write to any file, so its
// permissions count as well.
bool IsWriteProtected(const std::filesystem::path& file) {
  using enum std::filesystem::perms;
  std::error_code error;
  const std::filesystem::file_status status = std::filesystem::status(file, error);
  if (status.type() == std::filesystem::file_type::not_found) return false;
  return (status.permissions() & (owner_write | group_write | others_write)) == none ||
         access(file.c_str(), W_OK) != 0;
}

std::filesystem::path PathBeside(const std::filesystem::path& file) {
  static std::atomic<unsigned> number = 0;
  std::filesystem::path beside = file;
  beside += "." + std::to_string(getpid()) + "-" + std::to_string(++number) + ".new";
  return beside;
}

bool Write(const std::filesystem::path& file, std::string_view bytes) {
  std::ofstream out(file, std::ios::binary | std::ios::trunc);
  out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  out.close();
  return out.good();
}

// Opened by its name, redirected output would be overwritten from its start.
bool WriteToDescriptor(int number, std::string_view bytes) {
  std::FILE* out = fdopen(dup(number), "w");
  if (out == nullptr) return false;
  const bool written = std::fwrite(bytes.data(), 1, bytes.size(), out) == bytes.size();
  return std::fclose(out) == 0 && written;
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
  const std::filesystem::path target = TargetOf(file);
  if (IsDescriptor(target)) return WriteToDescriptor(std::stoi(target.filename()), bytes);
  if (IsWriteProtected(target)) return false;
  std::error_code error;
  if (std::filesystem::is_other(target, error)) return Write(target, bytes);
  const std::filesystem::path written = PathBeside(target);
  if (Write(written, bytes)) {
    std::filesystem::rename(written, target, error);
    if (!error) return true;
  }
  std::filesystem::remove(written, error);
  return false;
}

}  // namespace host
