// Five models with the awkward cases: unknown figures, missing rows, empty labels, fixed lenses.
#pragma once

#include <memory>
#include <utility>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// Members left out keep their row's defaults, which is how unknown figures are expressed. Several
// tests spell out results from these rows, so a changed figure or name needs new expectations
// there.
inline CatalogueTables FiveModels() {
  CatalogueTables tables;
  // The labels are not in alphabetical order, so sorting shows. "Acme" is also the start of "Acme
  // Pro", which tells a whole-name match from a partial one.
  tables.Brands = {{1, "zeta"}, {2, "Acme Pro"}, {3, ""}, {4, "Acme"}};
  tables.Series = {{1, 2, "Stage"}};
  tables.ChipTechnology = {{1, "DLP"}};
  tables.LensType = {{1, "Zoom"}};
  tables.AccessoryType = {{1, "Frame"}};
  // Models 2 and 4 lie just either side of 5000 lumens, at 5000.004 and 4999.4. Model 5 refers to
  // brand 99, which has no row.
  tables.Projectors = {
      {.IdProjector = 1,
       .IdBrand = 2,
       .Label = "Big",
       .Ref = "AP-1",
       .MatrixH = 3840,
       .MatrixV = 2160,
       .Width = 0.6,
       .Height = 0.3,
       .Depth = 0.725,
       .StackMaxWNF = 3,
       .StackHeightWNF = 0.35,
       .IdChipTechnology = "1",
       .ChipSizeD = 0.96,
       .LumensNormalISO = 23400,
       .ImageRatioH = 16,
       .ImageRatioV = 9,
       .Weight = 15,
       .PowerNormal220 = 1200,
       .HasQuadPixelDrive = true,
       .RefreshRate = 120,
       .ContrastRatio = 25000,
       .HInclination = 30,
       .IdSerie = 1},
      {.IdProjector = 2,
       .IdBrand = 2,
       .Label = "mid",
       .MatrixH = 1920,
       .MatrixV = 1200,
       .LumensNormalISO = 5000.004,
       .Weight = 12,
       .PowerNormal220 = 300},
      {.IdProjector = 3,
       .IdBrand = 2,
       .Label = "Dark",
       .MatrixH = 1920,
       .MatrixV = 1200,
       .Weight = 0,
       .PowerNormal220 = 0},
      {.IdProjector = 4, .IdBrand = 1, .Ref = "Z-\u00C9", .LumensNormalISO = 4999.4, .Weight = 12},
      {.IdProjector = 5, .IdBrand = 99, .LumensNormalISO = 23400},
  };
  tables.Lenses = {{.IdLens = 1, .Label = "Long", .IdLensType = 1, .MaxFValue = 2.8},
                   {.IdLens = 2, .Ref = "Short"},
                   {.IdLens = 3}};
  // Lens 77 is the default of models 2 and 3 but has no row in Lenses, so model 2 can only show
  // lens 3 and model 3 has none to show. The minimum 0 of lens 2 stands for a missing one.
  tables.Relations = {
      {.IdProjector = 1,
       .IdLens = 1,
       .CommercialRatioMin = 1.2,
       .CommercialRatioMax = 2.4,
       .IsDefault = true},
      {.IdProjector = 1, .IdLens = 2, .CommercialRatioMin = 0, .CommercialRatioMax = 0.36},
      {.IdProjector = 2, .IdLens = 77, .CommercialRatioMin = 9, .IsDefault = true},
      {.IdProjector = 2, .IdLens = 3, .CommercialRatioMin = 1.5, .CommercialRatioMax = 1.5},
      {.IdProjector = 3, .IdLens = 77, .CommercialRatioMin = 9, .IsDefault = true},
  };
  tables.Accessories = {{.IdAccessory = 1, .Label = "Cage", .IdAccessoryType = 1},
                        {.IdAccessory = 2, .Ref = "Hood"}};
  tables.ProjectorAccessories = {{1, 1}, {1, 99}};
  // The hood and the collision with the cage both belong to lens 2 of model 1, so the accessories
  // shown depend on the selected lens.
  tables.RelationAccessories = {{1, 2, 2}};
  tables.RelationAccessoryConflict = {{1, 2, 1, kCollides}};
  return tables;
}

inline std::shared_ptr<const ProjectorDatabase> CatalogueOf(CatalogueTables tables) {
  // The empty path suffices because the rows come from memory. The pointer is non-const only until
  // the tables are in; callers receive a read-only catalogue.
  const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase({});
  database->TakeTables(std::move(tables));
  return database;
}

}  // namespace kavel
