// Pointer and keyboard helpers that the view's input and its drags share. Main thread.
#pragma once

#include <cstdint>

#include "engine/math/vector3d.h"
#include "host/system/input.h"

namespace kavel {

struct Pixel {
  std::int32_t x = 0;
  std::int32_t y = 0;
};

// Truncates, as the hit tests expect.
inline Pixel PixelUnder(Point2 pointer) {
  return {static_cast<std::int32_t>(pointer.x), static_cast<std::int32_t>(pointer.y)};
}

// The modifier keys that are down now; none if the keyboard cannot be read.
inline std::int32_t HeldQualifier() {
  host::BaseContainer state;
  if (!host::GetInputState(host::BFM_INPUT_KEYBOARD, 0, state)) return 0;
  return state.GetInt32(host::BFM_INPUT_QUALIFIER);
}

}  // namespace kavel
