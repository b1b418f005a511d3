// The casing of a custom projector. Its material is made only once the edits have paused, so the
// projector stores the key that the material was last made for. Any thread.
#pragma once

#include <optional>

#include "plugin/base/param.h"
#include "plugin/materials/materials.h"

namespace kavel {

// The stored key.
inline constexpr Param<bool> CASING_KEY_STORED{.id = 9040};
inline constexpr Param<host::Vector> CASING_KEY_BODY{.id = 9041};  // width, height, depth
inline constexpr Param<host::Vector> CASING_KEY_LENS{.id = 9042};  // x, y, diameter
inline constexpr Param<host::Vector> CASING_KEY_COLOUR{.id = 9043, .fallback = kNoTint};

// Stands in for lens sizes that are not positive.
inline constexpr LensPreset kUsualLens = {.Diameter = 10, .L1 = 5, .L2 = 20, .L3 = 15};

CasingParametersCm ReadCustomCasing(const host::BaseContainer& data);

// The key of the parameters as they are now, with the lens kept on the body's face.
CasingKey ReadCasingKey(const host::BaseContainer& data);

// Nullopt when no usable key is stored.
std::optional<CasingKey> ReadStoredCasingKey(const host::BaseContainer& data);
void StoreCasingKey(host::BaseContainer& data, const CasingKey& key);

// Whether both keys lead to the same material.
bool SameCasingKey(const CasingKey& a, const CasingKey& b);

}  // namespace kavel
