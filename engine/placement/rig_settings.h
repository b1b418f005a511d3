// The rig that a projector stands for, with the frame that carries it. Plain values; thread-safe.
#pragma once

#include <cstdint>
#include <string>

#include "engine/placement/stack_rig.h"

namespace kavel {

// Lengths are centimetres.
struct RigSettings {
  bool tiled = false;        // stacking is on
  std::int32_t rows = 1;     // piled up
  std::int32_t columns = 1;  // side by side
  double vertical_pitch = 0;
  double horizontal_pitch = 0;
  double machine_width = 0;  // the horizontal pitch without the gap
  PitchSource pitch_source = kPitchFromBodyHeight;
  std::int32_t model_stack_limit = 0;  // without a frame
  bool frame_in_use = false;
  bool custom_frame = false;
  std::string frame_name;
  std::int32_t frame_table_limit = -1;  // not positive when it is not published
  std::int32_t frame_hung_limit = -1;
  double unit_count = 1;  // multiplies the rated lumens

  StackGrid Grid() const { return {tiled, rows, columns, vertical_pitch, horizontal_pitch}; }
  // More than one machine.
  bool IsStacked() const { return TilingEnabled(Grid()); }
};

}  // namespace kavel
