/*
 * Works out which PBR material a projector body, an accessory or a lens gets, and records in
 * status codes how each answer was reached. ResolveModelMaterials runs the full path: projector
 * row, body material, lens choice, then lens material. For a lens, DescribeModel, PlanSlots and
 * ChooseLensMaterial share one MaterialResolution and must run in that order, since each reads
 * fields set before it. GroupFacesBySlot turns the finished slots into face lists that keep both
 * the lamp-off and the lamp-on id. Missing rows or models give zero ids and a status, not an
 * error.
 */
#include "engine/catalogue/materials.h"

#include <algorithm>
#include <optional>
#include <string_view>

namespace kavel {
namespace {

// All three are material labels, and the first two are also slot names, with shifted meanings: the
// slot "LensOn" rests on the material labelled "LensOff", while the slot "LensOff" takes the
// material labelled "LensBody".
constexpr std::string_view kLensOff = "LensOff";
constexpr std::string_view kLensOn = "LensOn";
constexpr std::string_view kLensBody = "LensBody";

// Scans the table for an exact, case-sensitive match. The first row wins if a label occurs twice,
// and 0 means not found, which is why callers test for ids above 0.
std::int32_t FindMaterialId(const ProjectorDatabase& database, std::string_view label) {
  for (const PbrMaterialRow& row : database.PbrMaterials()) {
    if (row.Label == label) return row.IdPbrMaterial;
  }
  return 0;
}

// With rest 4 and on 9, a projecting lamp gives 9; with on 0 it gives 4. The result is 0 if the
// rest id is 0 and no lamp-on id applies.
std::int32_t PickMaterialId(std::int32_t rest, std::int32_t on, bool projecting) {
  return projecting && on > 0 ? on : rest;
}

// Records the model's properties in `result`. Returns its mesh, or null if it cannot be loaded.
const ModelMesh* DescribeModel(const ProjectorDatabase& database, const std::string& name,
                               MaterialResolution& result) {
  // Set before the lookup, so that SlotObstacle can tell a lens without a model from one whose
  // model cannot be loaded.
  result.Model3DName = name;
  const ModelMesh* mesh = database.GetModel3D(name);
  if (mesh == nullptr) return nullptr;
  result.Procedural = mesh->isProcedural;
  result.HasFaces = !mesh->isProcedural && !mesh->faces.empty();
  result.FaceCount = static_cast<std::int32_t>(mesh->faces.size());
  return mesh;
}

MaterialResolution ResolveOwnMaterial(const ProjectorDatabase& database, const std::string& model,
                                      std::int32_t material) {
  MaterialResolution result;
  const PbrMaterialRow* row = material > 0 ? database.FindPbrMaterial(material) : nullptr;
  if (material <= 0) {
    result.MaterialStatus = kMaterialNone;
  } else if (row == nullptr) {
    result.MaterialStatus = kMaterialUnknown;
  } else if (row->Label.empty()) {
    result.MaterialStatus = kMaterialUnlabelled;
  } else {
    result.MaterialStatus = kMaterialOwn;
    result.IdPbrMaterial = material;
  }
  // The mesh pointer is not needed, because one material covers the whole model. A model that
  // fails to load leaves the face count at 0 and does not change the material found above.
  DescribeModel(database, model, result);
  result.SlotStatus = kSlotsNone;
  result.UnassignedFaces = result.FaceCount;
  return result;
}

bool HasFaceSlots(const ModelMesh& mesh) {
  return !mesh.faces.empty() && mesh.faceMaterials.size() == mesh.faces.size();
}

// Returns the reason why a lens model's slots cannot be painted, or nullopt if they can.
std::optional<SlotPlanCode> SlotObstacle(const std::string& name, const ModelMesh* mesh) {
  // The null test must precede every use of `mesh`. The first obstacle found is the one reported.
  if (name.empty()) return kSlotsNone;
  if (mesh == nullptr) return kSlotsModelMissing;
  if (mesh->isProcedural) return kSlotsProcedural;
  const std::vector<std::string>& names = mesh->materialSlotNames;
  // all_of is true for an empty list, so this covers both a mesh without slot names and one whose
  // names are all blank.
  if (std::all_of(names.begin(), names.end(), [](const auto& n) { return n.empty(); })) {
    return kSlotsNone;
  }
  if (!HasFaceSlots(*mesh)) return kSlotsWithoutFaces;
  return std::nullopt;
}

// Lists a mesh's named slots, with their face counts and the materials that their names select.
std::vector<MaterialSlot> ListSlots(const ProjectorDatabase& database, const ModelMesh& mesh) {
  const std::vector<std::string>& names = mesh.materialSlotNames;
  std::vector<std::int32_t> faces(names.size());
  for (const std::int32_t slot : mesh.faceMaterials) {
    // Faces without a slot carry -1, and a document may name a slot beyond the list; neither is
    // counted. The sign is tested first because -1 cast to size_t would be huge.
    if (slot >= 0 && static_cast<std::size_t>(slot) < faces.size()) ++faces[slot];
  }
  std::vector<MaterialSlot> slots;
  for (std::size_t i = 0; i < names.size(); ++i) {
    if (names[i].empty()) continue;
    MaterialSlot slot;
    // Keeps the index in the mesh, not the position in `slots`, because blank names are skipped.
    // For the names {"", "LensOn"}, the only entry has SlotIndex 1, which is what faceMaterials
    // refers to.
    slot.SlotIndex = static_cast<std::int32_t>(i);
    slot.SlotName = names[i];
    slot.FaceCount = faces[i];
    // The slot "LensOn" is the glass, which lights up; the slot "LensOff" is the barrel.
    if (names[i] == kLensOn) {
      slot.IdPbrMaterialRest = FindLensOffMaterialId(database);
      slot.IdPbrMaterialOn = FindLensOnMaterialId(database);
    } else if (names[i] == kLensOff) {
      // The lamp-on id stays 0, so the barrel looks the same with the lamp on.
      slot.IdPbrMaterialRest = FindMaterialId(database, kLensBody);
    } else {
      slot.Status = kSlotIgnored;
    }
    slots.push_back(std::move(slot));
  }
  return slots;
}

void ChooseSlotMaterial(const ProjectorDatabase& database, bool projecting, MaterialSlot& slot) {
  if (slot.Status == kSlotIgnored) return;
  if (slot.FaceCount == 0) {
    slot.Status = kSlotUnused;
    return;
  }
  // Set before the material is looked up: a used, recognised slot counts as painted even if its
  // material turns out to be missing.
  slot.Applied = true;
  const std::int32_t picked =
      PickMaterialId(slot.IdPbrMaterialRest, slot.IdPbrMaterialOn, projecting);
  const PbrMaterialRow* row = picked > 0 ? database.FindPbrMaterial(picked) : nullptr;
  if (row == nullptr || row->Label.empty()) {
    slot.Status = kSlotMaterialMissing;
    return;
  }
  slot.ChosenMaterialId = picked;
  slot.Status = projecting && slot.IdPbrMaterialOn > 0 ? kSlotLampOn : kSlotAtRest;
}

void PlanSlots(const ProjectorDatabase& database, const ModelMesh* mesh, bool projecting,
               MaterialResolution& result) {
  result.UnassignedFaces = result.FaceCount;
  const std::optional<SlotPlanCode> obstacle = SlotObstacle(result.Model3DName, mesh);
  // Provisional: the loop below changes it to kSlotsPainted once a slot is applied.
  result.SlotStatus = obstacle.value_or(kSlotsUnpainted);
  if (obstacle) return;
  result.Slots = ListSlots(database, *mesh);
  for (MaterialSlot& slot : result.Slots) {
    ChooseSlotMaterial(database, projecting, slot);
    if (!slot.Applied) continue;
    // Of 100 faces with 30 in "LensOn" and 50 in "LensOff", 20 remain unassigned. Faces in ignored
    // slots stay in that remainder.
    result.UnassignedFaces -= slot.FaceCount;
    result.SlotStatus = kSlotsPainted;
  }
}

void ChooseLensMaterial(const ProjectorDatabase& database, const LensRow& lens,
                        MaterialResolution& result) {
  if (result.SlotStatus == kSlotsPainted) {
    result.MaterialStatus = kLensMaterialBySlot;
    return;
  }
  const std::int32_t body = FindMaterialId(database, kLensBody);
  // The shared body material takes precedence over the lens's own, which is consulted only if no
  // row has the shared label.
  if (body > 0) {
    result.MaterialStatus = kLensMaterialBody;
    result.IdPbrMaterial = body;
    return;
  }
  const PbrMaterialRow* own =
      lens.IdPbrMaterial > 0 ? database.FindPbrMaterial(lens.IdPbrMaterial) : nullptr;
  if (own == nullptr) {
    result.MaterialStatus = kLensMaterialNone;
  } else if (own->Label.empty()) {
    result.MaterialStatus = kLensMaterialUnlabelled;
  } else {
    result.MaterialStatus = kLensMaterialOwn;
    result.IdPbrMaterial = lens.IdPbrMaterial;
  }
}

}  // namespace

std::int32_t FindLensOffMaterialId(const ProjectorDatabase& database) {
  return FindMaterialId(database, kLensOff);
}

std::int32_t FindLensOnMaterialId(const ProjectorDatabase& database) {
  return FindMaterialId(database, kLensOn);
}

std::pair<std::int32_t, std::int32_t> FindLensMaterialIds(const ProjectorDatabase& database,
                                                          bool projecting) {
  return {
      FindMaterialId(database, kLensBody),
      PickMaterialId(FindLensOffMaterialId(database), FindLensOnMaterialId(database), projecting)};
}

std::int32_t ResolveLensOfProjector(const ProjectorDatabase& database, std::int32_t projector,
                                    std::int32_t lens, LensStatusCode* status) {
  const RelationRow* relation = lens > 0 ? database.FindRelation(projector, lens) : nullptr;
  LensStatusCode code = kLensRelated;
  // No match leads to the default relation. If there is none either, the requested id is returned
  // as it came, so callers must check `status` to learn whether that lens fits.
  if (relation == nullptr) {
    relation = database.DefaultRelationOf(projector);
    code = lens > 0 ? (relation != nullptr ? kLensReplaced : kLensUnrelated)
                    : (relation != nullptr ? kLensByDefault : kLensNone);
  }
  if (status != nullptr) *status = code;
  return relation != nullptr ? relation->IdLens : lens;
}

MaterialResolution ResolveProjectorMaterial(const ProjectorDatabase& database,
                                            const ProjectorRow& projector) {
  return ResolveOwnMaterial(database, projector.Model3DName, projector.IdPbrMaterial);
}

MaterialResolution ResolveAccessoryMaterial(const ProjectorDatabase& database,
                                            const AccessoryRow& accessory) {
  return ResolveOwnMaterial(database, accessory.Model3DName, accessory.IdPbrMaterial);
}

MaterialResolution ResolveLensMaterial(const ProjectorDatabase& database, const LensRow& lens,
                                       bool projecting) {
  MaterialResolution result;
  const ModelMesh* mesh = DescribeModel(database, lens.Model3DName, result);
  PlanSlots(database, mesh, projecting, result);
  ChooseLensMaterial(database, lens, result);
  return result;
}

ModelMaterialPlan ResolveModelMaterials(const ProjectorDatabase& database, std::int32_t projector,
                                        std::int32_t lens, bool projecting) {
  ModelMaterialPlan plan;
  plan.IdProjector = projector;
  plan.LensRequested = lens;
  plan.Projecting = projecting;
  const ProjectorRow* row = database.FindProjector(projector);
  // The lens is not resolved for an unknown projector, so LensStatus keeps its zero value, which
  // is none of the named codes.
  if (row == nullptr) return plan;
  plan.ProjectorFound = true;
  plan.Body = ResolveProjectorMaterial(database, *row);
  plan.IdLens = ResolveLensOfProjector(database, projector, lens, &plan.LensStatus);
  if (plan.IdLens <= 0) return plan;
  const LensRow* lens_row = database.FindLens(plan.IdLens);
  // Overwrites the status from ResolveLensOfProjector. IdLens keeps the id that has no row.
  if (lens_row == nullptr) {
    plan.LensStatus = kLensUnknown;
    return plan;
  }
  plan.LensFound = true;
  plan.Lens = ResolveLensMaterial(database, *lens_row, projecting);
  return plan;
}

// `mesh` must be the one that `resolution` was made from, since slots are matched by index alone.
// Faces marked -1 match no slot and end up in no group.
std::vector<FaceGroup> GroupFacesBySlot(const MaterialResolution& resolution,
                                        const ModelMesh& mesh) {
  std::vector<FaceGroup> groups;
  if (!HasFaceSlots(mesh)) return groups;
  for (const MaterialSlot& slot : resolution.Slots) {
    if (!slot.Applied) continue;
    FaceGroup group = {
        slot.SlotIndex, slot.SlotName, slot.IdPbrMaterialRest, slot.IdPbrMaterialOn, {}};
    for (std::size_t face = 0; face < mesh.faceMaterials.size(); ++face) {
      if (mesh.faceMaterials[face] == slot.SlotIndex) {
        group.FaceIndices.push_back(static_cast<std::int32_t>(face));
      }
    }
    if (!group.FaceIndices.empty()) groups.push_back(std::move(group));
  }
  return groups;
}

std::int32_t PickSlotMaterialId(const FaceGroup& group, bool projecting) {
  return PickMaterialId(group.IdPbrMaterialRest, group.IdPbrMaterialOn, projecting);
}

}  // namespace kavel
