// Whether the luma map is on, for the features that must keep out of its way. Any thread that may
// read the scene.
#pragma once

#include <cstdint>

#include "host/scene/document.h"
#include "plugin/base/param.h"

namespace kavel {

inline constexpr std::int32_t kLumaMapVideoPost = 1069770;
inline constexpr Param<double> LUMA_OPACITY{.id = 2002, .fallback = 0.8};

// The first luma map of the active render settings, also when it is switched off; null if none.
host::BaseVideoPost* FindLumaMapVideoPost(const host::BaseDocument* document);

// True when `view` is the document's active one and shows a luma map that is not fully transparent.
bool IsLumaMapShownInView(const host::BaseDocument* document, const host::BaseDraw* view);

}  // namespace kavel
