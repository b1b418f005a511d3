// Makes a projector's materials on the main thread, so that builds on other threads find them.
#include <utility>

#include "engine/base/change_hash.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/projector_links.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/rules/stacking.h"
#include "plugin/projector/upkeep/casing_sync.h"
#include "plugin/projector/upkeep/needed_materials.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

// Everything that EnsureProjectorMaterials depends on.
std::uint64_t ExecutionStateHash(const host::BaseObject& object, const RecordCache& cache,
                                 const host::BaseDocument& document) {
  // The material count of changes notices a deleted material, and the address a projector that is
  // now in another document. Whether a record is loaded is mixed in because that can change while
  // the parameters stay the same.
  return ChangeHash()
      .MixAddress(&document)
      .Mix(document.GetHDirty(host::HDIRTYFLAGS_MATERIAL))
      .Mix(object.GetDirty(host::DIRTYFLAGS_DATA))
      .Mix(object.GetName().Hash())
      .Mix(LoadedRecord(cache.Current()) != nullptr)
      .Value();
}

// Mixes the shared materials into `shared`.
void EnsureAll(const NeededMaterials& needed, host::BaseObject& object,
               host::BaseDocument& document, ChangeHash& shared) {
  // Mixes in the identity of each material, so the hash changes when another object takes the
  // place of one of the same name.
  for (const CatalogueMaterial& material : needed.shared) {
    shared.Mix(HashObjectIdentity(
        EnsureDatabaseMaterial(&document, material.id, material.use, material.tint)));
  }
  if (needed.lens_on > 0) {
    UpdateLensOnMaterial(object, PROJECTOR_LENS_ON_MATERIAL, &document, needed.lens_on,
                         Get(object.Data(), PROJECTOR_BODY_COLOUR));
  }
}

void EnsureCustomMaterials(host::BaseObject& object, host::BaseContainer& data, Upkeep& upkeep,
                           host::BaseDocument& document, ChangeHash& shared) {
  const CasingKey current = ReadCasingKey(data);
  const std::optional<CasingKey> stored = ReadStoredCasingKey(data);
  if (!stored) StoreCasingKey(data, current);
  // Made for the stored key even if the parameters have moved on, so that dragging a slider does
  // not make a material at each step. The difference is left to ScheduleCasingSync. `stored` was
  // read before the key was written, so on the first pass it is empty and the current key is used.
  shared.Mix(HashObjectIdentity(EnsureCasingMaterial(&document, stored.value_or(current))));
  if (stored && !SameCasingKey(*stored, current)) ScheduleCasingSync(object, upkeep);

  // Without a catalogue just these materials are left out; the casing above does not need one.
  if (const auto database = GetProjectorDatabase()) {
    EnsureAll(MaterialsOfCustomProjector(*database), object, document, shared);
  }
  if (RefitCustomFrame(data)) object.SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_DESCRIPTION);
}

void EnsureProjectorMaterials(host::BaseObject& object, RecordCache& cache, Upkeep& upkeep,
                              host::BaseDocument& document) {
  host::BaseContainer* data = object.GetDataInstance();
  if (data == nullptr) return;
  const HeldCatalogue catalogue;
  // Counted before the first step that can make a material, so that the comparison at the end
  // covers them all.
  const std::int32_t count_before = document.GetMaterialCount();
  ChangeHash shared;

  // An existing slide material is left alone here; RefreshSlideMaterial is the way to update it
  // regardless.
  if (OwnMaterial(object, PROJECTOR_SLIDE_MATERIAL, &document) == nullptr) {
    UpdateSlideMaterial(object, cache);
  }
  if (IsCustom(*data)) {
    EnsureCustomMaterials(object, *data, upkeep, document, shared);
  } else if (const ProjectorSettings* record =
                 LoadedRecord(ProjectorRecordForObject(cache, *data))) {
    EnsureAll(MaterialsOfModel(*record), object, document, shared);
  }

  // Another projector may have made a shared material first: after a build of this one on a worker,
  // or in place of one that the user has deleted.
  const bool replaced = std::exchange(upkeep.shared_materials, shared.Value()) != shared.Value();
  const bool added = document.GetMaterialCount() != count_before;
  // The dirty flag is what makes NeedsBuild answer with a new build, which then finds the
  // materials. A replacement leaves the count unchanged, so it is tested for separately.
  if (added || replaced) object.SetDirty(host::DIRTYFLAGS_DATA);
  if (added) RequestActiveViewRedraw();
  // From now on, calls from other threads no longer ask for a redraw.
  upkeep.slide_doc_synced = true;
}

}  // namespace

void SyncProjectorMaterials(host::BaseObject& object, RecordCache& cache, Upkeep& upkeep,
                            host::BaseDocument& document) {
  const bool synced = upkeep.slide_doc_synced;
  if (!host::GeIsMainThread()) {
    // Materials are not made off the main thread. Until they have been made once, a redraw is
    // requested so that the main thread gets its turn.
    if (!synced) RequestActiveViewRedraw();
    return;
  }
  if (synced && ExecutionStateHash(object, cache, document) == upkeep.slide_doc_hash) return;
  EnsureProjectorMaterials(object, cache, upkeep, document);
  // Taken again after the work, since new materials and the dirty flag change the counts that are
  // hashed. The value from before would make the next call run everything again.
  upkeep.slide_doc_hash = ExecutionStateHash(object, cache, document);
}

// Goes past the hash and leaves it as it was, so the next SyncProjectorMaterials runs once more if
// the counts have moved.
void RefreshSlideMaterial(host::BaseObject* object) {
  ProjectorRecords* records = RecordsOf(object);
  if (records == nullptr || object->GetDocument() == nullptr || !host::GeIsMainThread()) return;
  UpdateSlideMaterial(*object, records->cache);
  EnsureProjectorMaterials(*object, records->cache, records->upkeep, *object->GetDocument());
}

}  // namespace kavel
