// Parameter containers: values of any type under integer ids, in insertion order. Reads are safe on
// any thread while nobody writes.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <variant>
#include <vector>

#include "host/values/link.h"
#include "host/values/string.h"
#include "host/values/vector.h"

namespace host {

class BaseContainer;
class CustomValue;

using Filename = std::filesystem::path;

// A value of any type, or nil. bool, int32 and float convert into each other (a float is truncated
// and clamped to the integer's range); any other mismatch returns the caller's default.
class GeData {
 public:
  using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, double, Vector,
                             String, Filename, BaseLink, std::shared_ptr<const BaseContainer>,
                             std::shared_ptr<const CustomValue>>;

  GeData() = default;
  GeData(bool v) : value_(v) {}
  GeData(std::int32_t v) : value_(v) {}
  GeData(std::int64_t v) : value_(v) {}
  GeData(double v) : value_(v) {}
  GeData(const Vector& v) : value_(v) {}
  GeData(String v) : value_(std::move(v)) {}
  GeData(const char* utf8) : value_(String(utf8)) {}
  GeData(Filename v) : value_(std::move(v)) {}
  GeData(BaseLink v) : value_(std::move(v)) {}
  GeData(const BaseContainer& v);
  // Nil for null. See host/values/custom_data.h.
  explicit GeData(std::shared_ptr<const CustomValue> v);
  // A node pointer would convert to bool; store a BaseLink instead.
  template <class T>
  GeData(T*) = delete;

  bool IsNil() const { return std::holds_alternative<std::monostate>(value_); }
  bool GetBool(bool fallback = false) const;
  std::int32_t GetInt32(std::int32_t fallback = 0) const;
  std::int64_t GetInt64(std::int64_t fallback = 0) const;
  double GetFloat(double fallback = 0) const;
  Vector GetVector(const Vector& fallback = {}) const;
  String GetString(const String& fallback = {}) const;
  Filename GetFilename(const Filename& fallback = {}) const;
  BaseLink GetLink() const;
  // Null when it holds no container.
  const BaseContainer* GetContainer() const;
  const CustomValue* GetCustomValue() const;

  // The stored value, without conversion.
  const Value& Stored() const { return value_; }

  friend bool operator==(const GeData& a, const GeData& b);

 private:
  Value value_;
};

class BaseContainer {
 public:
  explicit BaseContainer(std::int32_t id = 0) : id_(id) {}

  std::int32_t GetId() const { return id_; }
  void SetId(std::int32_t id) { id_ = id; }

  // An absent value differs from a stored 0 and from a stored nil.
  bool Has(std::int32_t id) const { return Find(id) != nullptr; }
  const GeData* Find(std::int32_t id) const;
  GeData GetData(std::int32_t id) const;
  void SetData(std::int32_t id, GeData value);
  void Remove(std::int32_t id);
  void Clear();

  bool GetBool(std::int32_t id, bool fallback = false) const;
  std::int32_t GetInt32(std::int32_t id, std::int32_t fallback = 0) const;
  std::int64_t GetInt64(std::int32_t id, std::int64_t fallback = 0) const;
  double GetFloat(std::int32_t id, double fallback = 0) const;
  Vector GetVector(std::int32_t id, const Vector& fallback = {}) const;
  String GetString(std::int32_t id, const String& fallback = {}) const;
  Filename GetFilename(std::int32_t id, const Filename& fallback = {}) const;
  BaseList2D* GetLink(std::int32_t id, const BaseDocument* document, std::int32_t type = 0) const;
  // Returns a copy; to change it, store the modified copy back.
  BaseContainer GetContainer(std::int32_t id) const;

  // Values of `source` replace those of the same id; the others stay.
  void Merge(const BaseContainer& source);
  // Replaces every link with `redirect(link)`, including links in nested containers.
  void RedirectLinks(const std::function<BaseLink(const BaseLink&)>& redirect);

  std::size_t Size() const { return entries_.size(); }
  struct Entry {
    std::int32_t id;
    GeData value;
    friend bool operator==(const Entry&, const Entry&) = default;
  };
  const std::vector<Entry>& Entries() const { return entries_; }

  // Compares ids and values, ignoring their order.
  friend bool operator==(const BaseContainer& a, const BaseContainer& b);

 private:
  // Returns the entry's index, or the number of entries if the id is absent.
  std::size_t PlaceOf(std::int32_t id) const;
  std::size_t SlotOf(std::int32_t id) const;
  void IndexEntries();

  std::int32_t id_ = 0;
  std::vector<Entry> entries_;
  // A hash table, by id, of indices into `entries_` plus one. Empty while there are few entries.
  std::vector<std::uint32_t> slots_;
};

}  // namespace host
