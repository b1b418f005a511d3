// The nulls that group a projector's generated objects, and the numbering of a stack's units. Any
// thread that may read the scene.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "host/scene/object.h"

namespace kavel {

// Returns null when allocation fails.
host::Owned<host::BaseObject> MakeRootNull(bool custom);

struct StackUnitPlace {
  std::int32_t row = 0;  // 0 at the bottom
  std::int32_t column = 0;

  // Identifies the unit's camera and its gobo; 0 stands for a single machine.
  std::int32_t Number() const;
  // "2.0", as the names of the unit's objects end.
  std::string Label() const;

  friend bool operator==(const StackUnitPlace&, const StackUnitPlace&) = default;
};

host::Owned<host::BaseObject> MakeStackUnitNull(StackUnitPlace place, const host::Vector& position);
// Nullopt unless the object is such a null.
std::optional<StackUnitPlace> StackUnitIndex(const host::BaseObject& object);

// The number of machines in a projector's last build; 1 for null and before the first build.
std::int32_t CountMarkedNulls(const host::BaseObject* projector);

}  // namespace kavel
