/*
 * Flattens a projector row, and optionally a lens row and the relation between the two, into one
 * self-contained record. BuildProjectorSpec finds the rows and hands them to helpers that each
 * write their own group of fields, so a row that is not found leaves its group at the struct's
 * defaults. Lookup ids are replaced by their label texts along the way, which is why the helpers
 * that resolve them also need the database.
 */
#include "engine/catalogue/projector_spec.h"

#include <algorithm>

#include "engine/catalogue/labels.h"
#include "engine/catalogue/queries.h"
#include "engine/catalogue/ratio_span.h"
#include "engine/math/counts.h"

namespace kavel {
namespace {

void FillLabels(const ProjectorDatabase& database, const ProjectorRow& row, ProjectorSpec& spec) {
  spec.BrandLabel = LabelOf(database.FindBrand(row.IdBrand));
  spec.SerieLabel = LabelOf(database.FindSerie(row.IdSerie));
  spec.Label = row.Label;
  spec.Ref = row.Ref;
  spec.Model3DName = row.Model3DName;
  spec.DisplayName = LabelOr(row.Label, row.Ref);
  // The chip technology and lamp type ids are stored as text. Text that is not a valid id becomes
  // 0, which stands for no row.
  spec.ChipTechnologyLabel =
      LabelOf(database.FindChipTechnology(SpecParseId(row.IdChipTechnology)));
  spec.LampTypeLabel = LabelOf(database.FindLampType(SpecParseId(row.IdLampType)));
  spec.ChassisColorLabel = LabelOf(database.FindChassisColor(row.IdChassisColor));
  spec.LensMountingLabel = LabelOf(database.FindLensMounting(row.IdLensMounting));
}

// The quad size is filled in whenever the projector has the drive, but the effective size only
// follows it when the drive is also wanted. A 1920 x 1200 matrix gives a quad size of 3840 x 2400
// either way, and an effective size of 1920 x 1200 while the drive is off.
void FillMatrices(const ProjectorRow& row, bool quad_pixel_wanted, ProjectorSpec& spec) {
  spec.MatrixH = spec.EffectiveMatrixH = row.MatrixH;
  spec.MatrixV = spec.EffectiveMatrixV = row.MatrixV;
  spec.HasQuadPixelDrive = row.HasQuadPixelDrive;
  spec.QuadPixelActive = row.HasQuadPixelDrive && quad_pixel_wanted;
  if (!row.HasQuadPixelDrive || row.MatrixH <= 0 || row.MatrixV <= 0) return;
  spec.QuadMatrixH = CountProduct(2, row.MatrixH);
  spec.QuadMatrixV = CountProduct(2, row.MatrixV);
  if (!spec.QuadPixelActive) return;
  spec.EffectiveMatrixH = spec.QuadMatrixH;
  spec.EffectiveMatrixV = spec.QuadMatrixV;
}

void FillFigures(const ProjectorRow& row, ProjectorSpec& spec) {
  spec.ImageRatioH = row.ImageRatioH;
  spec.ImageRatioV = row.ImageRatioV;
  spec.ChipSizeD = row.ChipSizeD;
  spec.ChipSizeL = row.ChipSizeL;
  spec.RefreshRate = row.RefreshRate;
  spec.ContrastRatio = row.ContrastRatio;
  spec.LumensNormalISO = row.LumensNormalISO;
  spec.LumensNormalANSI = row.LumensNormalANSI;
  spec.LumensEcoISO = row.LumensEcoISO;
  spec.LumensEcoANSI = row.LumensEcoANSI;
  // With both ratings unknown this is 0, whereas the separate rating fields above keep their -1.
  spec.Lumens = NormalLumens(row);
  spec.Width = row.Width;
  spec.Height = row.Height;
  spec.Depth = row.Depth;
  spec.Weight = row.Weight;
  spec.PowerNormal220 = row.PowerNormal220;
  spec.PowerEco220 = row.PowerEco220;
  spec.PowerStrike220 = row.PowerStrike220;
  spec.VInclination = row.VInclination;
  spec.HInclination = row.HInclination;
  spec.StackMaxWNF = row.StackMaxWNF;
  spec.StackHeightWNF = row.StackHeightWNF;
}

void FillLens(const ProjectorDatabase& database, const LensRow& lens, ProjectorSpec& spec) {
  spec.LensFound = true;
  spec.LensDisplayName = LabelOr(lens.Label, lens.Ref);
  spec.LensLabel = lens.Label;
  spec.LensRef = lens.Ref;
  spec.LensModel3DName = lens.Model3DName;
  spec.LensTypeLabel = LabelOf(database.FindLensType(lens.IdLensType));
  spec.MinFValue = lens.MinFValue;
  spec.MaxFValue = lens.MaxFValue;
  spec.LensWeight = lens.Weight;
}

void FillRelation(const RelationRow& relation, ProjectorSpec& spec) {
  spec.RelationFound = true;
  // The commercial pair is only put in order, so a stored 0 survives here. The pair below is also
  // raised to at least 0.01: a relation with 1.2 and 0 gives 0 to 1.2 here and 0.01 to 1.2 there.
  spec.CommercialRatioMin = std::min(relation.CommercialRatioMin, relation.CommercialRatioMax);
  spec.CommercialRatioMax = std::max(relation.CommercialRatioMin, relation.CommercialRatioMax);
  const RatioSpan span = OrderedRatioSpan(spec.CommercialRatioMin, spec.CommercialRatioMax);
  spec.RatioMin = span.low;
  spec.RatioMax = span.high;
  spec.LuminosityLossW = relation.LuminosityLossW;
  spec.LuminosityLossT = relation.LuminosityLossT;
}

}  // namespace

ProjectorSpec BuildProjectorSpec(const ProjectorDatabase& database, std::int32_t projector,
                                 std::int32_t lens, bool quad_pixel_wanted) {
  ProjectorSpec spec;
  spec.IdProjector = projector;
  spec.IdLens = lens;
  const ProjectorRow* row = database.FindProjector(projector);
  if (row == nullptr) return spec;
  spec.Found = true;
  FillLabels(database, *row, spec);
  FillMatrices(*row, quad_pixel_wanted, spec);
  FillFigures(*row, spec);
  if (lens <= 0) return spec;
  // The lens and the relation are looked up independently, so check LensFound and RelationFound
  // separately before using their fields.
  if (const LensRow* found = database.FindLens(lens)) FillLens(database, *found, spec);
  if (const RelationRow* found = database.FindRelation(projector, lens)) FillRelation(*found, spec);
  return spec;
}

}  // namespace kavel
