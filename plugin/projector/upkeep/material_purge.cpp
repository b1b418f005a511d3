// Works out which of the plug-in's shared materials a document still needs.
#include <algorithm>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/placement/choice_ids.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/scene_walk.h"
#include "plugin/objects/objects.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/upkeep/needed_materials.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

// Gathers the names of the materials in use: the constructor puts in the catalogue's slots,
// AddObject is called for each object of the scene, and Take ends the collection. The catalogue
// must not be null. It is held for the whole walk, so that all names come from the same one.
class UsedNames {
 public:
  // The slot materials of every 3D model always stay, which covers those of the projectors' own.
  explicit UsedNames(std::shared_ptr<const ProjectorDatabase> database)
      : database_(std::move(database)) {
    for (const Model3DMaterialRow& slot : database_->Model3DMaterials()) {
      Add(slot.IdPbrMaterial);
      Add(slot.IdPbrMaterialOn);
    }
  }

  void AddObject(const host::BaseObject& object) {
    // Asked of every object, since others than projectors can have a casing material too.
    if (const auto casing = BuilderCasingMaterialName(object)) names_.insert(casing->Utf8());
    ProjectorRecords* records = RecordsOf(&object);
    if (records == nullptr) return;
    const host::BaseContainer& data = object.Data();
    if (IsCustom(data)) {
      const std::optional<CasingKey> stored = ReadStoredCasingKey(data);
      // The stored key comes first: while a casing edit waits for its sync, the parameters are
      // already ahead, and the material in use is still the one with the stored key.
      names_.insert(CasingMaterialName(stored ? *stored : ReadCasingKey(data)).Utf8());
      Add(MaterialsOfCustomProjector(*database_));
      return;
    }
    // Has to precede the search below, which uses the key of the cache that this lookup goes
    // through.
    const auto* record = LoadedRecord(ProjectorRecordForObject(records->cache, data, database_));
    // Projectors with the same choices need the same materials.
    if (std::ranges::find(seen_, records->cache.key) != seen_.end()) return;
    seen_.push_back(records->cache.key);
    // The choices are added even without a loaded record, as they need just the parameters and the
    // catalogue.
    AddChoices(data);
    if (record != nullptr) Add(MaterialsOfModel(*record));
  }

  // Moves the names out, so it has to be the last call.
  MaterialNames Take() { return std::move(names_); }

 private:
  // Ids of 0 or less, unknown ids and rows without a label add nothing. The tint is part of the
  // name, so one row in two colours gives two names.
  void Add(std::int32_t id, const host::Vector& tint = kNoTint) {
    const PbrMaterialRow* row = id > 0 ? database_->FindPbrMaterial(id) : nullptr;
    if (row != nullptr && !row->Label.empty()) {
      names_.insert(MaterialNameWithColour(row->Label, tint).Utf8());
    }
  }

  void Add(const NeededMaterials& needed) {
    for (const CatalogueMaterial& material : needed.shared) Add(material.id, material.tint);
    Add(needed.lens_on);
  }

  void AddAccessory(std::int32_t id) {
    if (const AccessoryRow* accessory = database_->FindAccessory(id)) {
      Add(ResolveAccessoryMaterial(*database_, *accessory).IdPbrMaterial);
    }
  }

  // The chosen frame, and the model's other accessories whether they are mounted or not.
  void AddChoices(const host::BaseContainer& data) {
    const std::int32_t frame = DatabaseIdFromChoiceId(EffectiveFrameChoice(data));
    if (frame > 0) AddAccessory(frame);
    for (const ProjectorAccessoryRow* offered :
         database_->ProjectorAccessoriesOf(Get(data, PROJECTOR_MODEL))) {
      // Accessories that are frames are left out here, because of the frames only the chosen one
      // counts and it was added above.
      if (database_->AccessoryFrameOf(offered->IdAccessory) == nullptr) {
        AddAccessory(offered->IdAccessory);
      }
    }
  }

  std::shared_ptr<const ProjectorDatabase> database_;
  MaterialNames names_;
  std::vector<std::optional<RecordCache::Key>> seen_;
};

MaterialNames CollectUsedMaterialNames(const host::BaseDocument& document,
                                       const std::shared_ptr<const ProjectorDatabase>& database) {
  UsedNames used(database);
  // Has to reach all objects: a projector that is missed would leave its materials looking unused.
  for (const host::BaseObject& object : SceneWalk(document)) used.AddObject(object);
  return used.Take();
}

}  // namespace

bool PurgeOrphanedPluginMaterials(host::BaseDocument* document) {
  if (document == nullptr || !host::GeIsMainThread()) return false;
  // Without a catalogue it is unknown which shared materials are needed.
  const auto database = GetProjectorDatabase();
  // The null pointer stands for unknown needs, whereas an empty set would say that nothing is
  // used.
  if (database == nullptr) return PurgePluginMaterials(document, nullptr);
  const MaterialNames used = CollectUsedMaterialNames(*document, database);
  return PurgePluginMaterials(document, &used);
}

}  // namespace kavel
