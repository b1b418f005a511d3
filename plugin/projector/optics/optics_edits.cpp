/*
 * Each edit reads the container, lets the engine solve for what follows, and writes the results
 * back. Solvers that can fail are checked before the first write, so a refused edit leaves no
 * half-changed values. The requested width is stored apart from the width that the lens gives, and
 * the figures of the last optics update sit in the calc block. The functions for unmet requests
 * and for lens coverage rely on that block, so they describe the last update and not edits made
 * since.
 */
#include "plugin/projector/optics/optics_edits.h"

#include <algorithm>
#include <cmath>

#include "engine/optics/input_floors.h"
#include "engine/optics/lens_gaps.h"
#include "engine/optics/solver.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/lens_search.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {
namespace {

// Clamps the ratio in the same step as the bounds change, so that it cannot be left outside them.
void StoreCustomThrowRange(host::BaseContainer& data, RatioSpan range) {
  Set(data, CUSTOM_THROW_RATIO_MIN, range.low);
  Set(data, CUSTOM_THROW_RATIO_MAX, range.high);
  Set(data, PROJECTOR_THROW_RATIO,
      ClampWithDefault(Get(data, PROJECTOR_THROW_RATIO), range.low, range.high));
}

// Counts the light of all the machines in the rig, where SnapshotOpticsState counts one. The local
// `used` keeps the record alive while the state is read.
OpticsState StateOfRig(const host::BaseContainer& data, const ProjectorSettings* record) {
  const auto used = RecordInUse(data, record);
  return ReadOpticsState(data, used.get(), ReadRigSettings(data, used.get()).unit_count);
}

}  // namespace

// In distance mode, a target 600 cm away at ratio 1.5 gives a width of 400 cm; in the other modes
// the width stays and the ratio follows.
void StoreTargetDistance(host::BaseContainer& data, double distance) {
  const WidthOrRatio solved =
      SolveWidthOrRatio(CalcModeIndexOf(data), distance, Get(data, PROJECTOR_WIDTH),
                        Get(data, PROJECTOR_THROW_RATIO), kHostUnitsPerMetre);
  if (!solved.valid) return;
  Set(data, COMPUTED_SCENE_DISTANCE, distance);
  if (solved.set_distance) {
    Set(data, PROJECTOR_DISTANCE, solved.distance);
    Set(data, PROJECTOR_WIDTH, solved.width);
  }
  if (solved.set_ratio) Set(data, PROJECTOR_THROW_RATIO, solved.throw_ratio);
}

// Pixel size and illuminance are written only if they were solved, so a given value survives.
// COMPUTED_SCENE_DISTANCE is left to StoreTargetDistance.
void ResyncOpticsToTarget(host::BaseContainer& data, const ProjectorSettings* record,
                          double distance) {
  const DistanceOptics optics = OpticsAtDistance(StateOfRig(data, LoadedRecord(record)),
                                                 ReadOpticsInputs(data, false), distance);
  if (!optics.valid) return;
  Set(data, PROJECTOR_WIDTH, optics.width);
  Set(data, PROJECTOR_THROW_RATIO, optics.throw_ratio);
  Set(data, PROJECTOR_DISTANCE, distance);
  if (optics.pixel_set) Set(data, PROJECTOR_PIXEL_SIZE, optics.pixel_mm);
  if (optics.lux_set) Set(data, PROJECTOR_LUX, optics.lux);
}

bool ApplyScreenWidthInput(host::BaseContainer& data, const ProjectorSettings* record,
                           double requested_width, double scene_distance) {
  OpticsInputs inputs = ReadOpticsInputs(data, false);
  // The arguments replace the stored request and target distance, so this distance counts even for
  // a projector that is free from its target, for which ReadOpticsInputs gives 0.
  inputs.requested_width = requested_width;
  inputs.scene_distance = scene_distance;
  const WidthRequestResult result = ApplyWidthRequest(SnapshotOpticsState(data, record), inputs);
  if (!result.applied) return false;
  Set(data, COMPUTED_WIDTH_REQUEST, result.requested_width);
  Set(data, PROJECTOR_WIDTH, result.width);
  Set(data, PROJECTOR_THROW_RATIO, result.throw_ratio);
  return true;
}

double ClampScreenWidthToThrow(const host::BaseContainer& data, const ProjectorSettings* record,
                               double requested_width, double distance) {
  // The projector's stored distance goes in through OpticsPointAt, the distance to test as its own
  // argument; the two may differ.
  return ClampWidthToLensRange(SnapshotOpticsState(data, record),
                               OpticsPointAt(data, requested_width), distance);
}

