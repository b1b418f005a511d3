// Assigns catalogue materials to models: one for a projector body or an accessory, and one per
// material slot for a lens, so that its glass can light up with the lamp. Models are read through
// the catalogue's cache. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// How a projector's lens was resolved.
enum LensStatusCode : std::int32_t {
  kLensRelated = 1,    // the requested lens fits the projector
  kLensByDefault = 2,  // none requested; using the projector's default
  kLensReplaced = 3,   // the requested lens does not fit; using the default
  kLensUnrelated = 4,  // the requested lens does not fit and there is no default
  kLensNone = 5,       // none requested and there is no default
  kLensUnknown = 6,    // the resolved lens has no row
};

// How the material of a whole model was resolved.
enum MaterialStatusCode : std::int32_t {
  kMaterialOwn = 7,
  kMaterialNone = 8,         // the row specifies no material
  kMaterialUnknown = 9,      // the specified material does not exist
  kMaterialUnlabelled = 10,  // the material's label is empty
  kLensMaterialBody = 11,    // the shared lens-body material
  kLensMaterialOwn = 12,     // the lens's own material, as there is no shared one
  kLensMaterialUnlabelled = 13,
  kLensMaterialNone = 14,
  kLensMaterialBySlot = 15,  // per-slot materials are used instead
};

// The outcome for a model's material slots as a whole.
enum SlotPlanCode : std::int32_t {
  kSlotsNone = 16,  // no lens, no model or no named slot
  kSlotsPainted = 17,
  kSlotsUnpainted = 18,
  kSlotsWithoutFaces = 19,  // no faces, or not exactly one slot index per face
  kSlotsProcedural = 20,    // the model is built from a preset
  kSlotsModelMissing = 21,
};

// The outcome for a single slot.
enum SlotStatusCode : std::int32_t {
  kSlotAtRest = 22,
  kSlotLampOn = 23,
  kSlotMaterialMissing = 24,
  kSlotUnused = 25,   // no face uses the slot
  kSlotIgnored = 26,  // the slot name is not recognised
};

struct MaterialSlot {
  std::int32_t SlotIndex = 0;
  std::string SlotName;
  std::int32_t IdPbrMaterialRest = 0;
  std::int32_t IdPbrMaterialOn = 0;  // 0: use the rest material with the lamp on, too
  std::int32_t FaceCount = 0;
  bool Applied = false;
  std::int32_t ChosenMaterialId = 0;
  SlotStatusCode Status{};
};

struct MaterialResolution {
  std::string Model3DName;
  bool HasFaces = false;
  bool Procedural = false;
  std::int32_t FaceCount = 0;
  std::int32_t IdPbrMaterial = 0;
  MaterialStatusCode MaterialStatus{};
  SlotPlanCode SlotStatus{};
  std::vector<MaterialSlot> Slots;
  std::int32_t UnassignedFaces = 0;  // faces not in any painted slot
};

struct ModelMaterialPlan {
  std::int32_t IdProjector = 0;
  bool ProjectorFound = false;
  std::int32_t LensRequested = 0;
  std::int32_t IdLens = 0;
  LensStatusCode LensStatus{};
  bool LensFound = false;
  bool Projecting = false;
  MaterialResolution Body;
  MaterialResolution Lens;
};

// The faces of one painted slot, in ascending order.
struct FaceGroup {
  std::int32_t SlotIndex = 0;
  std::string SlotName;
  std::int32_t IdPbrMaterialRest = 0;
  std::int32_t IdPbrMaterialOn = 0;
  std::vector<std::int32_t> FaceIndices;
};

// Return the lens glass material with the lamp off and on, or 0 if the catalogue lacks it.
std::int32_t FindLensOffMaterialId(const ProjectorDatabase& database);
std::int32_t FindLensOnMaterialId(const ProjectorDatabase& database);
// Returns the lens body and glass materials for custom projectors.
std::pair<std::int32_t, std::int32_t> FindLensMaterialIds(const ProjectorDatabase& database,
                                                          bool projecting);

// Returns `lens` if it fits the projector, else the projector's default lens, else `lens`
// unchanged. Reports which case applied in `status` unless that is null.
std::int32_t ResolveLensOfProjector(const ProjectorDatabase& database, std::int32_t projector,
                                    std::int32_t lens, LensStatusCode* status = nullptr);

MaterialResolution ResolveProjectorMaterial(const ProjectorDatabase& database,
                                            const ProjectorRow& projector);
MaterialResolution ResolveAccessoryMaterial(const ProjectorDatabase& database,
                                            const AccessoryRow& accessory);
MaterialResolution ResolveLensMaterial(const ProjectorDatabase& database, const LensRow& lens,
                                       bool projecting);
// Resolves the lens, then the materials of both the body and the lens.
ModelMaterialPlan ResolveModelMaterials(const ProjectorDatabase& database, std::int32_t projector,
                                        std::int32_t lens, bool projecting);

// Empty if no slot is painted or the mesh does not have one slot index per face.
std::vector<FaceGroup> GroupFacesBySlot(const MaterialResolution& resolution,
                                        const ModelMesh& mesh);
// Returns the group's material id without checking that the material exists.
std::int32_t PickSlotMaterialId(const FaceGroup& group, bool projecting);

}  // namespace kavel
