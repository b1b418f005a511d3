// What others work out of a catalogue's rows and 3D models and want to find again. A value stays
// with the row or model that it was made from until the catalogue ends or is filled anew. Safe on
// any thread.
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
  // The T that is kept with `source`, a row or 3D model that the catalogue owns; null when there is
  // none.
  template <class T>
  std::shared_ptr<const T> Find(const void* source) const {
    return std::static_pointer_cast<const T>(FindAny({typeid(T), source}));
  }

  // Keeps `value` and answers it; the one that another thread has kept meanwhile stays and is
  // answered instead.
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
