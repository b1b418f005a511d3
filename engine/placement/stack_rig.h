// Stacked rigs: identical projectors (units) in rows and columns, whose pictures are converged by
// lens shift. Computes their layout, pitch and totals. Plain values; thread-safe.
#pragma once

#include <cstdint>

#include "engine/math/vector3d.h"

namespace kavel {

// Lengths are in the caller's unit. Counts below 1 are treated as 1 unless stated otherwise.
struct StackGrid {
  bool enabled = false;
  std::int32_t units = 1;        // rows; row 0 is at the bottom
  std::int32_t units_cross = 1;  // columns; column 0 is on the picture's right
  double pitch = 0;              // vertical distance between unit centres
  double cross_pitch = 0;        // horizontal distance between unit centres
};

enum PitchSource : std::int32_t {
  kPitchFromDatasheet = 0,
  kPitchTyped = 1,
  kPitchFromBodyHeight = 2,
  kPitchFromFrame = 3,
  kPitchFromCustomFrame = 4,
};

// A rig resolved from its projector's frame settings, in metres.
struct StackRig : StackGrid {
  double cross_pitch_min_m = 0;
  PitchSource pitch_source = kPitchFromBodyHeight;
  std::int32_t model_max = 0;  // maximum units without a frame; 0 with a frame
  std::int32_t frame_max_table = -1;
  std::int32_t frame_max_ceiling = -1;
  bool has_frame = false;
  bool frame_is_custom = false;
  double lumens_factor = 1;  // the number of units
};

// The inputs of ResolveStackPitch, in metres. Unpublished values are 0 or less.
struct StackRigInputs {
  bool enabled = false;
  std::int32_t units = 1;
  std::int32_t units_cross = 1;
  bool is_custom = false;  // a custom projector; catalogue values are ignored
  bool has_database = false;
  double datasheet_pitch_m = 0;
  std::int32_t datasheet_max = 0;
  double custom_frame_w_m = 0;
  double custom_frame_h_m = 0;
  double db_frame_pitch_m = 0;
  bool db_frame_has_mesh = false;
  double db_frame_w_m = 0;
  double db_frame_h_m = 0;
  std::int32_t db_frame_max_table = -1;
  std::int32_t db_frame_max_ceiling = -1;
  double typed_pitch_m = 0;
  double body_h_m = 0;
  double body_w_m = 0;
  double extra_gap_cross_m = 0;
  std::int32_t frame_choice_id = 0;        // 0 none, 1 the custom frame, else a catalogue frame
  std::int32_t db_frame_accessory_id = 0;  // the model's own catalogue frame; 0 for none
};

enum StackAnchor : std::int32_t { kAnchorBottom = 0, kAnchorMiddle = 1, kAnchorTop = 2 };

// One unit of a rig. Unpublished values are 0 or less.
struct MachineLoad {
  double lumens = 0;
  double weight_kg = 0;
  double power_w = 0;
  double loss_percent = 0;  // lens light loss
};

struct RigLoadTotals {
  std::int32_t machines = 1;
  bool lumens_published = false;
  double rig_lumens = 0;
  double loss_percent = 0;  // 0 to 100
  double on_screen_lumens = 0;
  bool has_weight = false;
  bool has_power = false;
  bool load_published = false;  // weight or power is known
  double weight_kg = 0;
  double power_w = 0;
};

// Returns rows * columns, whether or not stacking is on, saturating at the int32 maximum.
std::int32_t GridUnitCount(const StackGrid& grid);
// Returns true if stacking is on and there is more than one unit.
bool TilingEnabled(const StackGrid& grid);
// Returns the number of active units: 1 unless tiling is on.
std::int32_t StackUnitCount(const StackGrid& grid);

// Returns a unit's position relative to the rig's centre: x towards the picture's left, y up.
Point2 TileOffset(const StackGrid& grid, std::int32_t row, std::int32_t column);
// Returns the rig's centre relative to its bottom unit.
Point2 StackOriginFromAnchor(const StackGrid& grid);
// Returns the position of the unit that older documents anchored the rig to, relative to the bottom
// unit. With an even count, the middle unit is the one just past the centre. Uses the stored counts
// without clamping.
Point2 StackAnchorOffset(const StackGrid& grid, StackAnchor anchor);

// Resolves counts, pitches and frame. A typed pitch or custom frame below `floor` (metres) is
// ignored, and body sizes are raised to it.
StackRig ResolveStackPitch(const StackRigInputs& inputs, double floor);

// Returns "DATASHEET", "TYPED", "BODY_HEIGHT", "FRAME" or "CUSTOM_FRAME"; "?" for an unknown
// source.
const char* PitchSourceName(PitchSource source);

RigLoadTotals StackRigTotals(std::int32_t units, const MachineLoad& machine);

}  // namespace kavel
