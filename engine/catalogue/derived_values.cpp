/*
 * Stores type-erased values under a mutex, keyed by type and source address, so the casts in the
 * header's templates get back the type that was stored.
 */
#include "engine/catalogue/derived_values.h"

namespace kavel {

std::shared_ptr<const void> DerivedValues::FindAny(const Key& key) const {
  const std::lock_guard lock(mutex_);
  const auto found = values_.find(key);
  return found == values_.end() ? nullptr : found->second;
}

std::shared_ptr<const void> DerivedValues::KeepAny(const Key& key,
                                                   std::shared_ptr<const void> value) {
  const std::lock_guard lock(mutex_);
  // Inserting does nothing if the key exists, so callers that raced share the first value.
  return values_.insert({key, std::move(value)}).first->second;
}

}  // namespace kavel
