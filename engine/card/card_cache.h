// A least-recently-used cache of immutable values with a budget in bytes. Any thread.
#pragma once

#include <cstddef>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace kavel {

// An entry costs `Value::Bytes()` plus the length of its key. The newest entry always stays, even
// if it alone exceeds the budget.
template <class Value>
class CardCache {
 public:
  explicit CardCache(std::size_t budget) : budget_(budget) {}

  // Returns the cached value, or caches the result of `make()`. That runs outside the lock, so two
  // threads that miss the same key both call it; the later result is kept.
  template <class Make>
  std::shared_ptr<const Value> FindOrMake(const std::string& key, Make make) {
    if (std::shared_ptr<const Value> found = Find(key)) return found;
    const auto made = std::make_shared<const Value>(make());
    Insert(key, made);
    return made;
  }

 private:
  struct Entry {
    std::size_t Cost() const { return value->Bytes() + key.size(); }

    std::string key;
    std::shared_ptr<const Value> value;
  };
  using Entries = std::list<Entry>;

  std::shared_ptr<const Value> Find(const std::string& key) {
    const std::lock_guard lock(mutex_);
    const auto found = index_.find(key);
    if (found == index_.end()) return nullptr;
    entries_.splice(entries_.begin(), entries_, found->second);
    return found->second->value;
  }

  void Insert(const std::string& key, std::shared_ptr<const Value> value) {
    Entries added = {{key, std::move(value)}};
    Entries dropped;  // freed after the lock is released
    const std::lock_guard lock(mutex_);
    if (const auto older = index_.find(key); older != index_.end()) Drop(older->second, dropped);
    index_.emplace(added.front().key, added.begin());
    total_ += added.front().Cost();
    entries_.splice(entries_.begin(), added);
    while (total_ > budget_ && entries_.size() > 1) Drop(std::prev(entries_.end()), dropped);
  }

  void Drop(typename Entries::iterator entry, Entries& dropped) {
    total_ -= entry->Cost();
    index_.erase(entry->key);
    dropped.splice(dropped.end(), entries_, entry);
  }

  const std::size_t budget_;
  std::mutex mutex_;
  Entries entries_;  // most recently used first
  std::unordered_map<std::string_view, typename Entries::iterator> index_;
  std::size_t total_ = 0;
};

}  // namespace kavel
