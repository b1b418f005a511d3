// Stacked rigs: identical machines piled up and side by side, whose pictures are brought onto one
// by lens shift. Their layout, the pitch between them and what they add up to. Plain values; safe
// on any thread.
#pragma once

#include <cstdint>

#include "engine/math/vector3d.h"

namespace kavel {

// Lengths are in the caller's unit. Counts below 1 count as 1 unless a function says otherwise.
struct StackGrid {
  bool enabled = false;
  std::int32_t units = 1;        // piled up: rows, row 0 at the bottom
  std::int32_t units_cross = 1;  // side by side: columns
  double pitch = 0;              // between the centres of machines piled up
  double cross_pitch = 0;        // between the centres of machines side by side
};

enum PitchSource : std::int32_t {
  kPitchFromDatasheet = 0,
  kPitchTyped = 1,
  kPitchFromBodyHeight = 2,
  kPitchFromFrame = 3,
  kPitchFromCustomFrame = 4,
};

// A rig as its projector's frame settings resolve it, in metres.
struct StackRig : StackGrid {
  double cross_pitch_min_m = 0;
  PitchSource pitch_source = kPitchFromBodyHeight;
  std::int32_t model_max = 0;  // most machines without a frame; 0 with one
  std::int32_t frame_max_table = -1;
  std::int32_t frame_max_ceiling = -1;
  bool has_frame = false;
  bool frame_is_custom = false;
  double lumens_factor = 1;  // the number of machines
};

// What a rig is resolved from, in metres. A figure that is not published is not positive.
struct StackRigInputs {
  bool enabled = false;
  std::int32_t units = 1;
  std::int32_t units_cross = 1;
  bool is_custom = false;  // a custom projector: the catalogue does not count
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
  std::int32_t db_frame_accessory_id = 0;  // the model's own catalogue frame; 0 without one
};

enum StackAnchor : std::int32_t { kAnchorBottom = 0, kAnchorMiddle = 1, kAnchorTop = 2 };

// One machine of a rig. What is not positive is not published.
struct MachineLoad {
  double lumens = 0;
  double weight_kg = 0;
  double power_w = 0;
  double loss_percent = 0;  // light that its lens swallows
};

struct RigLoadTotals {
  std::int32_t machines = 1;
  bool lumens_published = false;
  double rig_lumens = 0;
  double loss_percent = 0;  // 0 to 100
  double on_screen_lumens = 0;
  bool has_weight = false;
  bool has_power = false;
  bool load_published = false;  // weight or power
  double weight_kg = 0;
  double power_w = 0;
};

// The machines of the layout, whether stacking is on or not; a product that an int32 cannot hold
// counts as the largest one that it can.
std::int32_t GridUnitCount(const StackGrid& grid);
// Stacking is on and there is more than one machine.
bool TilingEnabled(const StackGrid& grid);
// The machines that work: 1 unless tiling is on.
std::int32_t StackUnitCount(const StackGrid& grid);

// A machine's place relative to the rig's centre.
Point2 TileOffset(const StackGrid& grid, std::int32_t row, std::int32_t column);
// The rig's centre above its bottom machine.
Point2 StackOriginFromAnchor(const StackGrid& grid);
// The machine that older documents took for the rig's place, relative to the bottom one. Takes the
// counts as they are stored.
Point2 StackAnchorOffset(const StackGrid& grid, StackAnchor anchor);

// Resolves counts, pitches and frame. No typed pitch, custom frame or body counts below `floor`.
StackRig ResolveStackPitch(const StackRigInputs& inputs, double floor);

// "DATASHEET", "TYPED", "BODY_HEIGHT", "FRAME" or "CUSTOM_FRAME"; "?" for any other source.
const char* PitchSourceName(PitchSource source);

RigLoadTotals StackRigTotals(std::int32_t units, const MachineLoad& machine);

// The projector's own node gives light only when no stack stands in its place.
bool RigNodeEmits(bool stacked, double throw_ratio);

}  // namespace kavel
