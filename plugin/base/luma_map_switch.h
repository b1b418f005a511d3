// Whether the luma map is on, for the features that must keep out of its way. Any thread that may
// read the scene.
#pragma once

#include <cstdint>
#include <memory>

#include "host/pictures/gradient.h"
#include "host/scene/document.h"
#include "plugin/base/param.h"

namespace kavel {

inline constexpr std::int32_t kLumaMapVideoPost = 1069770;
inline constexpr std::int32_t LUMA_GRADIENT = 2001;  // a host::Gradient
inline constexpr Param<double> LUMA_OPACITY{.id = 2002, .fallback = 0.8};
inline constexpr Param<bool> LUMA_SHOW_UNLIT{.id = 2003};

// The first luma map of the active render settings, also when it is switched off; null if none.
host::BaseVideoPost* FindLumaMapVideoPost(const host::BaseDocument* document);

// The view's own switch for the map.
bool WantsLightMap(const host::BaseDraw& view);

// A gradient parameter, ready for sampling. Null if the value is no gradient or cannot be prepared.
std::unique_ptr<host::Gradient> PrepareGradient(const host::GeData& value,
                                                const host::BaseDocument* document);

// True when `view` is the document's active one and shows a luma map that is not fully transparent.
bool IsLumaMapShownInView(const host::BaseDocument* document, const host::BaseDraw* view);

}  // namespace kavel
