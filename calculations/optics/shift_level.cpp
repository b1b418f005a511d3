// Level L5: the limits of the lens shift, alone and in a stack.
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/rig_json.h"
#include "calculations/point_json.h"
#include "engine/placement/choice_ids.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/rules/shift_drag.h"
#include "plugin/projector/rules/stacking.h"

namespace kavel {
namespace {

// Both numbers are required and no unit is converted.
Point2 ReadPair(const Json& input, const char* h_key = "h", const char* v_key = "v") {
  return {JsonNumberAt(input, h_key), JsonNumberAt(input, v_key)};
}

Json ShiftToJson(Point2 shift) {
  return {{"h", shift.x}, {"v", shift.y}};
}

Json OriginToJson(double x, double y) {
  return {{"x", CentimetresAsMetres(x)}, {"y", CentimetresAsMetres(y)}};
}

Point2 ReadCmPoint(const Json& metres) {
  const Point2 point = ReadPointJson(metres);
  return {point.x * kHostUnitsPerMetre, point.y * kHostUnitsPerMetre};
}

// ReadCmPoint takes the first two numbers of the same array. The third is read by index, so a
// shorter array throws.
host::Vector ReadCmTriple(const Json& metres) {
  const Point2 first_two = ReadCmPoint(metres);
  return {first_two.x, first_two.y, metres.at(2).get<double>() * kHostUnitsPerMetre};
}

double ReadFlooredWidth(const Json& input) {
  // Keeps the width above zero for the rules that relate a length to it: a width of 0 m becomes
  // the floor of 0.001 cm.
  return std::max(InputMetresAsCentimetres(input, "screen_width"), kOpticsFloor);
}

ShiftTravel ReadTravel(const Json& input) {
  const Json& travel = input.at("travel");
  return {.up = JsonNumberAt(travel, "up"),
          .down = JsonNumberAt(travel, "down"),
          .left = JsonNumberAt(travel, "left"),
          .right = JsonNumberAt(travel, "right"),
          .aspect = JsonNumberAt(travel, "aspect")};
}

// The cache of a projector with that image circle and those corner machines.
RecordCache ReadShiftRegionCache(const Json& input) {
  // Fills just the region and the tile offsets, which is what the shift rules below are given.
  // "rig_probes" must be present, while width and aspect fall back to 1.
  const Json& circle = input.at("image_circle");
  RecordCache cache;
  cache.shift_region = {.polygon = ReadPointListJson(circle.at("polygon")),
                        .width = circle.value("matrix_width", 1.0),
                        .aspect = circle.value("aspect", 1.0)};
  cache.tile_offsets = ReadPointListJson(input.at("rig_probes"));
  return cache;
}

// An absent flag means snapping. A request that turns it off throws, since the answer would be
// snapped all the same.
void RequireSnapping(const Json& input) {
  if (!input.value("snap_to_display", true)) {
    throw std::runtime_error("C4D always snaps to the display precision");
  }
}

// Builds everything the two rig tests read: grid, picture width, stored shift, applied origin and
// image circle. The origin is in centimetres with z at 0, while the shift goes in as it comes.
ScratchRig ReadFrameAtMinGap(const Json& input) {
  ScratchRig rig = ReadRigOfGrid(input.at("frame_at_min_gap"));
  Set(rig.data, PROJECTOR_WIDTH, InputMetresAsCentimetres(input, "screen_width"));
  StoreShift(rig.data, ReadPair(input));
  const Point2 origin = ReadCmPoint(input.at("applied_origin"));
  Set(rig.data, STACK_APPLIED_ORIGIN, {origin.x, origin.y, 0});
  ReadImageCircle(input.at("image_circle"), rig.record);
  return rig;
}

Json ResolveStack(const Json& input) {
  // The frame choice in the container and the accessory id in the record must both come from this
  // number, or they would name different frames. It must be positive, as ReadStackFigures takes 0
  // to mean no frame.
  constexpr std::int32_t kFrameId = 7;
  ScratchRig rig;
  if (input.value("is_custom", false)) Set(rig.data, PROJECTOR_KIND, ProjectorKind::kCustom);
  ReadStackCounts(input, rig.data);
  const std::string frame = input.value("frame", "NONE");
  // Any other word, "NONE" included, leaves the choice unset.
  if (frame == "CUSTOM") Set(rig.data, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
  if (frame == "DB") Set(rig.data, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrameId));
  Set(rig.data, CUSTOM_FRAME_WIDTH, OptionalMetresAsCentimetres(input, "custom_frame_w_m"));
  Set(rig.data, CUSTOM_FRAME_HEIGHT, OptionalMetresAsCentimetres(input, "custom_frame_h_m"));
  ReadStackFigures(input, frame == "DB" ? kFrameId : 0, rig);
  // Must follow ReadStackFigures, which puts the body size in the record. The copy gives a custom
  // projector the same body as a catalogue one, already in centimetres.
  Set(rig.data, CUSTOM_BODY_WIDTH, rig.record.BodySize.x);
  Set(rig.data, CUSTOM_BODY_HEIGHT, rig.record.BodySize.y);
  return RigSettingsToJson(rig.Settings());
}

// The request gives no aspect. The one in the answer comes from ReadCustomShiftTravel, which has
// the matrix size to go by.
Json TravelOfParameters(const Json& input) {
  host::BaseContainer data;
  Set(data, CUSTOM_MATRIX_WIDTH, JsonIntegerAt(input, "matrix_h"));
  Set(data, CUSTOM_MATRIX_HEIGHT, JsonIntegerAt(input, "matrix_v"));
  Set(data, CUSTOM_SHIFT_UP, JsonNumberAt(input, "up_frac"));
  Set(data, CUSTOM_SHIFT_DOWN, JsonNumberAt(input, "down_frac"));
  Set(data, CUSTOM_SHIFT_LEFT, JsonNumberAt(input, "left_frac"));
  Set(data, CUSTOM_SHIFT_RIGHT, JsonNumberAt(input, "right_frac"));
  const ShiftTravel travel = ReadCustomShiftTravel(data);
  return {{"up", travel.up},
          {"down", travel.down},
          {"left", travel.left},
          {"right", travel.right},
          {"aspect", travel.aspect}};
}

Json Zone(const Json& input) {
  return {{"zone", PointsToJson(CustomShiftZone(ReadTravel(input)))}};
}

Json HoldInZone(const Json& input) {
  const Point2 shift = ReadPair(input);
  return ShiftToJson(HoldCustomShiftInZone(ReadTravel(input), shift));
}

Json SnapPair(const Json& input) {
  const Point2 shift = ReadPair(input);
  return ShiftToJson(SnapShiftPairToDisplayPrecision(shift, JsonNumberAt(input, "aspect")));
}

Json AxisFollow(const Json& input) {
  RequireSnapping(input);
  const RecordCache cache = ReadShiftRegionCache(input);
  // Just the edited axis has a target; the current pair supplies the position from which the other
  // axis follows.
  const ShiftAxis edited =
      JsonFlagAt(input, "edit_is_h") ? ShiftAxis::kHorizontal : ShiftAxis::kVertical;
  const Point2 shift = ReadPair(input, "cur_h", "cur_v");
  return ShiftToJson(ClampShiftAxisFollow(cache, edited, shift, JsonNumberAt(input, "target")));
}

// The wanted shift goes before the seed in the call. Both are points, so swapping them would
// compile and give another answer.
Json HoldNearest(const Json& input) {
  RequireSnapping(input);
  const RecordCache cache = ReadShiftRegionCache(input);
  const Point2 seed = ReadPair(input, "seed_h", "seed_v");
  return ShiftToJson(HoldShiftNearest(cache, ReadPair(input, "desired_h", "desired_v"), seed));
}

Json DragGain(const Json& input) {
  const RecordCache cache = ReadShiftRegionCache(input);
  return {{"gain", ShiftDragGain(cache, JsonNumberAt(input, "pixels_per_raw_unit"))}};
}

Json ClampShift(const Json& input) {
  ScratchRig rig;
  const bool custom = input.value("is_custom", false);
  // The image circle of this request goes into the record, but a stacked custom projector takes
  // its circle from the container. The test throws, as the answer would ignore the circle that was
  // asked about.
  if (custom && input.at("frame").value("enabled", false)) {
    throw std::runtime_error("a stacked custom projector draws its circle from the container");
  }
  if (custom) Set(rig.data, PROJECTOR_KIND, ProjectorKind::kCustom);
  const Point2 before = ReadPair(input);
  StoreShift(rig.data, before);
  ReadImageCircle(input.at("image_circle"), rig.record);
  const RigSettings settings = ReadRigSettingsJson(input.at("frame"));
  // Changes the stored shift in place, so `before` must be kept to tell whether anything moved. It
  // also leaves the flag that "rig_fits" reports.
  ClampStoredShift(rig.data, &rig.record, settings,
                   InputMetresAsCentimetres(input, "screen_width_m"));
  const Point2 after = StoredShift(rig.data);
  Json result = ShiftToJson(after);
  // An exact comparison: even a change in the last digit counts as changed.
  result["changed"] = after.x != before.x || after.y != before.y;
  result["rig_fits"] = Get(rig.data, STACK_FITS);
  return result;
}

Json ClampGap(const Json& input) {
  ScratchRig rig;
  ReadImageCircle(input.at("image_circle"), rig.record);
  RigSettings settings = ReadRigSettingsJson(input.at("frame"));
  // ReadRigSettingsJson does not read the machine width, so it is set here, before the clamp that
  // is given these settings.
  settings.machine_width = InputMetresAsCentimetres(input, "cross_pitch_min_m");
  Set(rig.data, STACK_GAP, InputMetresAsCentimetres(input, "stored_gap_m"));
  Set(rig.data, STACK_GAP_HELD, JsonFlagAt(input, "was_held"));
  const double width = InputMetresAsCentimetres(input, "screen_width_m");
  // The gap and its held flag are both read back from the container afterwards, so they must be
  // stored before this call.
  const bool changed = ClampStackGap(rig.data, &rig.record, settings, width);
  return {{"gap_m", CentimetresAsMetres(Get(rig.data, STACK_GAP))},
          {"held", Get(rig.data, STACK_GAP_HELD)},
          {"changed", changed}};
}

Json OriginFromAnchor(const Json& input) {
  const Point2 origin = StackOriginFromAnchor(ReadRigSettingsJson(input.at("frame")).Grid());
  return OriginToJson(origin.x, origin.y);
}

Json LegacyOrigin(const Json& input) {
  const std::string position = JsonTextAt(input, "position");
  host::BaseContainer data;
  // Bottom is stored first and then replaced for "MIDDLE" or "TOP", so any other position counts
  // as bottom.
  Set(data, STACK_LEGACY_ANCHOR, kAnchorBottom);
  if (position == "MIDDLE") Set(data, STACK_LEGACY_ANCHOR, kAnchorMiddle);
  if (position == "TOP") Set(data, STACK_LEGACY_ANCHOR, kAnchorTop);
  const host::Vector origin =
      StackLegacyAppliedOrigin(data, ReadRigSettingsJson(input.at("frame")));
  return OriginToJson(origin.x, origin.y);
}

// Asks about the shift and origin as stored; nothing is clamped first.
Json HoldsThePicture(const Json& input) {
  const ScratchRig rig = ReadFrameAtMinGap(input);
  return {{"holds", RigHoldsThePicture(rig.data, &rig.record)}};
}

// "along_cross" chooses which of the two counts is asked about: true for "units_cross", the
// columns, and false for "units", the rows.
Json RefusedCount(const Json& input) {
  const ScratchRig rig = ReadFrameAtMinGap(input);
  const StackCount count =
      JsonFlagAt(input, "along_cross") ? StackCount::kUnitsCross : StackCount::kUnits;
  return {{"count", RefusedStackCount(rig.data, &rig.record, count)}};
}

Json RefitFrame(const Json& input) {
  // RefitCustomFrame takes no minimum size, so a request with any other than its own would get an
  // answer to a different question. 0.01 m is the 1 cm that it uses.
  if (std::abs(JsonNumberAt(input, "min_size") - 0.01) > 1e-12) {
    throw std::runtime_error("C4D's custom frame floor is 1 cm");
  }
  host::BaseContainer data;
  Set(data, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(data, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
  const host::Vector body = ReadCmTriple(input.at("body"));
  Set(data, CUSTOM_BODY_WIDTH, body.x);
  Set(data, CUSTOM_BODY_HEIGHT, body.y);
  Set(data, CUSTOM_BODY_DEPTH, body.z);
  const host::Vector frame = ReadCmTriple(input.at("frame"));
  Set(data, CUSTOM_FRAME_WIDTH, frame.x);
  Set(data, CUSTOM_FRAME_HEIGHT, frame.y);
  Set(data, CUSTOM_FRAME_DEPTH, frame.z);
  // The request's "body" sits in three separate fields and its "fitted_body" in this one vector.
  // RefitCustomFrame needs both in place before it runs, and changes the frame fields that are
  // read back below.
  Set(data, CUSTOM_BODY_SIZE, ReadCmTriple(input.at("fitted_body")));
  RefitCustomFrame(data);
  const auto metres = [&](const Param<double>& side) {
    return CentimetresAsMetres(Get(data, side));
  };
  return {{"frame",
           {metres(CUSTOM_FRAME_WIDTH), metres(CUSTOM_FRAME_HEIGHT), metres(CUSTOM_FRAME_DEPTH)}}};
}

// The move and the width are both in centimetres, so their relation has no unit and can be applied
// to a shift.
Json AfterRigMove(const Json& input) {
  const Point2 move = ReadCmPoint(input.at("move"));
  const Point2 shift = ReadPair(input);
  return ShiftToJson(ShiftAfterRigMove(shift, move, ReadFlooredWidth(input)));
}

Json LimitOutlines(const Json& input) {
  const Json& circle = input.at("image_circle");
  // The region's width keeps its default, as the request gives none.
  const ShiftRegion region{.polygon = ReadPointListJson(circle.at("polygon")),
                           .aspect = circle.value("aspect", 1.0)};
  // Starts as an empty array, so a rig without outlines gives [] and not null.
  Json outlines = Json::array();
  for (const Polygon& outline :
       RigShiftLimitOutlines(region, ReadPointListJson(input.at("deltas")))) {
    outlines.push_back(PointsToJson(outline));
  }
  return {{"outlines", outlines}};
}

Json MissDistance(const Json& input) {
  // The residuals stay unconverted; the width passed with them gives the result its scale in
  // centimetres.
  const Point2 residual = ReadPair(input, "resid_h", "resid_v");
  const StackUnitShift unit{.residual_h = residual.x, .residual_v = residual.y};
  return {{"distance", CentimetresAsMetres(StackUnitMissDistance(unit, ReadFlooredWidth(input)))}};
}

}  // namespace

Json GeneratorHookL5(const std::string& name, const Json& input) {
  // The keys are the names that requests use, and several differ from the functions that answer
  // them. RequireSnapping guards just the two entries whose requests can ask for an unsnapped
  // answer.
  static constexpr Calculation kCalculations[] = {
      {"ResolveStack", ResolveStack},
      {"CustomShiftTravelRaw", TravelOfParameters},
      {"CustomShiftZone", Zone},
      {"HoldCustomShiftInZone", HoldInZone},
      {"SnapShiftPairToDisplayPrecision", SnapPair},
      {"ClampShiftAxisFollow", AxisFollow},
      {"HoldShiftNearest", HoldNearest},
      {"ClampStoredShift", ClampShift},
      {"ClampStackGap", ClampGap},
      {"StackOriginFromAnchor", OriginFromAnchor},
      {"StackLegacyAppliedOrigin", LegacyOrigin},
      {"RigHoldsThePicture", HoldsThePicture},
      {"RefusedStackCount", RefusedCount},
      {"RefitCustomFrame", RefitFrame},
      {"ShiftDragGain", DragGain},
      {"ShiftAfterRigMove", AfterRigMove},
      {"RigShiftLimitOutlines", LimitOutlines},
      {"StackUnitMissDistance", MissDistance},
  };
  return Calculate(kCalculations, "unknown or Blender-only function: ", name, input);
}

}  // namespace kavel
