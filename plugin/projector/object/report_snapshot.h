// A projector with every machine of its stack, as the crew has to set them up. Main thread. Lengths
// are centimetres; shifts are percentages of half the picture, as the user sees them.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "host/scene/object.h"

namespace kavel {

// Degrees in (-180, 180].
struct SnapshotAngles {
  double heading = 0;
  double pitch = 0;
  double bank = 0;
};

struct StackUnitSnapshot {
  std::int32_t row = 0;
  std::int32_t column = 0;
  host::Vector offset;    // in the rig
  host::Vector position;  // of its lens, in the world
  double shift_h = 0;
  double shift_v = 0;
  // Whether its lens runs out of shift, along which axis, and how far its picture then misses.
  bool has_residual = false;
  bool residual_h = false;
  bool residual_v = false;
  double miss_distance = 0;
  SnapshotAngles angles;  // the same for every machine
};

struct ProjectorSnapshot {
  bool multi = false;
  std::int32_t rows = 1;
  std::int32_t columns = 1;
  double vertical_pitch = 0;
  double horizontal_pitch = 0;
  double shift_h = 0;
  double shift_v = 0;
  // Where an off-centre lens puts the picture without any shift.
  double lens_offset_h = 0;
  double lens_offset_v = 0;
  bool fits = true;              // every machine reaches the common picture
  bool region_has_area = false;  // otherwise the shifts could not be checked
  SnapshotAngles angles;         // of the optical axis, with the bank
  std::vector<StackUnitSnapshot> units;
};

// Nullopt for anything but a projector.
std::optional<ProjectorSnapshot> SnapshotProjectorForReport(const host::BaseObject* object);

// Heading, pitch and bank of a matrix.
SnapshotAngles SnapshotAnglesOf(const host::Matrix& matrix);

}  // namespace kavel
