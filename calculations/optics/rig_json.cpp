/*
 * Translates between JSON and the two forms of a stacked rig: the raw parameters with their
 * catalogue record, and the resolved RigSettings. One reader fills RigSettings directly and takes
 * the pitches as given; the others fill a ScratchRig, whose Settings() then works the pitches out.
 * Absent optional fields mean a single projector without a stack or frame.
 */
#include "calculations/optics/rig_json.h"

#include "calculations/calculation.h"
#include "calculations/point_json.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {

// The polygon is required and throws when absent; the aspect falls back to 1.
void ReadImageCircle(const Json& image_circle, ProjectorSettings& record) {
  record.FromDatabase = true;
  record.ImageCirclePoints = ReadPointListJson(image_circle.at("polygon"));
  record.Aspect = image_circle.value("aspect", 1.0);
}

void ReadStackCounts(const Json& grid, host::BaseContainer& data) {
  Set(data, STACK_ENABLED, grid.value("enabled", false));
  Set(data, STACK_ROWS, JsonIntegerOr(grid, "units", 1));
  Set(data, STACK_COLUMNS, JsonIntegerOr(grid, "units_cross", 1));
}

// Fields not named here, such as the machine width, keep their defaults, and a caller that needs
// them sets them afterwards.
RigSettings ReadRigSettingsJson(const Json& grid) {
  return {.tiled = grid.value("enabled", false),
          .rows = JsonIntegerOr(grid, "units", 1),
          .columns = JsonIntegerOr(grid, "units_cross", 1),
          .vertical_pitch = OptionalMetresAsCentimetres(grid, "pitch"),
          .horizontal_pitch = OptionalMetresAsCentimetres(grid, "cross_pitch")};
}

ScratchRig ReadRigOfGrid(const Json& grid) {
  ScratchRig rig;
  ReadStackCounts(grid, rig.data);
  rig.record.FromDatabase = true;
  // The record keeps stacking heights in metres but body and frame sizes in centimetres. A pitch
  // of 0.42 therefore stays 0.42, while a cross pitch of 0.5 becomes 50.
  rig.record.StackHeightWNF = grid.value("pitch", 0.0);
  rig.record.BodySize.x = OptionalMetresAsCentimetres(grid, "cross_pitch");
  return rig;
}

void ReadStackFigures(const Json& input, std::int32_t frame_id, ScratchRig& rig) {
  Set(rig.data, STACK_TYPED_PITCH, OptionalMetresAsCentimetres(input, "typed_pitch_m"));
  Set(rig.data, STACK_GAP, OptionalMetresAsCentimetres(input, "extra_gap_cross_m"));
  ProjectorSettings& record = rig.record;
  record.FromDatabase = input.value("has_database", false);
  record.StackHeightWNF = input.value("datasheet_pitch_m", 0.0);
  record.StackMaxWNF = JsonIntegerOr(input, "datasheet_max", 0);
  record.HasFrame = frame_id > 0;
  record.FrameIdAccessory = frame_id;
  record.FrameStackHeight = input.value("db_frame_pitch_m", 0.0);
  record.FrameHasMesh = input.value("db_frame_has_mesh", false);
  record.FrameSize.x = OptionalMetresAsCentimetres(input, "db_frame_w_m");
  record.FrameSize.y = OptionalMetresAsCentimetres(input, "db_frame_h_m");
  // An absent frame limit is -1, while an absent model limit above is 0.
  record.FrameStackMaxTableMount = JsonIntegerOr(input, "db_frame_max_table", -1);
  record.FrameStackMaxCeilingMount = JsonIntegerOr(input, "db_frame_max_ceiling", -1);
  record.BodySize.y = OptionalMetresAsCentimetres(input, "body_h_m");
  record.BodySize.x = OptionalMetresAsCentimetres(input, "body_w_m");
}

// The "frame" part uses the same keys as ReadRigSettingsJson, so it can be read back; the other
// figures would be lost on the way.
Json RigSettingsToJson(const RigSettings& rig) {
  return {{"frame",
           {{"enabled", rig.tiled},
            {"units", rig.rows},
            {"units_cross", rig.columns},
            {"pitch", CentimetresAsMetres(rig.vertical_pitch)},
            {"cross_pitch", CentimetresAsMetres(rig.horizontal_pitch)}}},
          {"cross_pitch_min_m", CentimetresAsMetres(rig.machine_width)},
          {"pitch_source", PitchSourceName(rig.pitch_source)},
          {"model_max", rig.model_stack_limit},
          {"frame_max_table", rig.frame_table_limit},
          {"frame_max_ceiling", rig.frame_hung_limit},
          {"has_frame", rig.frame_in_use},
          {"frame_is_custom", rig.custom_frame},
          {"lumens_factor", rig.unit_count}};
}

}  // namespace kavel
