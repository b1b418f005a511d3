// Level L17: how a projector resolves its stack, and what the whole rig weighs and emits.
#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/rig_json.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

// A catalogue model piled up `rows` high.
ScratchRig PileOf(std::int32_t rows) {
  // The stacking height is in metres, as the record keeps it. The stack is switched on whatever
  // `rows` is, even for a single machine.
  ScratchRig rig;
  rig.record.FromDatabase = true;
  rig.record.StackHeightWNF = 0.42;
  Set(rig.data, STACK_ENABLED, true);
  Set(rig.data, STACK_ROWS, rows);
  Set(rig.data, STACK_COLUMNS, 1);
  return rig;
}

Json FrameKind(const Json& input) {
  ScratchRig rig = PileOf(2);
  // Only the kind changes for a custom projector; the record still counts as loaded. Otherwise the
  // container's default kind stands.
  if (!JsonFlagAt(input, "has_database")) Set(rig.data, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(rig.data, PROJECTOR_FRAME_CHOICE, JsonIntegerAt(input, "frame_choice_id"));
  rig.record.FrameIdAccessory = JsonIntegerAt(input, "db_frame_accessory_id");
  rig.record.HasFrame = rig.record.FrameIdAccessory > 0;
  const RigSettings settings = rig.Settings();
  // Tested first, so that a custom frame is not reported as "DB" when it is also in use.
  if (settings.custom_frame) return {{"kind", "CUSTOM"}};
  return {{"kind", settings.frame_in_use ? "DB" : "NONE"}};
}

// Takes the frame choice and the accessory as raw ids. Both are required, although
// ReadStackFigures treats the figures it reads as optional.
Json ResolveStack(const Json& input) {
  ScratchRig rig;
  ReadStackCounts(input, rig.data);
  Set(rig.data, PROJECTOR_FRAME_CHOICE, JsonIntegerAt(input, "frame_choice_id"));
  ReadStackFigures(input, JsonIntegerAt(input, "db_frame_accessory_id"), rig);
  return RigSettingsToJson(rig.Settings());
}

Json MachineCount(const Json& input) {
  const Json& grid = input.at("frame");
  // Here the counts are required.
  JsonFlagAt(grid, "enabled");
  // These calls are made for their errors and the values are dropped. ReadRigOfGrid alone would
  // quietly take a missing count as 1.
  JsonIntegerAt(grid, "units");
  JsonIntegerAt(grid, "units_cross");
  return {{"machines", StackUnitCount(ReadRigOfGrid(grid).Settings().Grid())}};
}

Json RigLoad(const Json& input) {
  // The typed figures are for one machine. The number of machines comes from the resolved grid and
  // not from "n" directly, so the totals follow the plugin's own reading of the pile.
  const RigSettings rig = PileOf(JsonIntegerAt(input, "n")).Settings();
  MachineLoad machine;
  machine.weight_kg = JsonNumberAt(input, "unit_weight");
  machine.power_w = JsonNumberAt(input, "unit_power");
  machine.lumens = JsonNumberAt(input, "unit_lumens");
  machine.loss_percent = JsonNumberAt(input, "loss_pct");
  const RigLoadTotals totals = StackRigTotals(StackUnitCount(rig.Grid()), machine);
  return {{"machines", totals.machines},
          {"lumens_published", totals.lumens_published},
          {"rig_lumens", totals.rig_lumens},
          {"loss_percent", totals.loss_percent},
          {"on_screen_lumens", totals.on_screen_lumens},
          {"has_weight", totals.has_weight},
          {"has_power", totals.has_power},
          {"load_published", totals.load_published},
          {"weight_kg", totals.weight_kg},
          {"power_w", totals.power_w}};
}

// A projector's own node emits light unless a stack replaces it.
Json NodeEmits(const Json& input) {
  // The stack is switched on in both cases, so the row count of 2 or 1 is what decides whether the
  // rig counts as stacked.
  const RigSettings rig = PileOf(JsonFlagAt(input, "stacked") ? 2 : 1).Settings();
  JsonNumberAt(input, "throw_ratio");  // required, but any ratio gives light
  return {{"emits", !rig.IsStacked()}};
}

}  // namespace

Json GeneratorHookL17(const std::string& name, const Json& input) {
  // "ResolveStack" is also a name in level L5, where the request describes the frame in words and
  // not by ids.
  static constexpr Calculation kCalculations[] = {
      {"StackFrameKindFor", FrameKind}, {"ResolveStack", ResolveStack},
      {"MachineCount", MachineCount},   {"RigLoad", RigLoad},
      {"RigNodeEmits", NodeEmits},
  };
  return Calculate(kCalculations, "generator: no L17 function ", name, input);
}

}  // namespace kavel
