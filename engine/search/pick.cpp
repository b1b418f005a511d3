/*
 * Turns catalogue ids into a pick that carries the brand and the throw ratio along, and makes a
 * name for such a pick. The ratio is read when the pick is made, while the name is looked up
 * afresh from the ids.
 */
#include "engine/search/pick.h"

#include "engine/catalogue/labels.h"
#include "engine/catalogue/queries.h"
#include "engine/display/automatic_names.h"
#include "engine/search/model_facts.h"

namespace kavel {

LensPick DefaultLensForProjector(const ProjectorDatabase& database, std::int32_t projector) {
  const std::int32_t lens = DefaultLensIdOf(database, projector);
  // A pick can thus have a throw ratio without a lens id, so neither tells whether the other is
  // set.
  const RelationRow* relation =
      lens > 0 ? database.FindRelation(projector, lens) : database.DefaultRelationOf(projector);
  return {lens, relation != nullptr ? relation->CommercialRatioMin : 0};
}

std::optional<ProjectorPick> PickWithLens(const ProjectorDatabase& database, std::int32_t projector,
                                          std::int32_t lens) {
  const ProjectorRow* model = projector > 0 ? database.FindProjector(projector) : nullptr;
  if (model == nullptr) return std::nullopt;
  ProjectorPick pick = {model->IdBrand, projector};
  // Without a relation the lens keeps its defaults of 0, and the model is still picked.
  if (const RelationRow* relation = lens > 0 ? database.FindRelation(projector, lens) : nullptr) {
    pick.lens = {lens, relation->CommercialRatioMin};
  }
  return pick;
}

std::string NameOfPick(const ProjectorDatabase* database, const ProjectorPick& pick) {
  AutoNameLabels labels;
  if (database != nullptr) {
    labels.brand = LabelOf(database->FindBrand(pick.brand));
    if (const ProjectorRow* model = database->FindProjector(pick.projector)) {
      labels.model = ProjectorDisplayName(*model);
    }
    // `with_lens` is set only once the row is found, so an id that the catalogue lacks is named
    // like a pick without a lens.
    if (const LensRow* lens = pick.lens.id > 0 ? database->FindLens(pick.lens.id) : nullptr) {
      labels.with_lens = true;
      labels.lens = LensNameOf(*lens);
    }
  }
  return AutoNameFull(MakeAutoName(labels));
}

}  // namespace kavel
