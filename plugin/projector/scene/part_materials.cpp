/*
 * Attaches materials to finished parts as texture tags. A part first gets one material for its
 * whole surface, and then further tags that are limited to named face selections, for zones such
 * as the glass. Materials are looked up by catalogue id, except that lit glass may use the
 * projector's own material. A material that cannot be had is skipped or replaced, so painting
 * never stops a build.
 */
#include "plugin/projector/scene/part_materials.h"

#include <optional>
#include <utility>

#include "plugin/base/catalogue_access.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/part_objects.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

void TagWithDatabaseMaterial(host::BaseObject& part, const host::BaseObject& projector,
                             std::int32_t id, MaterialUse use, const host::Vector& tint) {
  const host::BaseMaterial* material =
      EnsureDatabaseMaterial(projector.GetDocument(), id, use, tint);
  if (material != nullptr) CreateUvwTextureTag(part, material);
}

// The lit glass in the projector's own colour, or null.
const host::BaseMaterial* OwnLampOnMaterial(const host::BaseObject& projector) {
  return OwnMaterial(projector, PROJECTOR_LENS_ON_MATERIAL, projector.GetDocument());
}

// `own_lamp_on`, unless null, replaces the catalogue's material for a lit zone.
void AddMaterialZones(host::BaseObject& part, host::BaseDocument* document,
                      const std::vector<FaceGroup>& zones, bool lit,
                      const host::BaseMaterial* own_lamp_on) {
  // The face indices belong to the catalogue mesh. A body that fell back to another object type
  // has no such faces and keeps just its overall material.
  if (part.GetType() != host::Opolygon) return;
  for (const FaceGroup& zone : zones) {
    const std::int32_t id = PickSlotMaterialId(zone, lit);
    // The projector's own material steps in only where the zone's lit material was actually
    // picked. A lit zone for which another id was picked keeps the catalogue's material, and the
    // id must be positive, so two equal ids of zero do not count as a match.
    const bool own = lit && own_lamp_on != nullptr && id > 0 && id == zone.IdPbrMaterialOn;
    const host::BaseMaterial* material = own ? own_lamp_on : EnsureDatabaseMaterial(document, id);
    if (material == nullptr) continue;
    host::Owned<host::SelectionTag> faces = host::SelectionTag::Alloc();
    if (faces == nullptr) continue;
    // The texture tag refers to the selection by this name, so the slot number has to keep the
    // zones of one part apart.
    const host::String name = "MaterialZone " + std::to_string(zone.SlotIndex);
    faces->SetName(name);
    for (const std::int32_t face : zone.FaceIndices) faces->Select(face);
    CreateUvwTextureTag(part, material, name, part.InsertTag(std::move(faces), part.GetLastTag()));
  }
}

}  // namespace

void PaintPart(host::BaseObject& part, const host::BaseObject& projector, std::int32_t material,
               const host::Vector& tint) {
  TagWithDatabaseMaterial(part, projector, material, MaterialUse::kPart, tint);
}

void PaintCatalogueBody(host::BaseObject& body, const host::BaseObject& projector,
                        const ProjectorSettings& model, bool lit) {
  TagWithDatabaseMaterial(body, projector, model.BodyMaterialId, MaterialUse::kBody,
                          ToHostColour(model.MaterialColour));
  // Null because the projector's own lamp colour is meant for the lens; lit zones on the body keep
  // the catalogue's material.
  AddMaterialZones(body, projector.GetDocument(), *model.BodyFaceGroups, lit, nullptr);
}

void PaintCatalogueLens(host::BaseObject& lens, const host::BaseObject& projector,
                        const ProjectorSettings& model, bool lit) {
  PaintPart(lens, projector, model.LensMaterialId);
  AddMaterialZones(lens, projector.GetDocument(), *model.LensFaceGroups, lit,
                   OwnLampOnMaterial(projector));
}

void PaintCustomBody(host::BaseObject& body, const host::BaseObject& projector) {
  if (body.GetType() != host::Opolygon) return;  // the decal needs the box's own coordinates
  const CasingKey current = ReadCasingKey(projector.Data());
  // Without a stored key the current one is used, so the comparison succeeds and the casing
  // material is requested. A stored key that differs means that the dimensions or other inputs
  // have changed since, and the body shows its plain colour.
  const CasingKey stored = ReadStoredCasingKey(projector.Data()).value_or(current);
  const host::BaseMaterial* casing = SameCasingKey(stored, current)
                                         ? EnsureCasingMaterial(projector.GetDocument(), stored)
                                         : nullptr;
  // Also null when the material could not be provided, in which case the plain colour stands in as
  // well.
  if (casing != nullptr) {
    CreateUvwTextureTag(body, casing);
  } else {
    SetDisplayColour(body, current.colour);
  }
}

void PaintCustomLens(host::BaseObject& lens, const host::BaseObject& projector, bool lit) {
  // Holding the pointer keeps the database alive during both lookups below.
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  if (database == nullptr) return;
  const auto [barrel_id, glass_id] = FindLensMaterialIds(*database, lit);
  PaintPart(lens, projector, barrel_id);

  // Compares with the glass of an unlit lens. If lit glass has id 12 and unlit glass 11, the lens
  // glows; with the lamp off both lookups give 11, and the projector's own colour is not used.
  const bool glows = glass_id != FindLensMaterialIds(*database, false).second;
  const host::BaseMaterial* glass = glows ? OwnLampOnMaterial(projector) : nullptr;
  if (glass == nullptr) glass = EnsureDatabaseMaterial(projector.GetDocument(), glass_id);
  // Comes after the barrel's material, which was applied to the whole lens, and is limited to the
  // glass faces by the selection's name.
  if (glass != nullptr) CreateUvwTextureTag(lens, glass, kGlassSelection, lens.GetLastTag());
}

}  // namespace kavel
