// The aim as a projector's container keeps it, for copies that are made without the records. Any
// thread that may use the object.
#pragma once

#include <optional>

#include "engine/beam/aim.h"
#include "plugin/base/param.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

inline constexpr Param<host::BaseContainer> PROJECTOR_AIM_DATA{.id = 1068537};

// World points. A zero vector counts as absent.
struct HoldAnchor {
  host::Vector position;  // the lens anchor, or else the object's origin
  HoldMode mode = HoldMode::kNone;
  std::optional<host::Vector> target;
  std::optional<host::Vector> lens_anchor;
};

void StoreAimData(const Placement& placement);
// Nullopt when no position is stored.
std::optional<HoldAnchor> ReadHoldAnchor(const host::BaseContainer& data);

// The state that keeps the picture from spinning near the vertical. Only a valid one is stored.
AimState ReadAimUpState(const host::BaseContainer& data);
void StoreAimUpState(host::BaseContainer& data, const AimState& state);

}  // namespace kavel
