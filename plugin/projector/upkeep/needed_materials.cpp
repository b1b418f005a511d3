/*
 * Collects the ids of the catalogue materials for one projector, with a use and a tint for each,
 * either from the database's lens pair or from a model's record. Ids of 0 and duplicates are
 * passed on as they come.
 */
#include "plugin/projector/upkeep/needed_materials.h"

#include <algorithm>

#include "plugin/base/host_colours.h"

namespace kavel {

NeededMaterials MaterialsOfCustomProjector(const ProjectorDatabase& database) {
  const auto [barrel, dark_glass] = FindLensMaterialIds(database, /*projecting=*/false);
  // Only the glass is looked up again, since the barrel of the first lookup serves both states.
  // Lit glass 15 beside dark glass 12 gives 15; when both are 12, `lens_on` is 0.
  const std::int32_t lit_glass = FindLensMaterialIds(database, /*projecting=*/true).second;
  return {.shared = {{barrel}, {dark_glass}}, .lens_on = lit_glass == dark_glass ? 0 : lit_glass};
}

NeededMaterials MaterialsOfModel(const ProjectorSettings& record) {
  const host::Vector tint = ToHostColour(record.MaterialColour);
  NeededMaterials needed;
  needed.shared = {{record.BodyMaterialId, MaterialUse::kBody, tint}, {record.LensMaterialId}};
  for (const auto* groups : {record.BodyFaceGroups.get(), record.LensFaceGroups.get()}) {
    for (const FaceGroup& group : *groups) {
      needed.shared.push_back({group.IdPbrMaterialRest});
      needed.shared.push_back({group.IdPbrMaterialOn});
    }
  }

  const auto add_accessory = [&](const ModelPart& part) {
    needed.shared.push_back({part.IdPbrMaterial, MaterialUse::kPart, tint});
  };
  std::ranges::for_each(record.Caps, add_accessory);
  if (record.HasHandAccessory) add_accessory(record.HandAccessory);
  // A frame does not take the body's colour.
  if (record.HasFrame) needed.shared.push_back({record.FrameMaterialId});

  // The first lens group with a positive id decides: 0, 7, 9 gives 7. Without one, `lens_on` stays
  // 0.
  const auto lit = std::ranges::find_if(
      *record.LensFaceGroups, [](const FaceGroup& group) { return group.IdPbrMaterialOn > 0; });
  if (lit != record.LensFaceGroups->end()) needed.lens_on = lit->IdPbrMaterialOn;
  return needed;
}

}  // namespace kavel
