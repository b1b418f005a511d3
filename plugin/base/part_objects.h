// Type and parameter ids of the objects that a projector is built from. Lengths are centimetres.
#pragma once

#include <cstdint>

namespace kavel {

enum PartObjects : std::int32_t {
  kFrameObject = 1067521,
  kOpenBoxObject = 1067570,
  kLensObject = 1068748,
};

enum FrameParameters : std::int32_t {
  FRAME_WIDTH = 2000,
  FRAME_HEIGHT = 2001,
  FRAME_DEPTH = 2002,
  FRAME_BAR = 2003,
};

enum OpenBoxParameters : std::int32_t {
  OPENBOX_WIDTH = 2000,  // width of the slide
  OPENBOX_HEIGHT = 2001,
  OPENBOX_DEPTH = 2002,  // from the lens to the slide
  OPENBOX_SHIFT_X = 2003,
  OPENBOX_SHIFT_Y = 2004,
  OPENBOX_SLIDE = 2005,
  OPENBOX_CORNERS = 2010,  // to 2013: picture corners (along beam, right, up)
  OPENBOX_CORNER_SCALE = 2014,
};

enum LensParameters : std::int32_t {
  LENS_TYPE = 1000,  // a LensShape
  LENS_DIAMETER = 1001,
  LENS_L1 = 1002,
  LENS_L2 = 1003,
  LENS_L3 = 1004,
  LENS_SEGMENTS = 1005,
  LENS_BEND_SEGMENTS = 1006,
};

// Names of the polygon selections for the slide and for the lens glass.
inline constexpr char kSlideSelection[] = "diapo";
inline constexpr char kGlassSelection[] = "Glass";

}  // namespace kavel
