// An open POSIX file that is closed with its owner.
#pragma once

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>

namespace kavel {

class FileDescriptor {
 public:
  // `flags` are those of open(2). Child processes do not inherit the file.
  FileDescriptor(const std::filesystem::path& path, int flags)
      : number_(open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
  ~FileDescriptor() {
    if (IsOpen()) close(number_);
  }
  FileDescriptor(const FileDescriptor&) = delete;
  FileDescriptor& operator=(const FileDescriptor&) = delete;

  bool IsOpen() const { return number_ >= 0; }
  int Number() const { return number_; }

 private:
  int number_;
};

}  // namespace kavel
