/*
 * Writes values to a byte string and reads them back in the same order from a moving position.
 * Plain values are raw memory, byte strings carry their length, and container entries carry a type
 * tag, so a container can be read without knowing its contents. Containers recurse through
 * WriteEntries and WriteData, or ReadEntries and ReadData, with a depth count. Calls report
 * failure by returning false; what was written or read before that is not undone, except for the
 * length in ReadBytes.
 */
#include "host/values/hyper_file.h"

#include <bit>
#include <cstring>

#include "host/system/faults.h"
#include "host/values/custom_data.h"

namespace host {
namespace {

// Numbers are copied in memory order, so a machine with the other byte order would produce and
// expect different files.
static_assert(std::endian::native == std::endian::little);

// Bounds the recursion, so that deeply nested or damaged data fails instead of exhausting the
// stack. The outermost container has depth 0 and depth 100 is still accepted, which allows 101
// levels.
constexpr int kDeepestContainer = 100;

// Type tags of values. They are stored in files, so the numbers must not change.
enum DataCode : std::int32_t {
  kNil = 0,
  kBool = 1,
  kInt32 = 2,
  kInt64 = 3,
  kFloat64 = 4,
  kVector = 5,
  kString = 6,
  kFilename = 7,
  kLink = 8,
  kContainer = 9,
  kNullString = 10,
  kCustom = 11,
};

// Joins several lambdas into one object with an overload for each type, as std::visit needs.
template <class... Cases>
struct Either : Cases... {
  using Cases::operator()...;
};

}  // namespace

HyperFile HyperFile::OfHost(std::string bytes) {
  HyperFile file(std::move(bytes));
  file.of_host_ = true;
  return file;
}

// The counter goes up for each plain value, read or written, and gives FailsNow the value's index.
// Files of the host stop at the first test and are not counted.
bool HyperFile::Refused() {
  return !of_host_ && FailsNow(Fault::kHyperFileValue, values_++);
}

template <class T>
bool HyperFile::Write(const T& v) {
  if (Refused()) return false;
  bytes_.append(reinterpret_cast<const char*>(&v), sizeof v);
  return true;
}

template <class T>
bool HyperFile::Read(T& v) {
  // On failure neither the target nor the position changes. The size is checked before copying, so
  // the read cannot run past the end.
  if (Refused() || BytesLeft() < sizeof v) return false;
  // The position need not be aligned for the type, so the bytes are copied rather than read
  // through a cast pointer.
  std::memcpy(&v, bytes_.data() + position_, sizeof v);
  position_ += sizeof v;
  return true;
}

bool HyperFile::WriteInt32(std::int32_t v) {
  return Write(v);
}
bool HyperFile::WriteInt64(std::int64_t v) {
  return Write(v);
}
bool HyperFile::WriteBool(bool v) {
  return Write(static_cast<std::uint8_t>(v));
}
bool HyperFile::WriteFloat64(double v) {
  return Write(v);
}
bool HyperFile::WriteVector(const Vector& v) {
  return Write(v);
}
bool HyperFile::WriteMatrix(const Matrix& v) {
  return Write(v);
}

bool HyperFile::ReadInt32(std::int32_t& v) {
  return Read(v);
}
bool HyperFile::ReadInt64(std::int64_t& v) {
  return Read(v);
}
bool HyperFile::ReadFloat64(double& v) {
  return Read(v);
}
bool HyperFile::ReadVector(Vector& v) {
  return Read(v);
}
bool HyperFile::ReadMatrix(Matrix& v) {
  return Read(v);
}

// Goes through a byte, because copying any value but 0 or 1 into a bool is undefined.
bool HyperFile::ReadBool(bool& v) {
  std::uint8_t byte = 0;
  if (!Read(byte)) return false;
  v = byte != 0;
  return true;
}

// The length comes first as 64 bits: "abc" takes 8 + 3 = 11 bytes.
bool HyperFile::WriteBytes(std::string_view v) {
  if (!Write(static_cast<std::uint64_t>(v.size()))) return false;
  bytes_.append(v);
  return true;
}

bool HyperFile::ReadBytes(std::string& v) {
  const std::size_t start = position_;
  std::uint64_t size = 0;
  if (!Read(size)) return false;
  // A damaged length is caught before any memory is allocated for it, and the position goes back
  // to the start of the length.
  if (size > BytesLeft()) {
    position_ = start;
    return false;
  }
  v.assign(bytes_, position_, size);
  position_ += size;
  return true;
}

bool HyperFile::WriteString(const String& v) {
  return WriteBytes(v.Utf8());
}

bool HyperFile::ReadString(String& v) {
  std::string text;
  if (!ReadBytes(text)) return false;
  v = String(text);
  return true;
}

bool HyperFile::WriteFilename(const Filename& v) {
  // This relies on paths being stored as char strings, as on POSIX systems.
  return WriteBytes(v.native());
}

bool HyperFile::ReadFilename(Filename& v) {
  std::string text;
  if (!ReadBytes(text)) return false;
  v = Filename(text);
  return true;
}

bool HyperFile::WriteLink(const BaseLink& v) {
  // A link whose target is gone is saved as 0, which ReadLink turns into an empty link.
  return Write(v.Target() == nullptr ? std::uint64_t(0) : v.TargetGuid());
}

bool HyperFile::ReadLink(BaseLink& v) {
  std::uint64_t guid = 0;
  if (!Read(guid)) return false;
  v = guid == 0 ? BaseLink() : BaseLink::ToGuid(guid);
  return true;
}

bool HyperFile::WriteContainer(const BaseContainer& v) {
  return WriteEntries(v, 0);
}

bool HyperFile::ReadContainer(BaseContainer& v) {
  // Reads into a local container, so the caller's one is untouched if the data ends early.
  BaseContainer read;
  if (!ReadEntries(read, 0)) return false;
  v = std::move(read);
  return true;
}

// The layout is own id, entry count, then id, tag and value for each entry. One int32 entry makes
// 4 + 4 + 4 + 4 + 4 = 20 bytes.
bool HyperFile::WriteEntries(const BaseContainer& v, int depth) {
  if (depth > kDeepestContainer) return false;
  bool written = WriteInt32(v.GetId()) && WriteInt32(static_cast<std::int32_t>(v.Size()));
  for (const BaseContainer::Entry& entry : v.Entries()) {
    // After the first failure the remaining entries are skipped, since the condition stops at a
    // false.
    written = written && WriteInt32(entry.id) && WriteData(entry.value, depth);
  }
  return written;
}

bool HyperFile::ReadEntries(BaseContainer& v, int depth) {
  std::int32_t own_id = 0;
  std::int32_t count = 0;
  if (depth > kDeepestContainer || !ReadInt32(own_id) || !ReadInt32(count) || count < 0) {
    return false;
  }
  v.SetId(own_id);
  // No memory is reserved for the count, so one that is too large simply fails when the bytes run
  // out. If an id occurs twice, the later value wins in the earlier place.
  for (std::int32_t i = 0; i < count; ++i) {
    std::int32_t id = 0;
    GeData value;
    if (!ReadInt32(id) || !ReadData(value, depth)) return false;
    v.SetData(id, std::move(value));
  }
  return true;
}

bool HyperFile::WriteData(const GeData& v, int depth) {
  return std::visit(
      Either{
          [&](std::monostate) { return WriteInt32(kNil); },
          [&](bool b) { return WriteInt32(kBool) && WriteBool(b); },
          [&](std::int32_t i) { return WriteInt32(kInt32) && WriteInt32(i); },
          [&](std::int64_t i) { return WriteInt32(kInt64) && WriteInt64(i); },
          [&](double d) { return WriteInt32(kFloat64) && WriteFloat64(d); },
          [&](const Vector& p) { return WriteInt32(kVector) && WriteVector(p); },
          [&](const String& s) {
            // A null string has its own tag and no content, which keeps it distinct from an empty
            // one after loading.
            return s.IsNull() ? WriteInt32(kNullString) : WriteInt32(kString) && WriteString(s);
          },
          [&](const Filename& f) { return WriteInt32(kFilename) && WriteFilename(f); },
          [&](const BaseLink& link) { return WriteInt32(kLink) && WriteLink(link); },
          [&](const std::shared_ptr<const BaseContainer>& inside) {
            return WriteInt32(kContainer) && WriteEntries(*inside, depth + 1);
          },
          [&](const std::shared_ptr<const CustomValue>& custom) {
            CustomValue::Stored stored;
            // Saving comes first, so a value that fails to save leaves no tag behind.
            return custom->Save(stored) && WriteInt32(kCustom) && WriteInt32(stored.type) &&
                   WriteInt32(stored.level) && WriteBytes(stored.bytes);
          },
      },
      v.Stored());
}

bool HyperFile::ReadData(GeData& v, int depth) {
  // Reads into a fresh value with the given member function and stores it only on success. The
  // type of the first argument decides which type the result holds.
  const auto take = [&](auto value, auto read) {
    if (!(this->*read)(value)) return false;
    v = GeData(std::move(value));
    return true;
  };
  std::int32_t code = 0;
  if (!ReadInt32(code)) return false;
  switch (code) {
    case kNil:
      v = GeData();
      return true;
    case kBool:
      return take(bool(), &HyperFile::ReadBool);
    case kInt32:
      return take(std::int32_t(), &HyperFile::ReadInt32);
    case kInt64:
      return take(std::int64_t(), &HyperFile::ReadInt64);
    case kFloat64:
      return take(double(), &HyperFile::ReadFloat64);
    case kVector:
      return take(Vector(), &HyperFile::ReadVector);
    case kString:
      return take(String(), &HyperFile::ReadString);
    case kNullString:
      v = GeData(String());
      return true;
    case kFilename:
      return take(Filename(), &HyperFile::ReadFilename);
    case kLink:
      return take(BaseLink(), &HyperFile::ReadLink);
    case kContainer: {
      BaseContainer inside;
      if (!ReadEntries(inside, depth + 1)) return false;
      v = GeData(inside);
      return true;
    }
    case kCustom: {
      CustomValue::Stored stored;
      if (!ReadInt32(stored.type) || !ReadInt32(stored.level) || !ReadBytes(stored.bytes)) {
        return false;
      }
      // Data of an unregistered type does not fail the read: the value keeps its bytes for the
      // next save.
      v = GeData(CustomValue::Load(std::move(stored)));
      return true;
    }
    default:
      // The length of an unknown value cannot be known, so it cannot be skipped and the read ends
      // here.
      return false;
  }
}

}  // namespace host