double SnapScreenWidthOutOfLensGap(const host::BaseContainer& data, const ProjectorSettings* record,
                                   double width, double distance) {
  return SnapWidthOutOfLensGap(SnapshotOpticsState(data, record), OpticsPointAt(data, width),
                               distance);
}

// False before the first update, when there is no block yet. The tolerance keeps rounding from
// counting as a miss.
bool HasUnmetRequest(const host::BaseContainer& data) {
  const CalcBlockData* stored = Get(data, PROJECTOR_CALC_BLOCK);
  return stored != nullptr && std::abs(stored->sw_in_cm - stored->sw_cm) > kParamTolerance;
}

void DropUnmetRequest(host::BaseContainer& data) {
  if (!HasUnmetRequest(data)) return;
  // A copy, so that the writes below do not depend on a pointer into the container they change.
  // The check above has ruled out null.
  const CalcBlockData solved = *Get(data, PROJECTOR_CALC_BLOCK);
  Set(data, COMPUTED_WIDTH_REQUEST, solved.sw_cm);
  Set(data, PROJECTOR_PIXEL_SIZE, solved.pixel_mm);
  Set(data, PROJECTOR_LUX, solved.lux);
}

// Only an aimed projector searches for another lens. A custom one gets no lens from FindLens and
// falls through to the solver, as does one for which no lens can be mounted.
double SolvedWidth(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (!Get(data, PROJECTOR_FREE_FROM_TARGET)) {
    if (const auto lens = FindLens(data, record, Kept::kStand)) return lens->width;
  }
  return SolveOptics(StateOfRig(data, record), ReadOpticsInputs(data, false)).width;
}

void StoreLockedLensCoverage(host::BaseContainer& data, const ProjectorSettings* record,
                             double slack) {
  const OpticsState state = ReadOpticsState(data, record, 1);
  const OpticsPoint point = OpticsPointAt(data, Get(data, PROJECTOR_WIDTH));
  const double ratio = Get(data, PROJECTOR_THROW_RATIO);
  std::int32_t covers = -1;
  // The best of three answers counts: with a slack of 0.001, a ratio of 1.5 is also tried as
  // 1.4985 and 1.5015. If all are negative, the stored count stays.
  for (const double factor : {1 - slack, 1.0, 1 + slack}) {
    covers = std::max(covers, IsThrowWithinLensRange(state, point, ratio * factor));
  }
  if (covers >= 0) Set(data, PROJECTOR_LENS_COUNT, host::String::FromInt(covers));
}

void StoreSolvedLensCoverage(host::BaseContainer& data, const ProjectorSettings* record) {
  StoreLockedLensCoverage(data, record, kSolvedRatioSlack);
  // At short distances the solver may miss the end of the range by more.
  const bool locked = Get(data, PROJECTOR_LENS_LOCKED) && LoadedRecord(record) != nullptr;
  // Has to follow the call above, whose count it replaces: a lens with an unmet request stands at
  // the end of its range and so covers the ratio.
  if (locked && HasUnmetRequest(data)) Set(data, PROJECTOR_LENS_COUNT, "1");
}

// Reads the switch in its new state and scales the stored size, so it should run once per change,
// after the switch is stored.
void RescalePixelSize(host::BaseContainer& data, const ProjectorSettings* record) {
  const bool has_drive = LoadedRecord(record) != nullptr && record->HasQuadPixelDrive;
  const double before = Get(data, PROJECTOR_PIXEL_SIZE);
  const double after =
      ScaleForModeTwo(Get(data, PROJECTOR_QUAD_PIXEL), has_drive, CalcModeIndexOf(data), before);
  if (after != before) Set(data, PROJECTOR_PIXEL_SIZE, after);
}

void ClampCustomThrowRangeParams(host::BaseContainer& data) {
  StoreCustomThrowRange(data, NormaliseRatioRange(Get(data, CUSTOM_THROW_RATIO_MIN),
                                                  Get(data, CUSTOM_THROW_RATIO_MAX)));
}

// A minimum of 3 with no maximum gets 1.5 filled in and is then swapped, giving 1.5 to 3.
void NormalizeCustomThrowRangeParams(host::BaseContainer& data) {
  const double low = PositiveOr(data, CUSTOM_THROW_RATIO_MIN, 0.01);
  const double high = PositiveOr(data, CUSTOM_THROW_RATIO_MAX, 1.5);
  StoreCustomThrowRange(data, {std::min(low, high), std::max(low, high)});
}

}  // namespace kavel
