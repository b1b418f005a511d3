// The settings that projector objects derive from the sample catalogue.
#include <gtest/gtest.h>

#include <tuple>

#include "engine/settings/catalogue_fill.h"

namespace kavel {
namespace {

// True if the mesh has at least one polygon and its corners all refer to existing points. An empty
// mesh gives false, which lets ExpectComplete compare the result with HasBodyMesh.
bool Fits(const MeshArrays& mesh) {
  const auto points = static_cast<std::int32_t>(mesh.Points.size());
  for (const auto& polygon : mesh.Polygons) {
    for (const std::int32_t corner : polygon) {
      if (corner < 0 || corner >= points) return false;
    }
  }
  return !mesh.Polygons.empty();
}

void ExpectComplete(const ProjectorSettings& settings, bool has_model) {
  EXPECT_TRUE(settings.FromDatabase && settings.HasRelation);
  EXPECT_GT(settings.Lumens, 0);
  EXPECT_NE(settings.Weight, 0);  // negative if unknown
  EXPECT_GT(settings.MatrixH, settings.MatrixV);
  EXPECT_GT(settings.ImageRatioH, settings.ImageRatioV);
  EXPECT_GE(settings.ThrowRatioMax, settings.ThrowRatioMin);
  EXPECT_GT(settings.BodyMaterialId, 0);

  // Body and lens are each either a mesh or procedural, and the light's exit point is known.
  EXPECT_EQ(settings.HasBodyMesh + settings.HasProceduralBody, has_model ? 1 : 0);
  // The flags count as 0 or 1, so a sum of 1 means exactly one source for the lens.
  EXPECT_EQ(settings.HasLensMesh + settings.BuildLens + settings.FallbackLens, 1);
  // Reads BodyMesh even for a model without one, so the pointer has to be set in either case.
  EXPECT_EQ(settings.HasBodyMesh, Fits(*settings.BodyMesh));
  if (settings.HasLensMesh) {
    EXPECT_TRUE(Fits(*settings.LensMesh));
    EXPECT_FALSE(settings.LensFaceGroups->empty());
  }
  // With the fallback lens nothing is checked about exit point and direction.
  if (!settings.FallbackLens) {
    EXPECT_TRUE(settings.HasMeshShift && settings.HasProjDir && settings.HasLensGeometry);
    EXPECT_NEAR(Length(settings.ProjDir), 1, 1e-9);
  }
}

// The two fills must agree: one serves the scene, the other the figures printed about it.
void ExpectSameFigures(const ProjectorDatabase& database, const ProjectorSettings& full) {
  ProjectorSettings brief;
  // The ids come from the full fill, so both describe the same pair even if that fill chose the
  // lens.
  FillFiguresFromDatabase(database, {.model = full.IdProjector, .lens = full.IdLens}, brief);
  const auto figures = [](const ProjectorSettings& s) {
    // Ties references to the fields, so one comparison covers them together without copying.
    return std::tie(s.IdLens, s.Lumens, s.Weight, s.StackHeightWNF, s.ThrowRatioMin,
                    s.ThrowRatioMax, s.LuminosityLossW, s.LuminosityLossT, s.Aspect,
                    s.ImageCirclePoints);
  };
  EXPECT_EQ(figures(brief), figures(full));
}

TEST(ProjectorSettings, AreCompleteForEveryProjectorAndLens) {
  ProjectorDatabase database(ProjectorDatabase::DefaultPath());
  ASSERT_TRUE(database.Open()) << database.Error();
  // An empty catalogue would pass the loops without checking anything.
  ASSERT_FALSE(database.Projectors().empty());
  for (const ProjectorRow& row : database.Projectors()) {
    for (const LensRow* lens : database.LensesOfProjector(row.IdProjector)) {
      SCOPED_TRACE(row.Label + " with " + lens->Label);
      const auto settings =
          FillSettingsFromDatabase(&database, {.model = row.IdProjector, .lens = lens->IdLens});
      ASSERT_NE(settings, nullptr);
      EXPECT_EQ(settings->IdLens, lens->IdLens);
      // Three points are the least that enclose an area; ZU-45 is the one lens that must have
      // fewer.
      EXPECT_EQ(settings->ImageCirclePoints.size() >= 3, lens->Ref != "ZU-45");
      ExpectComplete(*settings, !row.Model3DName.empty());
      // The catalogue has metres and the settings centimetres, so the tolerance of 0.1 is a
      // millimetre.
      const Vector3D size = Vector3D{row.Width, row.Height, row.Depth} * 100;
      EXPECT_LT(Length(settings->BodySize - size), 0.1);
      ExpectSameFigures(database, *settings);
    }
  }
}

}  // namespace
}  // namespace kavel
