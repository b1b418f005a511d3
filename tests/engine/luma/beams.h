// A beam from the origin along +Y: 8000 lumens on a picture of 4 x 2 m at 8 m, from a point source.
#pragma once

#include <functional>

#include "engine/luma/luma_beam.h"

namespace kavel {

inline ProjectorLightSource TestSource() {
  return FillProjectorLightSource(
      "", {}, {.forward = {0, 1, 0}, .right = {1, 0, 0}, .up = {0, 0, 1}},
      {.screen_width = 4, .aspect = 0.5, .throw_ratio = 2, .screen_distance = 8, .lumens = 8000});
}

inline void SerialLoop(int count, const std::function<void(int)>& body) {
  for (int i = 0; i < count; ++i) body(i);
}

}  // namespace kavel
