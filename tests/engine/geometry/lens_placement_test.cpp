/*
 * Places a lens on a projector body and compares the result with worked numbers. The first tests
 * use parameters alone: sizes are clamped, the lens is fitted to its face, and the exit point is
 * computed and matched against the built lens mesh. The later ones pass meshes, presets or null to
 * ResolveProceduralModel and check which parts are built and where they sit.
 */
#include "engine/geometry/lens_placement.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/geometry/casing_placement.h"
#include "engine/geometry/lens_mesh.h"

namespace kavel {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

void ExpectPoint(const Vector3D& got, const Vector3D& expected) {
  EXPECT_NEAR(got.x, expected.x, 1e-12);
  EXPECT_NEAR(got.y, expected.y, 1e-12);
  EXPECT_NEAR(got.z, expected.z, 1e-12);
}

TEST(LensPlacement, ClampedSizesMakeALens) {
  struct Case {
    const char* name;
    ProceduralBody body;
    ProceduralLensGeometry lens, clamped;
  };
  // Types out of range go to the nearest end, so 7 becomes kLensBent180 and -1 kLensStraight. With
  // kLensBent180, l2 is at least the diameter plus 0.001, here 0.101. A rotation of -30 becomes
  // 330, and 720 becomes 0. The diameter is held to the smaller side of the body, 0.2 of 0.3 x
  // 0.2.
  const Case cases[] = {
      {"sane",
       {},
       {kLensStraight, 0.1, 0.2, 0.3, 0.4, 10},
       {kLensStraight, 0.1, 0.2, 0.3, 0.4, 10}},
      {"legs apart",
       {},
       {kLensBent180, 0.1, 0.2, 0.05, 0.1, -30},
       {kLensBent180, 0.1, 0.2, 0.101, 0.1, 330}},
      {"unknown type",
       {},
       {LensShape{7}, 0.1, 0, 0.05, 0.1, 720},
       {kLensBent180, 0.1, 0.001, 0.101, 0.1, 0}},
      {"negative type",
       {},
       {LensShape{-1}, 0.1, 0, 0, 0, 0},
       {kLensStraight, 0.1, 0.001, 0.001, 0.001, 0}},
      {"flat bend", {}, {kLensBent90, 0.1, -1, 0.3, 0.1, 0}, {kLensBent90, 0.1, 0, 0.3, 0.1, 0}},
      {"wider than the body",
       {0.3, 0.2},
       {kLensStraight, 0.5, 1, 1, 1, 0},
       {kLensStraight, 0.2, 1, 1, 1, 0}},
      {"no numbers",
       {kNaN, kNaN, kNaN},
       {kLensStraight, kNaN, kNaN, kNaN, kNaN, kNaN},
       {kLensStraight, 0.01, 0.001, 0.001, 0.001, 0}},
  };
  for (Case c : cases) {
    SCOPED_TRACE(c.name);
    ClampBodyAndLens(c.body, c.lens);
    EXPECT_EQ(c.lens, c.clamped);
    // A comparison with NaN is false, so this also shows that NaN sizes were replaced.
    EXPECT_TRUE(c.body.width >= 0.01 && c.body.height >= 0.01 && c.body.depth >= 0.01);
  }
}

TEST(LensPlacement, ALensIsFittedOntoItsFace) {
  ProceduralBody body{0.3, 0.2, 1, 0.4, 0.4};
  ProceduralLensGeometry lens{kLensBent180, 0.5, 0.2, 0.1};
  // The diameter drops to the body's height of 0.2. That leaves (0.3 - 0.2) / 2 = 0.05 of play
  // sideways and none upwards, which limits both offsets of 0.4.
  FitLensToBody(body, lens);
  EXPECT_EQ(lens.diameter, 0.2);
  EXPECT_NEAR(body.offsetX, 0.05, 1e-12);
  EXPECT_EQ(body.offsetY, 0);
  EXPECT_NEAR(lens.l2, 0.201, 1e-12);

  // The barrels are farther apart when the lens is off centre.
  ProceduralBody high{0.3, 0.4, 1, 0, 0.05};
  lens.l2 = 0.22;
  // `lens` still has the diameter of 0.2 from the first fit. With offsetY 0.05 and the gap of
  // 0.001 the least l2 is 0.251, so 0.22 is raised.
  FitLensToBody(high, lens);
  EXPECT_NEAR(lens.l2, 0.251, 1e-12);
}

TEST(LensPlacement, WhereTheLightLeaves) {
  struct Case {
    const char* name;
    ProceduralBody body;
    ProceduralLensGeometry lens;
    Vector3D exit, direction;
    double l1_eff;
  };
  // The offset of 9 stops at 0.35, where a lens 0.1 wide reaches the side of a body 0.8 wide. For
  // kLensBent90 l1_eff is l1 plus the radius, 0.2 + 0.05; for kLensBent180 the light comes back by
  // l3, so z is 0.2 - 0.15. A rotation of 90 takes +Y to -X, while 450 gives the same result as 0.
  const Case cases[] = {
      {"straight",
       {.offsetX = 9, .offsetY = 0.1},
       {kLensStraight, 0.1, 0.2},
       {0.35, 0.1, 0.2},
       {0, 0, 1},
       0.2},
      {"up", {}, {kLensBent90, 0.1, 0.2, 0.3}, {0, 0.4, 0.25}, {0, 1, 0}, 0.25},
      {"turned", {}, {kLensBent90, 0.1, 0.2, 0.3, 0, 90}, {-0.4, 0, 0.25}, {-1, 0, 0}, 0.25},
      {"more than a turn",
       {},
       {kLensBent90, 0.1, 0.2, 0.3, 0, 450},
       {0, 0.4, 0.25},
       {0, 1, 0},
       0.25},
      {"back", {}, {kLensBent180, 0.1, 0.2, 0.3, 0.15}, {0, 0.3, 0.05}, {0, 0, -1}, 0.2},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const LensFrame frame = ComputeLensExit(c.body, c.lens);
    ExpectPoint(frame.lens_exit, c.exit);
    ExpectPoint(frame.proj_dir, c.direction);
    EXPECT_NEAR(frame.l1_eff, c.l1_eff, 1e-12);
  }
}

// The mesh's exit point, transformed by the frame, matches the frame's own exit point.
TEST(LensPlacement, AgreesWithTheMeshOfABentLens) {
  for (const double rotation : {0.0, 30.0, 200.0}) {
    const ProceduralLensGeometry lens{kLensBent180, 0.1, 0.3, 0.3, 0.15, rotation};
    const LensFrame frame = ComputeLensExit({}, lens);
    const LensBuildResult mesh = BuildLensGeometry(lens);
    const Vector3D& p = mesh.exitPoint;
    ExpectPoint(frame.lens_origin + p.x * frame.lens_axis_x + p.y * frame.lens_axis_y +
                    p.z * frame.lens_axis_z,
                frame.lens_exit);
  }
}

ModelMesh BoxMesh(const ModelMesh::Point& min, const ModelMesh::Point& max) {
  ModelMesh mesh;
  // Three corners are enough to span the box from `min` to `max`, whose extents the expected
  // values come from.
  mesh.vertices = {min, {max[0], min[1], min[2]}, max};
  mesh.faces = {{0, 1, 2, -1}};
  return mesh;
}

ModelMesh PresetMesh(const ProceduralPreset& preset) {
  ModelMesh mesh;
  mesh.isProcedural = true;
  mesh.procedural = preset;
  return mesh;
}

TEST(CasingPlacement, WithoutAnyMeshAStandardProjectorStandsIn) {
  const ProceduralModelPlacement placement = ResolveProceduralModel(nullptr, nullptr);
  EXPECT_TRUE(placement.fallback_body && placement.fallback_lens);
  ExpectPoint(placement.body_size, {0.8, 0.4, 1.1});
  // The pivot is the middle of the bottom of a box whose front lies at z = 0: -0.4 / 2 and -1.1 /
  // 2.
  ExpectPoint(placement.base_pivot, {0, -0.2, -0.55});
  EXPECT_EQ(placement.fallback_lens_params,
            (ProceduralLensGeometry{kLensStraight, 0.1, 0.05, 0.05, 0.05}));
  ExpectPoint(placement.fallback_lens_frame.lens_exit, {0, 0, 0.05});
}

TEST(CasingPlacement, MeshesSayWhereTheLensSits) {
  const ModelMesh body = BoxMesh({-1, 0, -2}, {1, 0.5, 0});
  ModelMesh lens = BoxMesh({-0.1, 0.1, 0}, {0.1, 0.4, 0.3});
  lens.hasBoxOrigin = lens.hasProjectionDirection = true;
  lens.boxOrigin = {0.3, 0.25, 0.1};
  // A point rather than a vector: the direction is its difference from boxOrigin, 2 along x,
  // normalised. Equal points, as set at the end, leave no direction.
  lens.projectionDirection = {2.3, 0.25, 0.1};
  const ProceduralModelPlacement placement = ResolveProceduralModel(&body, &lens);
  EXPECT_TRUE(placement.has_body_mesh && placement.has_lens_mesh && placement.has_proj_dir);
  EXPECT_FALSE(placement.fallback_body || placement.fallback_lens);
  ExpectPoint(placement.body_size, {2, 0.5, 2});
  ExpectPoint(placement.body_box_origin, {0, 0.25, 0});
  ExpectPoint(placement.base_pivot, {0, 0, -1});
  EXPECT_NEAR(placement.lens_diameter, 0.2, 1e-12);
  // The box origin is turned from {x, y, z} to {-z, y, x}, giving {-0.1, 0.25, 0.3}, and the shift
  // is its negative. The same turn takes the direction from +x to +z.
  ExpectPoint(placement.mesh_shift, {0.1, -0.25, -0.3});
  ExpectPoint(placement.proj_dir, {0, 0, 1});

  lens.projectionDirection = lens.boxOrigin;
  EXPECT_FALSE(ResolveProceduralModel(&body, &lens).has_proj_dir);
}

TEST(CasingPlacement, PresetsAreBuiltWhereTheMeshesLeaveRoom) {
  const ModelMesh body_mesh = BoxMesh({-1, 0, -2}, {1, 0.5, 0});
  const ModelMesh lens_mesh = BoxMesh({0.1, 0.1, 0.2}, {0.3, 0.3, 0.5});
  const ModelMesh body_preset = PresetMesh({.width = 1, .height = 0.5, .depth = 2, .offsetX = 0.1});
  const ModelMesh lens_preset = PresetMesh({.kind = ProceduralPreset::kLens, .lens = {.l1 = 0.2}});
  struct Case {
    const char* name;
    const ModelMesh *body, *lens;
    bool build_body, build_lens;
    Vector3D mount, body_box_origin;
  };
  // A body preset alone gets a lens built with it, but a lens preset alone gets no built body. The
  // back of the lens mesh has its middle at {0.2, 0.2, 0.2}; taking off the body's offsetX of 0.1
  // gives the mount {0.1, 0.2, 0.2}.
  const Case cases[] = {
      {"both presets", &body_preset, &lens_preset, true, true, {}, {}},
      {"body alone", &body_preset, nullptr, true, true, {}, {}},
      {"lens alone", nullptr, &lens_preset, false, true, {}, {}},
      {"preset on a mesh", &body_mesh, &lens_preset, false, true, {0, 0.25, 0}, {0, 0.25, 0}},
      {"mesh on a preset", &body_preset, &lens_mesh, true, false, {0.1, 0.2, 0.2}, {0.1, 0.2, 0.2}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const ProceduralModelPlacement placement = ResolveProceduralModel(c.body, c.lens);
    const ProceduralCasing& casing = placement.procedural;
    EXPECT_EQ(casing.build_body, c.build_body);
    EXPECT_EQ(casing.build_lens, c.build_lens);
    EXPECT_EQ(placement.has_lens_mesh, !c.build_lens);
    EXPECT_FALSE(placement.fallback_lens);
    EXPECT_EQ(placement.fallback_body, c.body != &body_mesh);
    ExpectPoint(casing.mount, c.mount);
    ExpectPoint(placement.body_box_origin, c.body_box_origin);
    // The shift brings the exit of a built lens to the origin.
    if (c.build_lens) ExpectPoint(placement.mesh_shift, -(c.mount + casing.frame.lens_exit));
  }
}

}  // namespace
}  // namespace kavel
