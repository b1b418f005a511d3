// Reads the settings of a "Luma Map" video post, and makes its default gradient. Any thread that
// may read the scene.
#pragma once

#include <optional>
#include <vector>

#include "engine/luma/map_settings.h"
#include "host/scene/document.h"

namespace kavel {

// Nullopt if either argument is null, the post is switched off or its gradient is unusable.
std::optional<LumaMapSettings> ReadLumaMapSettings(const host::BaseVideoPost* post,
                                                   const host::BaseDocument* document);
// Reads the first luma map of the active render settings; a later one never stands in for it.
std::optional<LumaMapSettings> ReadDocumentLumaMapSettings(const host::BaseDocument* document);

// As a parameter value; nil if the host cannot make a gradient.
host::GeData MakeDefaultLumaGradient();

// The colour table of a gradient parameter. Nullopt if the value is no gradient or cannot be
// prepared for rendering.
std::optional<std::vector<Rgb>> SampleLumaGradient(const host::GeData& gradient,
                                                   const host::BaseDocument* document);

struct GradientSample {
  Rgb rgb;      // as the host evaluates it
  Rgb rgb_lut;  // through the colour table
};
// The default gradient at `t`; nullopt if it cannot be made.
std::optional<GradientSample> LumaDefaultGradient(double t);

}  // namespace kavel
