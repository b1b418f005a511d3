// The binary stream through which nodes write to and read from a document file. Little-endian.
// Strings and containers carry their size, so that a damaged file fails the read instead of
// exhausting memory.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "host/values/container.h"
#include "host/values/matrix.h"

namespace host {

class HyperFile {
 public:
  HyperFile() = default;                                               // for writing
  explicit HyperFile(std::string bytes) : bytes_(std::move(bytes)) {}  // for reading

  // Writers return false if the value cannot be written.
  bool WriteInt32(std::int32_t v);
  bool WriteInt64(std::int64_t v);
  bool WriteBool(bool v);
  bool WriteFloat64(double v);
  bool WriteVector(const Vector& v);
  bool WriteMatrix(const Matrix& v);
  bool WriteBytes(std::string_view v);
  bool WriteString(const String& v);
  bool WriteFilename(const Filename& v);
  // Writes the target's GUID.
  bool WriteLink(const BaseLink& v);
  // Also fails if containers are nested more deeply than the reader allows.
  bool WriteContainer(const BaseContainer& v);

  // Readers return false at the end of the data or for invalid data, and leave `v` unchanged.
  bool ReadInt32(std::int32_t& v);
  bool ReadInt64(std::int64_t& v);
  bool ReadBool(bool& v);
  bool ReadFloat64(double& v);
  bool ReadVector(Vector& v);
  bool ReadMatrix(Matrix& v);
  bool ReadBytes(std::string& v);
  bool ReadString(String& v);
  bool ReadFilename(Filename& v);
  // Links stay unresolved until the file's nodes exist: see BaseContainer::RedirectLinks.
  bool ReadLink(BaseLink& v);
  bool ReadContainer(BaseContainer& v);

  // Arrays of plain values. Reading fails if the stored size is not a whole number of elements.
  template <class T>
  bool WriteArray(const std::vector<T>& v) {
    static_assert(std::is_trivially_copyable_v<T>);
    return WriteBytes({reinterpret_cast<const char*>(v.data()), v.size() * sizeof(T)});
  }
  template <class T>
  bool ReadArray(std::vector<T>& v) {
    static_assert(std::is_trivially_copyable_v<T>);
    std::string bytes;
    if (!ReadBytes(bytes) || bytes.size() % sizeof(T) != 0) return false;
    v.resize(bytes.size() / sizeof(T));
    std::copy(bytes.begin(), bytes.end(), reinterpret_cast<char*>(v.data()));
    return true;
  }

  const std::string& Bytes() const { return bytes_; }
  bool AtEnd() const { return position_ >= bytes_.size(); }
  std::size_t BytesLeft() const { return bytes_.size() - position_; }

  // A file for the host's own records, exempt from fault injection, which counts only a module's
  // values.
  static HyperFile OfHost(std::string bytes = {});

 private:
  bool Refused();
  template <class T>
  bool Write(const T& v);
  template <class T>
  bool Read(T& v);
  bool WriteEntries(const BaseContainer& v, int depth);
  bool ReadEntries(BaseContainer& v, int depth);
  bool WriteData(const GeData& v, int depth);
  bool ReadData(GeData& v, int depth);

  std::string bytes_;
  std::size_t position_ = 0;
  std::int32_t values_ = 0;
  bool of_host_ = false;
};

}  // namespace host
