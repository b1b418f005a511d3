// Type and parameter ids of the objects that a projector is built from. Lengths are centimetres.
#pragma once

#include <cstdint>

#include "engine/presets/procedural_preset.h"
#include "plugin/base/param.h"

namespace kavel {

enum PartObjects : std::int32_t {
  kFrameObject = 1067521,
  kOpenBoxObject = 1067570,
  kLensObject = 1068748,
};

inline constexpr Param<double> FRAME_WIDTH{.id = 2000};
inline constexpr Param<double> FRAME_HEIGHT{.id = 2001};
inline constexpr Param<double> FRAME_DEPTH{.id = 2002};
inline constexpr Param<double> FRAME_BAR{.id = 2003};

inline constexpr Param<double> OPENBOX_WIDTH{.id = 2000};  // of the slide
inline constexpr Param<double> OPENBOX_HEIGHT{.id = 2001};
inline constexpr Param<double> OPENBOX_DEPTH{.id = 2002};  // from the lens to the slide
inline constexpr Param<double> OPENBOX_SHIFT_X{.id = 2003};
inline constexpr Param<double> OPENBOX_SHIFT_Y{.id = 2004};
inline constexpr Param<bool> OPENBOX_SLIDE{.id = 2005};
// The picture's corners: along the beam, to the right and up.
inline constexpr Param<host::Vector> OPENBOX_CORNERS[] = {
    {.id = 2010}, {.id = 2011}, {.id = 2012}, {.id = 2013}};
inline constexpr Param<double> OPENBOX_CORNER_SCALE{.id = 2014, .fallback = 1};

inline constexpr Param<LensShape> LENS_TYPE{.id = 1000};
inline constexpr Param<double> LENS_DIAMETER{.id = 1001};
inline constexpr Param<double> LENS_L1{.id = 1002};
inline constexpr Param<double> LENS_L2{.id = 1003};
inline constexpr Param<double> LENS_L3{.id = 1004};
inline constexpr Param<std::int32_t> LENS_SEGMENTS{.id = 1005};
inline constexpr Param<std::int32_t> LENS_BEND_SEGMENTS{.id = 1006};

// Names of the polygon selections for the slide and for the lens glass.
inline constexpr char kSlideSelection[] = "diapo";
inline constexpr char kGlassSelection[] = "Glass";

}  // namespace kavel
