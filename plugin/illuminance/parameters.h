// The ids and parameters of the luma map, the lux meter and the Sonde. Those of the map that other
// features use are in plugin/base/luma_map_switch.h, the id of the Sonde is in visible_meshes.h.
#pragma once

#include <cstdint>

#include "plugin/base/luma_map_switch.h"
#include "plugin/base/param.h"
#include "plugin/base/visible_meshes.h"

namespace kavel {

inline constexpr std::int32_t kLuxMeterTool = 1069640;

inline constexpr Param<bool> LUMA_SHOW_LEGEND{.id = 2004, .fallback = true};
inline constexpr Param<bool> LUMA_AUTO_RANGE{.id = 2010, .fallback = true};
inline constexpr Param<double> LUMA_MIN_LUX{.id = 2011};
inline constexpr Param<double> LUMA_MAX_LUX{.id = 2012, .fallback = 1000};
inline constexpr Param<bool> LUMA_SHADOWS{.id = 2021, .fallback = true};
inline constexpr Param<double> LUMA_CELL_SIZE{.id = 2022, .fallback = 10};  // cm
inline constexpr Param<std::int32_t> LUMA_EDGE_REFINEMENT{.id = 2023, .fallback = 2};

inline constexpr Param<bool> LUXMETER_SHOW_LUX{.id = 1002, .fallback = true};
inline constexpr Param<bool> LUXMETER_SHOW_DISTANCE{.id = 1003, .fallback = true};
inline constexpr Param<bool> LUXMETER_SHOW_PIXEL_SIZE{.id = 1004, .fallback = true};

inline constexpr Param<bool> SONDE_SHOW_MODEL{.id = 2001, .fallback = true};
inline constexpr Param<bool> SONDE_ALWAYS_SHOW{.id = 2002};  // also while it is not selected
inline constexpr Param<bool> SONDE_OCCLUSION{.id = 2003, .fallback = true};
inline constexpr Param<bool> SONDE_SHOW_PIXEL_SIZE{.id = 2005, .fallback = true};
inline constexpr Param<bool> SONDE_SHOW_LUX{.id = 2006, .fallback = true};
inline constexpr Param<bool> SONDE_SHOW_DISTANCE{.id = 2007, .fallback = true};

}  // namespace kavel
