/*
 * Carries typed values into the parameters and, where asked, through to the solved optics.
 * ApplyCalcBlockEdit picks the path by the block's mode: illuminance and pixel size are floored
 * and stored, a distance goes to the code that can move the lens, and a width goes to
 * ApplyScreenWidthEdit. It reports a change but leaves RefreshOptics to its caller.
 * ApplyManagerEdit runs the whole sequence itself: width, lens, optics, then the dirty flag.
 */
#include "plugin/projector/rules/edits.h"

#include <cmath>

#include "engine/optics/input_floors.h"
#include "engine/placement/shift_limits.h"
#include "engine/placement/stack_fit.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/missing_model.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/throw_distance.h"
#include "plugin/projector/rules/lens_choice.h"
#include "plugin/projector/rules/stacking.h"

namespace kavel {
namespace {

// The inputs of a block are not saved, so one that was just loaded holds 0 in them.
bool IsGiven(double input) {
  return input != 0 && std::isfinite(input);
}

bool StoreInput(host::BaseContainer& data, const Param<double>& param, CalcModeIndex mode,
                double input) {
  if (!IsGiven(input)) return false;
  const double value = FloorByKind(mode, input, kHostUnitsPerMetre).value;
  // Compared after the floor was applied, so typing another value below the floor is no change
  // once the floor is stored.
  if (value == Get(data, param)) return false;
  Set(data, param, value);
  return true;
}

bool ApplyWidthInput(const Placement& placement, RecordCache& cache, double input) {
  if (!IsGiven(input)) return false;
  const double width = std::fmax(input, 0);
  const double requested = Get(placement.data, COMPUTED_WIDTH_REQUEST);
  // A pending request takes precedence over the present width. With a request of 300 and a width
  // of 280, typing 300 again does nothing, while typing 280 is an edit.
  const double current =
      requested > kOpticsFloor ? requested : Get(placement.data, PROJECTOR_WIDTH);
  return std::abs(width - current) > kParamTolerance &&
         ApplyScreenWidthEdit(placement, cache, width);
}

// Mounts the lens for a width in the distance mode, as in the width mode. The distance mode would
// judge lenses by their throw ratio, and mirror lenses reach the same one with other pictures.
void MountLensForWidth(const Placement& placement, RecordCache& cache, double width) {
  host::BaseContainer& data = placement.data;
  // The search reads the mode from the parameters, so the width mode is set just for the call to
  // MountBestLens and the user's mode is put back after it.
  const CalcMode mode = Get(data, PROJECTOR_CALC_MODE);
  Set(data, PROJECTOR_CALC_MODE, CalcMode::kWidth);
  Set(data, COMPUTED_WIDTH_REQUEST, width);
  // A nominal distance of 600 and a width of 300 ask for a ratio of 2.
  Set(data, PROJECTOR_THROW_RATIO, NominalDistance(data) / width);  // for a free projector
  Set(data, PROJECTOR_WIDTH, width);
  MountBestLens(placement, cache, Kept::kStand);
  Set(data, PROJECTOR_CALC_MODE, mode);
  // Needs the restored mode: only in the distance mode does it store the distance for the solver,
  // which mounting may have changed by moving the lens.
  SyncSceneDistance(placement);
  // The width follows a newly stored distance, so the wanted one is applied again for the place
  // where the new lens ended up.
  ApplyScreenWidthEdit(placement, cache, width);
}

}  // namespace

bool ApplyCalcBlockEdit(const Placement& placement, RecordCache& cache,
                        const CalcBlockData& block) {
  switch (block.mode) {
    case CalcMode::kLux:
      return StoreInput(placement.data, PROJECTOR_LUX, kModeLux, block.lux_in);
    case CalcMode::kPixel:
      return StoreInput(placement.data, PROJECTOR_PIXEL_SIZE, kModePixel, block.pixel_in_mm);
    case CalcMode::kDistance:
      return ApplyThrowDistanceEdit(placement, block);
    default:
      // Modes without a case of their own are taken as a width input too.
      return ApplyWidthInput(placement, cache, block.sw_in_cm);
  }
}

bool ApplyScreenWidthEdit(const Placement& placement, RecordCache& cache, double width) {
  const ProjectorSettings* record = ProjectorRecordForObject(cache, placement.data);
  const double distance = AimedDistance(placement.hold, placement.object);
  return ApplyWidthOfObject(placement.data, record, width, distance);
}

bool ApplyManagerEdit(host::BaseObject* object, double width) {
  ProjectorRecords* records = RecordsOf(object);
  if (records == nullptr) return false;
  const Placement placement = PlacementOf(*object, *records);
  if (!ApplyScreenWidthEdit(placement, records->cache, width)) return false;
  if (CalcModeIndexOf(placement.data) == kModeDistance) {
    MountLensForWidth(placement, records->cache, width);
  } else {
    MountBestLens(placement, records->cache, Kept::kStand);
  }
  // Looks the record up again, so it has to come after the lens was mounted.
  RefreshOptics(placement, records->cache);
  object->SetDirty(host::DIRTYFLAGS_DATA);
  return true;
}

void RefreshOptics(const Placement& placement, RecordCache& cache) {
  const ProjectorSettings* record = ProjectorRecordForObject(cache, placement.data);
  // The limits come first, so that the solver starts from parameters that already fit the model.
  ApplyProjectorRecord(placement.data, record);
  UpdateOpticsOfObject(placement.object, record, /*dragging=*/false);
}

void UpdateOpticsAfterEdit(const Placement& placement, RecordCache& cache) {
  ApplyStackOriginChange(placement, cache);
  RefreshOptics(placement, cache);
}

// The offsets depend on the grid and on the picture width, so a change of either makes the cached
// ones stale, and ClampShiftAxisFollow would then clamp for the former rig.
void RefreshStackTileOffsets(RecordCache& cache, const host::BaseContainer& data) {
  cache.tile_offsets =
      TileOffsets(ReadRigSettings(data, cache.Current()).Grid(), FlooredWidth(data));
}

Point2 ClampShiftAxisFollow(const RecordCache& cache, ShiftAxis edited, Point2 shift,
                            double requested) {
  return FindShiftLimitAlongAxis(cache.shift_region, cache.tile_offsets, true, edited, shift,
                                 requested);
}

}  // namespace kavel
