/*
 * Assembles the light cone of a projector from its records and parameters, or returns nothing when
 * it has no usable beam. ReadGeneratorLightSource does the reading; the two Gather functions add
 * conditions about being lit, enabled and shown. ScreenCentreOfGenerator stands apart and needs
 * only the hold and the nominal distance, so it also answers for a projector without a mounted
 * lens.
 */
#include "plugin/projector/placement/cone_reader.h"

#include <cmath>
#include <stdexcept>

#include "engine/optics/input_floors.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {
namespace {

// Of all machines together, behind their lenses.
double LumensOnScreen(const host::BaseContainer& data, const ProjectorSettings* record) {
  // A null record means the custom value, also for a catalogue projector whose record is not
  // loaded. Two units of 10000 lumens count as 20000 before the lens loss.
  const double rated = record != nullptr ? record->Lumens : Get(data, CUSTOM_LUMENS);
  return LumensAfterLoss(rated * ReadRigSettings(data, record).unit_count,
                         RecordLensLoss(record, FlooredThrowRatio(data)));
}

double ApertureWidth(const host::BaseContainer& data, const ProjectorSettings* record) {
  // Also guards the access to the record below, which may be null. Diameters go in as metres, and
  // the width comes back in host units.
  const bool known = record != nullptr && record->HasLensGeometry;
  return kHostUnitsPerMetre *
         LensApertureWidth(
             {.is_custom = IsCustom(data),
              .has_db_lens_geometry = known,
              .custom_diameter = Get(data, CUSTOM_LENS_DIAMETER) * kMetresPerHostUnit,
              .db_lens_diameter = known ? record->LensDiameter * kMetresPerHostUnit : 0});
}

// The photometry inverts the frame of every source and throws when it cannot.
bool HasInverse(const ProjectorCone& cone) {
  // Only the attempt matters, so the inverse is discarded. Exceptions of other types pass through
  // to the caller.
  try {
    static_cast<void>(ProjectorLightSourceFromCone(cone).cone_world.Inverse());
    return true;
  } catch (const std::runtime_error&) {
    return false;
  }
}

}  // namespace

std::optional<ProjectorCone> ReadGeneratorLightSource(const host::BaseObject* object) {
  const ProjectorRecords* records = RecordsOf(object);
  // The records are checked first, so the object is dereferenced only once it is known to have
  // them.
  if (records == nullptr || IsFlattened(object->GetMg())) return std::nullopt;
  const host::BaseContainer& data = object->Data();
  if (!IsCustom(data) && !HasMountedLens(data)) return std::nullopt;
  // A custom projector ignores its record even when one is still cached.
  const ProjectorSettings* record =
      IsCustom(data) ? nullptr : LoadedRecord(records->cache.settings.get());

  const Point2 shift = ShiftWithLensCentre(data);
  ProjectorCone cone = {.world = BeamInWorld(records->hold, records->built, *object),
                        .sw = FlooredWidth(data),
                        .aspect = MatrixSizeOf(data, record).Aspect(),
                        .tr = FlooredThrowRatio(data),
                        .h = shift.x,
                        .v = shift.y,
                        .lumens = LumensOnScreen(data, record),
                        .aperture = ApertureWidth(data, record)};
  const double measured = AimedDistance(records->hold, *object);
  // The floor is applied to the result as well, so the distance is at least 0.001, also for NaN.
  cone.d_scr = std::fmax(ScreenDistance(measured, cone.sw, cone.tr, kOpticsFloor), kOpticsFloor);
  // Tested last, because the light source is made from the complete cone, distance included.
  if (!HasInverse(cone)) return std::nullopt;
  return cone;
}

std::optional<ProjectorCone> GatherLitProjectorSource(const host::BaseObject* object) {
  return IsProjectorLit(object) ? ReadGeneratorLightSource(object) : std::nullopt;
}

std::optional<ProjectorCone> GatherActiveProjectorSource(const host::BaseObject* object) {
  std::optional<ProjectorCone> cone = ReadGeneratorLightSource(object);
  // The null test has to come first, as the other two terms dereference the object.
  const bool enabled = object != nullptr && object->GetDeformMode() && IsShownAnywhere(*object);
  if (!ConeEvaluatedRule(enabled, cone.has_value(), IsProjectorLit(object))) cone.reset();
  return cone;
}

std::optional<host::Vector> ScreenCentreOfGenerator(const host::BaseObject* object) {
  const ProjectorRecords* records = RecordsOf(object);
  if (records == nullptr) return std::nullopt;
  if (const auto target = AimedTarget(records->hold, *object)) return target;
  // Without an aimed target the picture is taken to lie straight ahead, at the distance that suits
  // its width and throw ratio.
  return PointAhead(records->hold, *object, NominalDistance(object->Data()));
}

}  // namespace kavel
