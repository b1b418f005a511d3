/*
 * Samples the luma map's colour table at a scale position.
 */
#include "engine/beam/luma_scale.h"

namespace kavel {

Rgb LumaScaleColour(const LumaMapSettings& settings, double t) {
  return SampleColourStops(settings.colour_table, t);
}

}  // namespace kavel
