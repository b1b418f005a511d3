// A cache of values computed from a catalogue's rows and 3D models. Each value is keyed by its
// source and lives until the catalogue is destroyed or reloaded. Thread-safe.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <mutex>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>
#include <utility>

namespace kavel {

class DerivedValues {
 public:
  // Returns the T cached for `source`, a row or 3D model owned by the catalogue, or null.
  template <class T>
  std::shared_ptr<const T> Find(const void* source) const {
    return std::static_pointer_cast<const T>(FindAny({typeid(T), source}));
  }

  // Caches `value` and returns it. If another thread cached one first, returns that one instead.
  template <class T>
  std::shared_ptr<const T> Keep(const void* source, std::shared_ptr<const T> value) {
    return std::static_pointer_cast<const T>(KeepAny({typeid(T), source}, std::move(value)));
  }

 private:
  struct Key {
    std::type_index type;
    const void* source;

    friend bool operator==(const Key&, const Key&) = default;
  };
  struct HashOfKey {
    std::size_t operator()(const Key& key) const {
      return std::hash<std::type_index>()(key.type) ^ std::hash<const void*>()(key.source);
    }
  };

  std::shared_ptr<const void> FindAny(const Key& key) const;
  std::shared_ptr<const void> KeepAny(const Key& key, std::shared_ptr<const void> value);

  mutable std::mutex mutex_;
  std::unordered_map<Key, std::shared_ptr<const void>, HashOfKey> values_;
};

}  // namespace kavel
