// What nodes write into a document's file and read back, value after value.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "host/values/vector.h"

namespace host {

class HyperFile {
 public:
  HyperFile() = default;                                 // for writing
  explicit HyperFile(std::string bytes) : bytes_(std::move(bytes)) {}  // for reading

  // False when the file refuses the value.
  bool WriteInt32(std::int32_t v);
  bool WriteInt64(std::int64_t v);
  bool WriteBool(bool v);
  bool WriteFloat64(double v);
  bool WriteVector(const Vector& v);
  bool WriteBytes(std::string_view v);

  // False past the end; `v` is then untouched.
  bool ReadInt32(std::int32_t& v);
  bool ReadInt64(std::int64_t& v);
  bool ReadBool(bool& v);
  bool ReadFloat64(double& v);
  bool ReadVector(Vector& v);
  bool ReadBytes(std::string& v);

  const std::string& Bytes() const { return bytes_; }
  bool AtEnd() const { return position_ >= bytes_.size(); }

 private:
  bool Append(const void* data, std::size_t size);
  bool Take(void* data, std::size_t size);

  std::string bytes_;
  std::size_t position_ = 0;
};

}  // namespace host
