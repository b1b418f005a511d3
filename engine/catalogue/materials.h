// Which material of the catalogue goes where on a model: one for a projector's body or an
// accessory; for a lens one a material slot, so that its glass can light up with the lamp.
// Reads the models through the catalogue's cache. Safe on any thread.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// How the lens of a projector was settled.
enum LensStatusCode : std::int32_t {
  kLensRelated = 1,    // it fits the projector
  kLensByDefault = 2,  // none asked for; the projector's default
  kLensReplaced = 3,   // it does not fit; the projector's default
  kLensUnrelated = 4,  // it does not fit and there is no default
  kLensNone = 5,       // none asked for and there is no default
  kLensUnknown = 6,    // the settled lens has no row
};

// How the material of a whole model was settled.
enum MaterialStatusCode : std::int32_t {
  kMaterialOwn = 7,
  kMaterialNone = 8,         // the row names none
  kMaterialUnknown = 9,      // the row names one that is missing
  kMaterialUnlabelled = 10,  // the material's label is empty
  kLensMaterialBody = 11,    // that of lens bodies
  kLensMaterialOwn = 12,     // the lens's own, for want of the former
  kLensMaterialUnlabelled = 13,
  kLensMaterialNone = 14,
  kLensMaterialBySlot = 15,  // the painted slots take its place
};

// What became of the slots of a model.
enum SlotPlanCode : std::int32_t {
  kSlotsNone = 16,  // no lens, no model or no named slot
  kSlotsPainted = 17,
  kSlotsUnpainted = 18,
  kSlotsWithoutFaces = 19,  // no faces, or not one slot index for each
  kSlotsProcedural = 20,    // the model is built from a preset
  kSlotsModelMissing = 21,
};

// What became of one slot.
enum SlotStatusCode : std::int32_t {
  kSlotAtRest = 22,
  kSlotLampOn = 23,
  kSlotMaterialMissing = 24,
  kSlotUnused = 25,   // no face is in it
  kSlotIgnored = 26,  // its name says nothing
};

struct MaterialSlot {
  std::int32_t SlotIndex = 0;
  std::string SlotName;
  std::int32_t IdPbrMaterialRest = 0;
  std::int32_t IdPbrMaterialOn = 0;  // 0: the rest material serves with the lamp on, too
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
  std::int32_t UnassignedFaces = 0;  // in no painted slot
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

// The glass of a lens with the lamp off and on; 0 when the catalogue has no such material.
std::int32_t FindLensOffMaterialId(const ProjectorDatabase& database);
std::int32_t FindLensOnMaterialId(const ProjectorDatabase& database);
// The lens body and its glass, for projectors that are not in the catalogue.
std::pair<std::int32_t, std::int32_t> FindLensMaterialIds(const ProjectorDatabase& database,
                                                          bool projecting);

// The lens that serves when `lens` is asked for: itself when it fits the projector, else the
// projector's default, else `lens` unchanged. `status`, when given, takes a LensStatusCode.
std::int32_t ResolveLensOfProjector(const ProjectorDatabase& database, std::int32_t projector,
                                    std::int32_t lens, LensStatusCode* status = nullptr);

MaterialResolution ResolveProjectorMaterial(const ProjectorDatabase& database,
                                            const ProjectorRow& projector);
MaterialResolution ResolveAccessoryMaterial(const ProjectorDatabase& database,
                                            const AccessoryRow& accessory);
MaterialResolution ResolveLensMaterial(const ProjectorDatabase& database, const LensRow& lens,
                                       bool projecting);
// Both of the above for a projector and the lens that serves.
ModelMaterialPlan ResolveModelMaterials(const ProjectorDatabase& database, std::int32_t projector,
                                        std::int32_t lens, bool projecting);

// Empty when no slot is painted or the mesh lacks one slot index for each face.
std::vector<FaceGroup> GroupFacesBySlot(const MaterialResolution& resolution,
                                        const ModelMesh& mesh);
// The material of a group; whether it exists is not looked up.
std::int32_t PickSlotMaterialId(const FaceGroup& group, bool projecting);

}  // namespace kavel
