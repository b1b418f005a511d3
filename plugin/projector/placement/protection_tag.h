// The protection tags that keep the user from scaling a projector or moving its camera. Any thread
// that may use the object.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

#include "host/scene/object.h"
#include "plugin/base/param.h"

namespace kavel {

// 1 locks.
inline constexpr Param<std::int32_t> PROTECTION_POSITION{.id = 1000};
inline constexpr Param<std::int32_t> PROTECTION_SCALE{.id = 1001};
inline constexpr Param<std::int32_t> PROTECTION_ROTATION{.id = 1002};

// Gives a projector an unlisted tag that locks only its scale, or updates the tag that it has.
void EnsureProtectionTag(host::BaseObject& object);
// Unlocks the rotation, which the tags of older documents lock.
void UpdateProtectionTag(host::BaseObject& object);

// Lifts locks of the object's first protection tag for the length of a scope.
class LiftedProtection {
 public:
  LiftedProtection(host::BaseObject& object, std::initializer_list<Param<std::int32_t>> locks);
  ~LiftedProtection();
  LiftedProtection(const LiftedProtection&) = delete;
  LiftedProtection& operator=(const LiftedProtection&) = delete;

 private:
  host::BaseTag* tag_;
  std::vector<std::pair<Param<std::int32_t>, std::int32_t>> lifted_;
};

}  // namespace kavel
