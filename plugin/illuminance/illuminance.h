// How many lux land where: the luma map in views and renders, the lux meter, and probes that stay
// in the scene. Other features include this header and no other of the folder.
#pragma once

#include "plugin/illuminance/lit_projectors.h"
#include "plugin/illuminance/luma_overlay.h"
#include "plugin/illuminance/lux_measure.h"
#include "plugin/illuminance/parameters.h"

namespace kavel {

// Each returns false when the host refuses the class.
[[nodiscard]] bool RegisterLuxMeterTool();
[[nodiscard]] bool RegisterSondeObject();
[[nodiscard]] bool RegisterLumaMapVideoPost();

}  // namespace kavel
