/*
 * Gathers a projector's stack, shifts, positions and angles into plain values for a report. The
 * optical figures come from the object's loaded record, or else from the database. From them
 * follow the rig and the region that the shift may use, and these decide whether the rig fits and
 * feed the solver that gives each machine its own shift. Positions and angles rest on the last
 * build where there is one, and otherwise on the object's matrix and computed values.
 */
#include "plugin/projector/object/report_snapshot.h"

#include <cmath>
#include <map>
#include <numbers>
#include <utility>

#include "engine/placement/rig_fit.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/scene/group_nulls.h"

namespace kavel {
namespace {

// Anything up to this counts as rounding. It applies only to the flags for the single axes;
// has_residual has its own test in UnitHasResidual.
constexpr double kSmallestResidual = 1e-9;

// The remainder keeps the sign of the angle and stays within 360 either way, so one correction is
// enough: 270 becomes -90, 540 leaves 180 and stays, and -180 turns into 180.
double WrappedDegrees(double radians) {
  const double degrees = std::fmod(radians * (180 / std::numbers::pi), 360);
  if (degrees > 180) return degrees - 360;
  return degrees <= -180 ? degrees + 360 : degrees;
}

double ShiftPercent(const host::BaseContainer& data, ShiftAxis axis, double shift) {
  return ShiftToHalfHeightPercent(axis, Get(data, COMPUTED_MATRIX_WIDTH),
                                  Get(data, COMPUTED_MATRIX_HEIGHT), shift);
}

// The object's own axes will not do: they lack the bank, and point back at the lens while the
// origin is held at the target.
SnapshotAngles AnglesOfBeam(const host::BaseObject& object, const LastBuild& built) {
  const host::Matrix world = object.GetMg();
  // Before the first build there is no beam to go by, so the object's axes have to serve after
  // all.
  if (!built.world) return SnapshotAnglesOf(world);
  // The beam frame is relative to the object. Combined with the present world matrix, it also
  // follows a move made since the build.
  return SnapshotAnglesOf(BeamFrameToAimMatrix(HostMatrixToBeamFrame(world * built.beam_frame)));
}

// Where the machines stand in the world: as they were built, or else as the rig's grid says.
class UnitPositions {
 public:
  explicit UnitPositions(const host::BaseObject& object) : rig_(object.GetMg()) {
    const host::BaseObject* root = object.GetCache();
    if (root == nullptr) {
      // Nothing is built yet, so the rig keeps the object's axes but starts at the computed lens
      // point, and Of uses the grid's offsets throughout.
      rig_.off = Get(object.Data(), COMPUTED_LENS_POINT);
      return;
    }
    // The machines' positions are relative to the root, so its own matrix has to be included.
    rig_ = rig_ * root->GetMl();
    for (const host::BaseObject* unit = root->GetDown(); unit != nullptr; unit = unit->GetNext()) {
      // Children that are not machines have no index and are passed over. Should two share a
      // place, the first one counts.
      if (const std::optional<StackUnitPlace> place = StackUnitIndex(*unit)) {
        built_.try_emplace({place->row, place->column}, unit->GetMl().off);
      }
    }
  }

  // A machine missing from the build falls back to the grid. If two rows were built and the
  // settings now ask for three, the third row is placed by its offset.
  host::Vector Of(const StackUnitShift& unit, const host::Vector& offset) const {
    const auto built = built_.find({unit.row, unit.column});
    return rig_ * (built != built_.end() ? built->second : offset);
  }

 private:
  host::Matrix rig_;
  std::map<std::pair<std::int32_t, std::int32_t>, host::Vector> built_;
};

std::vector<StackUnitSnapshot> SnapshotUnits(const host::BaseObject& object, const StackGrid& grid,
                                             const ShiftRegion& region, bool fits,
                                             const SnapshotAngles& angles) {
  const host::BaseContainer& data = object.Data();
  const double width = FlooredWidth(data);
  const UnitPositions positions(object);
  std::vector<StackUnitSnapshot> units;
  for (const StackUnitShift& unit :
       SolveStackUnitShifts(grid, region, fits, width, StoredShift(data))) {
    const host::Vector offset = {unit.x, unit.y, 0};
    // The offset is the grid's even where the position comes from the build, so the two can differ
    // until the next build.
    units.push_back({.row = unit.row,
                     .column = unit.column,
                     .offset = offset,
                     .position = positions.Of(unit, offset),
                     .shift_h = ShiftPercent(data, ShiftAxis::kHorizontal, unit.shift_h),
                     .shift_v = ShiftPercent(data, ShiftAxis::kVertical, unit.shift_v),
                     .has_residual = UnitHasResidual(unit),
                     .residual_h = std::abs(unit.residual_h) > kSmallestResidual,
                     .residual_v = std::abs(unit.residual_v) > kSmallestResidual,
                     .miss_distance = StackUnitMissDistance(unit, width),
                     .angles = angles});
  }
  return units;
}

}  // namespace

SnapshotAngles SnapshotAnglesOf(const host::Matrix& matrix) {
  const host::Vector hpb = MatrixToHPB(matrix);
  return {WrappedDegrees(hpb.x), WrappedDegrees(hpb.y), WrappedDegrees(hpb.z)};
}

std::optional<ProjectorSnapshot> SnapshotProjectorForReport(const host::BaseObject* object) {
  ProjectorRecords* records = RecordsOf(object);
  if (records == nullptr) return std::nullopt;
  const host::BaseContainer& data = object->Data();

  // Declared at this level because record may point to it until the snapshot is complete.
  ProjectorSettings figures;
  const ProjectorSettings* record = LoadedRecord(ProjectorRecordForObject(records->cache, data));
  if (record == nullptr) {
    ReadDatabaseOptics(data, figures);
    // Checked once more, so record stays null if the database gave no usable figures either.
    record = LoadedRecord(&figures);
  }
  const RigSettings rig = ReadRigSettings(data, record);
  const ShiftRegion region = SlidePolygonForObject(data, record);
  const bool fits = RigFits(data, rig, region);
  const Point2 shift = StoredShift(data);
  // Worked out once and shared, as the machines of a stack all point the same way.
  const SnapshotAngles angles = AnglesOfBeam(*object, records->built);
  return ProjectorSnapshot{
      .multi = rig.IsStacked(),
      .rows = rig.rows,
      .columns = rig.columns,
      .vertical_pitch = rig.vertical_pitch,
      .horizontal_pitch = rig.horizontal_pitch,
      .shift_h = ShiftPercent(data, ShiftAxis::kHorizontal, shift.x),
      .shift_v = ShiftPercent(data, ShiftAxis::kVertical, shift.y),
      .lens_offset_h =
          ShiftPercent(data, ShiftAxis::kHorizontal, Get(data, COMPUTED_CENTER_LENS_X)),
      .lens_offset_v = ShiftPercent(data, ShiftAxis::kVertical, Get(data, COMPUTED_CENTER_LENS_Y)),
      .fits = fits,
      .region_has_area = RegionHasArea(region),
      .angles = angles,
      .units = SnapshotUnits(*object, rig.Grid(), region, fits, angles)};
}

}  // namespace kavel
