#include "engine/settings/model_placement.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

void ExpectNear(const Vector3D& value, const Vector3D& expected, const char* what) {
  EXPECT_NEAR(value.x, expected.x, 1e-9) << what;
  EXPECT_NEAR(value.y, expected.y, 1e-9) << what;
  EXPECT_NEAR(value.z, expected.z, 1e-9) << what;
}

// A slanted face that spans the box between two corners.
ModelMesh MeshBetween(const ModelMesh::Point& a, const ModelMesh::Point& b) {
  ModelMesh mesh;
  mesh.vertices = {a, {b[0], a[1], a[2]}, b, {a[0], b[1], b[2]}};
  mesh.faces = {{0, 1, 2, 3}};
  return mesh;
}

ModelMesh Preset(const ProceduralPreset& preset) {
  ModelMesh mesh;
  mesh.isProcedural = true;
  mesh.procedural = preset;
  return mesh;
}

TEST(ApplyDbModelPlacement, BuildsWhatPresetsDescribe) {
  const ModelMesh body =
      Preset({.width = 0.6, .height = 0.3, .depth = 0.8, .offsetX = 0.05, .offsetY = 0.02});
  const ModelMesh lens = Preset(
      {.kind = ProceduralPreset::kLens, .lens = {.diameter = 0.1, .l1 = 0.2, .rotationDeg = 90}});
  ProjectorSettings settings;
  ApplyDbModelPlacement(settings, &body, &lens);
  EXPECT_TRUE(settings.HasProceduralBody && settings.HasProceduralLens && settings.BuildLens);
  EXPECT_FALSE(settings.HasBodyMesh || settings.HasLensMesh || settings.FallbackLens);
  ExpectNear(settings.BodySize, {60, 30, 80}, "body");
  ExpectNear(settings.BodyCenter, {0, 0, 40}, "centre");
  ExpectNear(settings.BodyBase, {0, -15, 40}, "base");
  EXPECT_NEAR(settings.CasingBody.Depth, 80, 1e-9);
  EXPECT_NEAR(settings.CasingBody.LensOffsetX, 5, 1e-9);
  EXPECT_NEAR(settings.CasingLens.L1, 20, 1e-9);
  EXPECT_EQ(settings.CasingLens.RotationDeg, 90);
  EXPECT_NEAR(settings.CasingExit.Cy, 2, 1e-9);
  EXPECT_NEAR(settings.CasingExit.L1Eff, 20, 1e-9);
  ExpectNear(settings.CasingExit.LensExit, {5, 2, -20}, "exit");
  ExpectNear(settings.CasingExit.ExitDir, {0, 0, -1}, "exit direction");
  ExpectNear(settings.MeshShift, {-5, -2, 20}, "shift");
  ExpectNear(settings.ProjDir, {0, 0, -1}, "direction");
  EXPECT_NEAR(settings.LensDiameter, 10, 1e-9);
}

TEST(ApplyDbModelPlacement, PlacesMeshes) {
  const ModelMesh body = MeshBetween({-0.3, 0, -0.8}, {0.3, 0.2, 0});
  ModelMesh lens = MeshBetween({-0.05, 0.05, 0}, {0.05, 0.15, 0.2});
  lens.hasBoxOrigin = lens.hasProjectionDirection = true;
  lens.boxOrigin = {0.2, 0.1, 0};            // rotated about y: 0.2 in front
  lens.projectionDirection = {1.2, 0.1, 0};  // a metre further on
  ProjectorSettings settings;
  ApplyDbModelPlacement(settings, &body, &lens);
  EXPECT_TRUE(settings.HasBodyMesh && settings.HasLensMesh && settings.HasLensGeometry);
  EXPECT_FALSE(settings.FallbackLens || settings.BuildLens);
  EXPECT_EQ(*settings.BodyMesh, MeshToHostArrays(body, 100));
  EXPECT_EQ(*settings.LensMesh, MeshToHostArrays(lens, 100));
  ExpectNear(settings.BodySize, {60, 20, 80}, "body");
  ExpectNear(settings.BasePivot, {0, 0, 40}, "pivot");
  ExpectNear(settings.BodyBoxOrigin, {0, 10, 0}, "lens face");
  ExpectNear(settings.MeshShift, {0, -10, 20}, "shift");
  ExpectNear(settings.ProjDir, {0, 0, -1}, "direction");
  EXPECT_NEAR(settings.LensProtrusion, 20, 1e-9);
}

TEST(ApplyDbModelPlacement, FallsBackToAPlainLensWithoutModels) {
  ProjectorSettings settings;
  ApplyDbModelPlacement(settings, nullptr, nullptr);
  EXPECT_TRUE(settings.FallbackLens);
  EXPECT_FALSE(settings.HasBodyMesh || settings.HasBodyCenter || settings.HasMeshShift);
  EXPECT_TRUE(settings.BodyMesh->Points.empty());
  EXPECT_EQ(settings.FallbackBody, (BodyPreset{80, 40, 1.1 * 100}));
  EXPECT_EQ(settings.FallbackLensParams, (LensPreset{kLensStraight, 10, 5, 5, 5, 0}));
  ExpectNear(settings.BasePivot, {0, -20, 55}, "pivot");
}

}  // namespace
}  // namespace kavel
