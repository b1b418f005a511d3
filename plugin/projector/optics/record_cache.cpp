/*
 * Finds the catalogue record that belongs to a projector's choices and keeps it until those
 * choices or the catalogue change. ProjectorRecordForObject compares a key made from the container
 * and the identity of the catalogue, and only a mismatch leads to a new read, which also renews
 * the shift region. The remaining readers go past the cache, for callers that have none or already
 * hold a record.
 */
#include "plugin/projector/optics/record_cache.h"

#include <utility>

#include "plugin/base/catalogue_access.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// A choice that affects the record but is absent from this key would leave an outdated record in
// the cache.
RecordCache::Key KeyOf(const host::BaseContainer& data) {
  return {.model = Get(data, PROJECTOR_MODEL),
          .lens = Get(data, PROJECTOR_LENS),
          .frame_choice = EffectiveFrameChoice(data),
          .accessory_choice = Get(data, PROJECTOR_ACCESSORY_CHOICE),
          .colour = Get(data, PROJECTOR_BODY_COLOUR)};
}

void RefreshDatabaseShiftRegion(RecordCache& cache) {
  const ProjectorSettings& record = *cache.settings;
  if (record.ImageCirclePoints.size() >= 3) {
    cache.shift_region = {.polygon = record.ImageCirclePoints, .aspect = record.Aspect};
    return;
  }
  // Fewer than three points enclose no area. Polygon and width are both reset, or the region of
  // the previous model would stay in force.
  cache.shift_region.polygon.clear();
  cache.shift_region.width = 0;
}

void RefreshCustomShiftRegion(RecordCache& cache, const host::BaseContainer& data) {
  const ShiftTravel travel = ReadCustomShiftTravel(data);
  cache.shift_region = {.polygon = CustomShiftZone(travel), .aspect = travel.aspect};
}

}  // namespace

bool WasRecordReadFor(const RecordCache& cache, const host::BaseContainer& data) {
  return cache.key == KeyOf(data);
}

const ProjectorSettings* ProjectorRecordForObject(RecordCache& cache,
                                                  const host::BaseContainer& data) {
  return ProjectorRecordForObject(cache, data, IsCustom(data) ? nullptr : GetProjectorDatabase());
}

const ProjectorSettings* ProjectorRecordForObject(
    RecordCache& cache, const host::BaseContainer& data,
    const std::shared_ptr<const ProjectorDatabase>& database) {
  if (IsCustom(data)) {
    cache.Invalidate();
    // Custom travel values are not part of the key, so the region is built anew on every call.
    RefreshCustomShiftRegion(cache, data);
    return nullptr;
  }
  if (database == nullptr) {
    cache.Invalidate();
    return nullptr;
  }
  const RecordCache::Key key = KeyOf(data);
  // The weak pointer does not keep an old catalogue alive. Once that is gone, lock() gives null,
  // which cannot equal the non-null `database`, and the record is read again.
  if (cache.key == key && cache.database.lock() == database) return cache.settings.get();

  std::shared_ptr<const ProjectorSettings> record =
      FillSettingsOfPlan(database.get(), ReadProjectorChoices(data));
  // Must precede the assignment below, which overwrites the previous id. Changing only the lens or
  // the frame starts no prefetch.
  if (record != nullptr && record->IdProjector != cache.settings->IdProjector) {
    PrefetchLensModelsAsync(record->IdProjector, record->IdLens);
  }
  // A failed read stores the shared empty record and not null, so that the cache can be
  // dereferenced without a test.
  cache.settings = record != nullptr ? std::move(record) : SharedNone<ProjectorSettings>();
  cache.key = key;
  cache.database = database;
  RefreshDatabaseShiftRegion(cache);
  return cache.settings.get();
}

std::shared_ptr<const ProjectorSettings> ReadModelSettings(const host::BaseContainer& data) {
  if (Get(data, PROJECTOR_MODEL) < 1) return nullptr;
  return FillSettingsFromDatabase(GetProjectorDatabase().get(), ReadProjectorChoices(data));
}

std::shared_ptr<const ProjectorSettings> RecordInUse(const host::BaseContainer& data,
                                                     const ProjectorSettings* given) {
  if (IsCustom(data)) return nullptr;
  if (given == nullptr) return ReadModelSettings(data);
  // The aliasing constructor with an empty owner yields a pointer that neither counts references
  // nor deletes the record.
  return {std::shared_ptr<const ProjectorSettings>(), LoadedRecord(given)};
}

void ReadDatabaseOptics(const host::BaseContainer& data, ProjectorSettings& settings) {
  if (IsCustom(data)) return;
  if (const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase()) {
    FillFiguresFromDatabase(*database, ReadProjectorChoices(data), settings);
  }
}

}  // namespace kavel
