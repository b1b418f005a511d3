/*
 * Turns catalogue rows into projector settings in two layers. What depends only on the model and
 * its lens, such as figures, materials and meshes, is cached with the catalogue under the lens
 * relation. Each request then copies that layer and adds its own colour, frame and accessories, so
 * that the shared instance never changes. A second path writes only the figures into settings that
 * the caller already has, and loads no meshes.
 */
#include "engine/settings/catalogue_fill.h"

#include <algorithm>

#include "engine/catalogue/derived_values.h"
#include "engine/catalogue/queries.h"
#include "engine/catalogue/ratio_span.h"
#include "engine/math/counts.h"
#include "engine/math/units.h"
#include "engine/settings/model_placement.h"
#include "engine/settings/shared_meshes.h"

namespace kavel {
namespace {

void CopyProjector(const ProjectorRow& row, ProjectorSettings& settings) {
  settings.FromDatabase = true;
  settings.IdProjector = row.IdProjector;
  // A size of 0 or less becomes 1, which keeps both counts positive.
  settings.MatrixH = std::max(1, row.MatrixH);
  settings.MatrixV = std::max(1, row.MatrixV);
  settings.ImageRatioH = NearestCount(row.ImageRatioH);
  settings.ImageRatioV = NearestCount(row.ImageRatioV);
  settings.HasQuadPixelDrive = row.HasQuadPixelDrive;
  settings.Lumens = NormalLumens(row);
  settings.StackMaxWNF = row.StackMaxWNF;
  settings.StackHeightWNF = row.StackHeightWNF;
  settings.Weight = row.Weight;
  settings.PowerNormal220 = row.PowerNormal220;
}

struct Models {
  const ModelMesh* body = nullptr;
  const ModelMesh* lens = nullptr;
  bool complete = true;  // false if a named model could not be loaded
};

Models LoadModels(const ProjectorDatabase& database, const ProjectorRow& row, std::int32_t lens) {
  Models models;
  const auto load = [&](const std::string& name) {
    const ModelMesh* mesh = database.GetModel3D(name);
    // An empty name means that there is no model to load, which is not a failure. Only a name that
    // yields no mesh marks the set as incomplete, and ReadModel then does not cache the settings.
    if (mesh == nullptr && !name.empty()) models.complete = false;
    return mesh;
  };
  models.body = load(row.Model3DName);
  const LensRow* lens_row = lens > 0 ? database.FindLens(lens) : nullptr;
  if (lens_row != nullptr) models.lens = load(lens_row->Model3DName);
  return models;
}

SharedFaceGroups ShareFaceGroups(const MaterialResolution& material, const ModelMesh& mesh) {
  return std::make_shared<const std::vector<FaceGroup>>(GroupFacesBySlot(material, mesh));
}

void PlaceModels(const ProjectorDatabase& database, const Models& models,
                 ProjectorSettings& settings) {
  // Reads both ids from the settings, so the projector and its relation must have been copied
  // before.
  const ModelMaterialPlan materials =
      ResolveModelMaterials(database, settings.IdProjector, settings.IdLens, false);
  settings.BodyMaterialId = materials.Body.IdPbrMaterial;
  if (settings.IdLens > 0) settings.LensMaterialId = materials.Lens.IdPbrMaterial;
  // Meshes come from the catalogue's cache, so settings that use the same model share one
  // converted mesh.
  ApplyDbModelPlacement(settings, models.body, models.lens,
                        [&](const ModelMesh& mesh) { return SharedMeshOf(database, mesh); });
  // Must follow the placement, which decides whether the body is drawn from its mesh and sets this
  // flag.
  if (settings.HasBodyMesh) {
    settings.BodyFaceGroups = ShareFaceGroups(materials.Body, *models.body);
  }
  if (settings.HasLensMesh) {
    settings.LensFaceGroups = ShareFaceGroups(materials.Lens, *models.lens);
  }
}

// A machine without a 3D model is drawn as a box.
void SizeBox(const ProjectorRow& row, ProjectorSettings& settings) {
  const Vector3D size = Vector3D{row.Width, row.Height, row.Depth} * kCentimetresPerMetre;
  // A single size of 0 or less is enough to keep the default box.
  if (!(std::min({size.x, size.y, size.z}) > 0)) return;
  settings.BodySize = size;
  // The pivot lies half the height down and half the depth along z. A box of 50 x 20 x 60 cm gives
  // (0, -10, 30).
  settings.BasePivot = {0, -size.y / 2, size.z / 2};
}

// Reads the settings that depend only on the model and its lens. `relation` is null if the lens
// does not fit.
std::shared_ptr<const ProjectorSettings> ReadModel(const ProjectorDatabase& database,
                                                   const ProjectorRow& row,
                                                   const RelationRow* relation, std::int32_t lens) {
  DerivedValues& derived = database.Derived();
  if (relation != nullptr) {
    // The address of the relation is the key. A request for the default lens and one that names
    // the same lens find the same row, and so share one entry.
    if (auto known = derived.Find<ProjectorSettings>(relation)) return known;
  }
  const auto settings = std::make_shared<ProjectorSettings>();
  // CopyRelation replaces this id with that of the relation, so a request with lens 0 still loads
  // the model of the default lens. Without a relation the requested id stays.
  settings->IdLens = lens;
  CopyProjector(row, *settings);
  if (relation != nullptr) CopyRelation(*relation, *settings);
  const Models models = LoadModels(database, row, settings->IdLens);
  PlaceModels(database, models, *settings);
  // Must follow PlaceModels, which writes the body size and the pivot too and would overwrite the
  // box.
  if (models.body == nullptr) SizeBox(row, *settings);
  // Do not cache incomplete settings: the model may load next time.
  if (relation == nullptr || !models.complete) return settings;
  return derived.Keep<ProjectorSettings>(relation, settings);
}

}  // namespace

void CopyRelation(const RelationRow& relation, ProjectorSettings& settings) {
  settings.HasRelation = true;
  settings.IdLens = relation.IdLens;
  const RatioSpan span = OrderedRatioSpan(relation.CommercialRatioMin, relation.CommercialRatioMax);
  settings.ThrowRatioMin = span.low;
  settings.ThrowRatioMax = span.high;
  settings.FormulaRatioLWSW = relation.FormulaRatioLWSW;
  settings.FormulaRatioLTSW = relation.FormulaRatioLTSW;
  settings.FormulaRatioLWL = relation.FormulaRatioLWL;
  settings.FormulaRatioLTL = relation.FormulaRatioLTL;
  settings.CenterLensX = relation.CenterLensX;
  settings.CenterLensY = relation.CenterLensY;
  settings.LuminosityLossW = relation.LuminosityLossW;
  settings.LuminosityLossT = relation.LuminosityLossT;
  settings.ImageCirclePoints = relation.ImageCirclePoints;
  // Height over width, so 1920 x 1200 gives 0.625.
  settings.Aspect = MatrixAspect(settings.MatrixH, settings.MatrixV);
}

std::shared_ptr<const ProjectorSettings> FillSettingsFromDatabase(const ProjectorDatabase* database,
                                                                  const ProjectorChoices& choices) {
  if (database == nullptr) return nullptr;
  ProjectorChoices resolved = choices;
  const std::int32_t lens = ResolveLensOfProjector(*database, choices.model, choices.lens);
  // Without a positive result the requested lens stays, and FillSettingsOfPlan looks it up as it
  // is.
  if (lens > 0) resolved.lens = lens;
  return FillSettingsOfPlan(database, resolved);
}

std::shared_ptr<const ProjectorSettings> FillSettingsOfPlan(const ProjectorDatabase* database,
                                                            const ProjectorChoices& choices) {
  if (database == nullptr || choices.model <= 0) return nullptr;
  const ProjectorRow* row = database->FindProjector(choices.model);
  if (row == nullptr) return nullptr;
  // A positive lens that is not listed gives null here rather than the default relation. ReadModel
  // then keeps the lens id, leaves the lens figures at their defaults and does not cache the
  // result.
  const RelationRow* relation = choices.lens > 0
                                    ? database->FindRelation(choices.model, choices.lens)
                                    : database->DefaultRelationOf(choices.model);
  const auto settings =
      std::make_shared<ProjectorSettings>(*ReadModel(*database, *row, relation, choices.lens));
  settings->MaterialColour = choices.colour;
  ProjectorChoices mounted = choices;
  // The request may hold 0 for the default lens, but the parts must be resolved for the lens that
  // is mounted.
  mounted.lens = settings->IdLens;
  ReadModelParts(*database, mounted, *settings, true);
  return settings;
}

void FillFiguresFromDatabase(const ProjectorDatabase& database, const ProjectorChoices& choices,
                             ProjectorSettings& settings) {
  const ProjectorRow* row = choices.model > 0 ? database.FindProjector(choices.model) : nullptr;
  if (row == nullptr) return;
  CopyProjector(*row, settings);
  const RelationRow* relation =
      choices.lens > 0 ? database.FindRelation(choices.model, choices.lens) : nullptr;
  // Unlike FillSettingsOfPlan, this falls back to the default relation when the requested lens is
  // not listed.
  if (relation == nullptr) relation = database.DefaultRelationOf(choices.model);
  ProjectorChoices mounted = choices;
  if (relation != nullptr) {
    CopyRelation(*relation, settings);
    // From the row, so that a model without a matrix gets the default aspect rather than 1.
    settings.Aspect = MatrixAspect(row->MatrixH, row->MatrixV);
    mounted.lens = relation->IdLens;
  }
  ReadModelParts(database, mounted, settings, false);
}

}  // namespace kavel
