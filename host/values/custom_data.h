// Parameter values of a type that a module defines. The module registers a class that allocates,
// copies, compares and stores its records; the host owns the records. Types are registered on the
// main thread at start-up; values are immutable and can be used on any thread.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "host/values/container.h"
#include "host/values/hyper_file.h"

namespace host {

// The id of a data type together with the C++ type of its records.
template <class Record>
struct CustomType {
  std::int32_t id;
};

// Called on whichever thread copies, compares, loads or saves a value.
class CustomDataTypeClass {
 public:
  virtual ~CustomDataTypeClass() = default;

  virtual std::int32_t GetId() const = 0;
  // The name of the type in description files.
  virtual const char* GetResourceSym() const = 0;

  // Returns a record with default values, or null on failure.
  virtual void* AllocData() const = 0;
  virtual void FreeData(void* record) const = 0;
  // These return false if a pointer is null.
  virtual bool CopyData(const void* source, void* destination) const = 0;
  virtual bool WriteData(const void* record, HyperFile* file) const = 0;
  virtual bool ReadData(void* record, HyperFile* file, std::int32_t level) const = 0;
  // Returns -1, 0 or 1. A null record is equal to any other.
  virtual int Compare(const void* a, const void* b) const = 0;
};

// Implements the untyped calls for a copyable record, leaving its comparison and its file format.
template <class Record>
class RecordDataType : public CustomDataTypeClass {
 public:
  explicit RecordDataType(CustomType<Record> type, const char* symbol)
      : id_(type.id), symbol_(symbol) {}

  std::int32_t GetId() const final { return id_; }
  const char* GetResourceSym() const final { return symbol_; }

  void* AllocData() const final { return new Record(); }
  void FreeData(void* record) const final { delete static_cast<Record*>(record); }
  bool CopyData(const void* source, void* destination) const final {
    if (source == nullptr || destination == nullptr) return false;
    *static_cast<Record*>(destination) = Typed(source);
    return true;
  }
  bool WriteData(const void* record, HyperFile* file) const final {
    return record != nullptr && file != nullptr && WriteRecord(Typed(record), *file);
  }
  bool ReadData(void* record, HyperFile* file, std::int32_t level) const final {
    return record != nullptr && file != nullptr &&
           ReadRecord(*static_cast<Record*>(record), *file, level);
  }
  int Compare(const void* a, const void* b) const final {
    return a == nullptr || b == nullptr ? 0 : CompareRecords(Typed(a), Typed(b));
  }

 private:
  virtual int CompareRecords(const Record& a, const Record& b) const = 0;
  // Returning false fails the save.
  virtual bool WriteRecord(const Record& record, HyperFile& file) const = 0;
  // `level` is the disk level the value was saved with. On failure the record is kept as it is.
  virtual bool ReadRecord(Record& record, HyperFile& file, std::int32_t level) const = 0;

  static const Record& Typed(const void* record) { return *static_cast<const Record*>(record); }

  std::int32_t id_;
  const char* symbol_;
};

struct CustomDataTypeRegistration {
  String name;
  std::int32_t info = 0;
  std::unique_ptr<CustomDataTypeClass> instance;
  std::int32_t disk_level = 0;
};
// Returns false, with a console warning, if the instance is null or its id is taken. Every value of
// the type must be gone before the module is unloaded.
[[nodiscard]] bool RegisterCustomDataTypePlugin(CustomDataTypeRegistration registration);
// Returns the id of the registered type with that resource symbol, or 0.
std::int32_t FindCustomDataType(std::string_view symbol);
void ForgetCustomDataTypes();

// What a GeData holds for a custom type. Modules use MakeCustomData and GetCustomData below.
class CustomValue {
 public:
  // A value as a file holds it.
  struct Stored {
    std::int32_t type = 0;
    std::int32_t level = 0;
    std::string bytes;

    friend bool operator==(const Stored&, const Stored&) = default;
  };

  // Returns null if the type is not registered or cannot allocate or copy the record.
  static std::shared_ptr<const CustomValue> CopyOf(std::int32_t type, const void* record);
  // A value of an unregistered type has no record, but is saved again unchanged.
  static std::shared_ptr<const CustomValue> Load(Stored stored);

  ~CustomValue();
  CustomValue(const CustomValue&) = delete;
  CustomValue& operator=(const CustomValue&) = delete;

  // Returns null if the value is of another type.
  const void* RecordOf(std::int32_t type) const { return type == stored_.type ? record_ : nullptr; }
  [[nodiscard]] bool Save(Stored& stored) const;

  friend bool operator==(const CustomValue& a, const CustomValue& b);

 private:
  explicit CustomValue(std::int32_t type);

  std::shared_ptr<const CustomDataTypeRegistration> registration_;
  void* record_ = nullptr;
  Stored stored_;  // level and bytes only while there is no record
};

// Returns a value that holds a copy of `record`, or nil if the type is not registered.
template <class Record>
GeData MakeCustomData(CustomType<Record> type, const Record& record) {
  return GeData(CustomValue::CopyOf(type.id, &record));
}

// Returns null if the value holds anything else. The record lives as long as the value.
template <class Record>
const Record* GetCustomData(const GeData& value, CustomType<Record> type) {
  const CustomValue* custom = value.GetCustomValue();
  return custom == nullptr ? nullptr : static_cast<const Record*>(custom->RecordOf(type.id));
}
template <class Record>
const Record* GetCustomData(GeData&& temporary, CustomType<Record> type) = delete;

// The record lives until the entry is replaced or removed.
template <class Record>
const Record* GetCustomData(const BaseContainer& data, std::int32_t id, CustomType<Record> type) {
  const GeData* value = data.Find(id);
  return value == nullptr ? nullptr : GetCustomData(*value, type);
}

}  // namespace host
