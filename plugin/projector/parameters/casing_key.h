// The casing of a custom projector. Its material is made only once the edits have paused, so the
// projector stores the key that the material was last made for. Any thread.
#pragma once

#include <optional>

#include "plugin/materials/materials.h"

namespace kavel {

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
