/*
 * Creates and adjusts the tag that locks a projector's scale, and suspends locks while the plug-in
 * itself writes to the object.
 */
#include "plugin/projector/placement/protection_tag.h"

#include "plugin/base/node_bits.h"

namespace kavel {

void EnsureProtectionTag(host::BaseObject& object) {
  if (object.GetTag(host::Tprotection) != nullptr) {
    UpdateProtectionTag(object);
    return;
  }
  host::BaseTag* tag = object.MakeTag(host::Tprotection);
  if (tag == nullptr) return;
  Set(*tag, PROTECTION_POSITION, 0);
  Set(*tag, PROTECTION_ROTATION, 0);
  Set(*tag, PROTECTION_SCALE, 1);
  tag->ChangeNBit(NBIT_UNLISTED, true);
}

void UpdateProtectionTag(host::BaseObject& object) {
  host::BaseTag* tag = object.GetTag(host::Tprotection);
  // A missing value counts as locked, so that an explicit 0 gets written.
  if (tag != nullptr && GetOr(tag->Data(), PROTECTION_ROTATION, 1) != 0) {
    Set(*tag, PROTECTION_ROTATION, 0);
  }
}

LiftedProtection::LiftedProtection(host::BaseObject& object,
                                   std::initializer_list<Param<std::int32_t>> locks)
    : tag_(object.GetTag(host::Tprotection)) {
  if (tag_ == nullptr) return;
  for (const Param<std::int32_t>& lock : locks) {
    const std::int32_t value = Get(*tag_, lock);
    // Only locks that were set are noted, so the destructor puts back exactly what was lifted.
    if (value == 0) continue;
    lifted_.emplace_back(lock, value);
    Set(*tag_, lock, 0);
  }
}

LiftedProtection::~LiftedProtection() {
  // Without a tag the list is empty, so tag_ is not dereferenced. The tag must outlive this scope.
  for (const auto& [lock, value] : lifted_) Set(*tag_, lock, value);
}

}  // namespace kavel
