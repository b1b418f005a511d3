/*
 * Checks how BuildProjectorSpec merges the rows of a projector, a lens and their relation into one
 * ProjectorSpec, and how it works out the matrix for quad pixel drive. Tables are moved into a
 * database first, and the spec is then built from ids.
 */
#include "engine/catalogue/projector_spec.h"

#include <gtest/gtest.h>

#include <limits>

namespace kavel {
namespace {

TEST(ProjectorSpec, GathersProjectorLensAndRelation) {
  CatalogueTables tables;
  tables.Brands = {{1, "Acme"}};
  tables.ChipTechnology = {{3, "3-chip"}};
  tables.LampType = {{4, "Laser"}};
  tables.Projectors = {{.IdProjector = 1,
                        .IdBrand = 1,
                        .Ref = "X1",
                        .IdChipTechnology = "3",
                        .IdLampType = "4x",
                        .LumensNormalANSI = 6000,
                        .IdSerie = 8}};
  tables.Lenses = {{.IdLens = 5, .Ref = "ZL", .Label = "Zoom"}};
  tables.Relations.resize(2);
  tables.Relations[0] = {
      .IdProjector = 1, .IdLens = 5, .CommercialRatioMin = 2, .CommercialRatioMax = 0};
  tables.Relations[1] = {
      .IdProjector = 1, .IdLens = 6, .CommercialRatioMin = 1, .CommercialRatioMax = 3};
  ProjectorDatabase database("");
  database.TakeTables(std::move(tables));

  const ProjectorSpec spec = BuildProjectorSpec(database, 1, 5, false);
  EXPECT_TRUE(spec.Found && spec.LensFound && spec.RelationFound);
  EXPECT_EQ(spec.BrandLabel, "Acme");
  // The projector has no label, so its Ref is shown; the lens below has both, and its label wins.
  EXPECT_EQ(spec.DisplayName, "X1");
  EXPECT_EQ(spec.ChipTechnologyLabel, "3-chip");
  // "4x" is not a pure number, so it does not match lamp type 4.
  EXPECT_EQ(spec.LampTypeLabel, "");
  // Serie 8 has no row, which leaves the label empty.
  EXPECT_EQ(spec.SerieLabel, "");
  EXPECT_EQ(spec.Lumens, 6000);
  EXPECT_EQ(spec.LensDisplayName, "Zoom");
  // The relation holds 2 and 0 in the wrong order, and the spec sorts them.
  EXPECT_EQ(spec.CommercialRatioMin, 0);
  EXPECT_EQ(spec.CommercialRatioMax, 2);
  // The usable ratio is held at 0.01 or more, while the commercial one keeps its 0.
  EXPECT_EQ(spec.RatioMin, 0.01);
  EXPECT_EQ(spec.RatioMax, 2);

  // The relation alone supplies the ratios when the lens row is missing.
  const ProjectorSpec without_lens_row = BuildProjectorSpec(database, 1, 6, false);
  EXPECT_TRUE(without_lens_row.RelationFound && !without_lens_row.LensFound);
  EXPECT_EQ(without_lens_row.RatioMax, 3);
  const ProjectorSpec unknown = BuildProjectorSpec(database, 9, 5, true);
  // Lens 5 exists, but it is not looked up for an unknown projector; both ids are still handed
  // back.
  EXPECT_TRUE(!unknown.Found && !unknown.LensFound);
  EXPECT_EQ(unknown.IdProjector, 9);
  EXPECT_EQ(unknown.IdLens, 5);
}

// The doubled matrix is given whenever the projector has the drive, but becomes the effective one
// only when wanted. If either side is 0, nothing is doubled. A side at the 32-bit maximum stays
// there, since doubling it would overflow.
TEST(ProjectorSpec, DoublesTheMatrixForQuadPixelDrive) {
  const std::int32_t most = std::numeric_limits<std::int32_t>::max();
  const struct {
    std::int32_t h, v;
    bool drive, wanted;
    std::int32_t quad_h, quad_v, effective_h, effective_v;
  } cases[] = {
      {1920, 1080, true, true, 3840, 2160, 3840, 2160},
      {1920, 1080, true, false, 3840, 2160, 1920, 1080},
      {1920, 1080, false, true, 0, 0, 1920, 1080},
      {1920, 0, true, true, 0, 0, 1920, 0},
      {0, 1080, true, true, 0, 0, 0, 1080},
      {most, 1, true, true, most, 2, most, 2},
  };
  for (const auto& c : cases) {
    CatalogueTables tables;
    tables.Projectors = {
        {.IdProjector = 1, .MatrixH = c.h, .MatrixV = c.v, .HasQuadPixelDrive = c.drive}};
    ProjectorDatabase database("");
    database.TakeTables(std::move(tables));
    const ProjectorSpec spec = BuildProjectorSpec(database, 1, 0, c.wanted);
    // The flag ignores the matrix, so it is set even where a side of 0 leaves the quad sizes at 0.
    EXPECT_EQ(spec.QuadPixelActive, c.drive && c.wanted);
    EXPECT_EQ(spec.QuadMatrixH, c.quad_h) << c.h;
    EXPECT_EQ(spec.QuadMatrixV, c.quad_v) << c.h;
    EXPECT_EQ(spec.EffectiveMatrixH, c.effective_h) << c.h;
    EXPECT_EQ(spec.EffectiveMatrixV, c.effective_v) << c.h;
  }
}

}  // namespace
}  // namespace kavel
