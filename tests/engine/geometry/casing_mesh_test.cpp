// The meshes that make up a casing: bodies, lenses and frames.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/geometry/body_mesh.h"
#include "engine/geometry/frame_mesh.h"
#include "engine/geometry/lens_mesh.h"
#include "engine/geometry/probe_mesh.h"
#include "tests/engine/geometry/closed_surface.h"

namespace kavel {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
constexpr double kInf = std::numeric_limits<double>::infinity();
// Used to ask for absurd segment counts, which the builder has to cap.
constexpr std::int32_t kHuge = std::numeric_limits<std::int32_t>::max();

// Compares both corners of the bounding box. Without the validity check first, an empty mesh would
// be measured by meaningless extents.
void ExpectExtents(const ModelMesh& mesh, ModelMesh::Point min, ModelMesh::Point max) {
  const ModelExtents extents = ComputeModelExtents(mesh);
  ASSERT_TRUE(extents.valid);
  for (int axis = 0; axis < 3; ++axis) {
    EXPECT_NEAR(extents.min[axis], min[axis], 1e-12) << axis;
    EXPECT_NEAR(extents.max[axis], max[axis], 1e-12) << axis;
  }
}

TEST(BodyMesh, IsABoxBehindItsLensFace) {
  // The sizes include a very thin and a very flat box, and the volume and extents together fix
  // both the shape and the origin: the lens face lies at z = 0 and the body extends towards -z.
  const double sizes[][3] = {{0.8, 0.4, 1.1}, {2, 0.1, 0.3}, {1e-4, 50, 1}};
  for (const auto& [w, h, d] : sizes) {
    const ModelMesh mesh = BuildBodyMesh(w, h, d);
    ExpectClosed(mesh, true);
    EXPECT_NEAR(SignedVolume(mesh), w * h * d, 1e-12);
    ExpectExtents(mesh, {-w / 2, -h / 2, -d}, {w / 2, h / 2, 0});
  }
  // Each bad size is tried in each of the three places, and one is enough to give an empty mesh.
  for (const double size : {0.0, -1.0, kNaN, kInf}) {
    for (const ModelMesh& mesh :
         {BuildBodyMesh(size, 1, 1), BuildBodyMesh(1, size, 1), BuildBodyMesh(1, 1, size)}) {
      EXPECT_TRUE(mesh.vertices.empty() && mesh.faces.empty());
      EXPECT_FALSE(ComputeModelExtents(mesh).valid);
    }
  }
}

// The panels lie 2 cm apart. Across, 2 + 80 + 2 + 110 + 2 makes 196 cm, and down, 2 + 40 + 2 + 40
// + 2 + 110 + 2 makes 198, which are the divisors used below. Each of the six faces has four
// vertices of its own, hence 24 coordinates.
TEST(BodyMesh, TheAtlasLaysItsFacesSideBySide) {
  const ModelMesh mesh = BuildBodyMesh(0.8, 0.4, 1.1);
  ASSERT_EQ(mesh.uvs.size(), 24u);
  // Also checks which body corners map to the panel's upper left and lower right.
  const auto expect_panel = [&](int face, double left, double top, double right, double bottom,
                                ModelMesh::Point upper_left, ModelMesh::Point lower_right) {
    EXPECT_EQ(mesh.vertices[4 * face], upper_left);
    EXPECT_EQ(mesh.vertices[4 * face + 2], lower_right);
    const ModelMesh::Uv first = mesh.uvs[4 * face], third = mesh.uvs[4 * face + 2];
    EXPECT_NEAR(first[0], left / 196, 1e-12);
    EXPECT_NEAR(first[1], top / 198, 1e-12);
    EXPECT_NEAR(third[0], right / 196, 1e-12);
    EXPECT_NEAR(third[1], bottom / 198, 1e-12);
  };
  expect_panel(0, 2, 2, 82, 42, {-0.4, 0.2, 0}, {0.4, -0.2, 0});
  // Face 5 is the underside, as both corners have y = -0.2. Its panel starts below two rows of 40
  // cm, at 2 + 40 + 2 + 40 + 2 = 86.
  expect_panel(5, 84, 86, 164, 196, {0.4, -0.2, -1.1}, {-0.4, -0.2, 0});
}

struct LensCase {
  std::int32_t type;
  double diameter, l1, l2, l3;
  const char* error;
};

TEST(LensMesh, SizesThatMakeNoLensAreRefused) {
  // The first row has an unknown type as well as a zero diameter, and the diameter is reported, so
  // it is checked first. The limits are tight: 0.049 is just less than half of 0.1, and an L2
  // equal to the diameter is already refused.
  const LensCase cases[] = {
      {3, 0, 1, 1, 1, "lens diameter must be > 0"},
      {0, kNaN, 1, 1, 1, "lens diameter must be > 0"},
      {0, 0.1, 0, 1, 1, "straight lens: L1 must be > 0"},
      {0, 0.1, kInf, 1, 1, "straight lens: L1 must be > 0"},
      {1, 0.1, 1, 0, 1, "bent lens: L2 must be > 0"},
      {2, 0.1, 0, 1, 1, "bent-180 lens: L1 must be > 0"},
      {1, 0.1, 0.049, 1, 1, "bent-90 lens: L1 must be at least half the diameter"},
      {2, 0.1, 1, 0.1, 1, "bent-180 lens: L2 must exceed the diameter and L3 be > 0"},
      {2, 0.1, 1, 1, 0, "bent-180 lens: L2 must exceed the diameter and L3 be > 0"},
      {3, 0.1, 1, 1, 1, "unknown lens type"},
  };
  for (const LensCase& c : cases) {
    const LensBuildResult lens =
        BuildLensGeometry({LensShape{c.type}, c.diameter, c.l1, c.l2, c.l3});
    EXPECT_EQ(lens.error, c.error);
    EXPECT_FALSE(lens.ok);
    EXPECT_TRUE(lens.mesh.vertices.empty());
    // A refused lens leaves no face index that could be used by mistake.
    EXPECT_EQ(lens.glassFirstFace, -1);
  }
}

// A closed mesh may still be inside out, so the signed volume has to be positive as well.
TEST(LensMesh, EveryLensIsClosedAndLooksOutward) {
  for (const LensShape type : {kLensStraight, kLensBent90, kLensBent180}) {
    for (const double diameter : {0.02, 0.1, 0.4}) {
      for (const double length : {0.5, 0.8, 2.0, 7.0}) {
        for (const std::int32_t bend_segments : {1, 2, 8}) {
          // The lengths scale with the diameter so that each combination is valid: L1 is at least
          // half the diameter, which the factor 0.5 meets exactly, and L2 is larger than the
          // diameter by that same L1. The 90 degree bend gets three sides and the other shapes 24,
          // which covers the coarsest ring too.
          const ProceduralLensGeometry lens{type,
                                            diameter,
                                            diameter * length,
                                            diameter * (1 + length),
                                            diameter * length / 2,
                                            0,
                                            type == 1 ? 3 : 24,
                                            bend_segments};
          SCOPED_TRACE(testing::Message()
                       << type << ' ' << diameter << ' ' << length << ' ' << bend_segments);
          const LensBuildResult built = BuildLensGeometry(lens);
          ASSERT_TRUE(built.ok) << built.error;
          ExpectClosed(built.mesh);
          EXPECT_GT(SignedVolume(built.mesh), 0);
          EXPECT_NEAR(Length(built.exitDirection), 1, 1e-12);
        }
      }
    }
  }
}

// A mesh consists of rings plus the centres of its two end caps. With 24 segments the standard
// lens has 8 rings, so 8 x 24 + 2 = 194 vertices, and 7 bands plus 2 caps give 9 x 24 = 216 faces.
// Four bend segments replace one mitred ring by five, which adds 4 rings for one bend and 8 for
// two. Asking for 2 segments gives 3, the fewest that enclose a volume.
TEST(LensMesh, CountsAndPlaces) {
  struct Case {
    const char* name;
    ProceduralLensGeometry lens;
    std::size_t vertices, faces;
    Vector3D exit, direction;
  };
  const Case cases[] = {
      {"new lens", {}, 194, 216, {0, 0, -0.2}, {0, 0, -1}},
      {"three sides", {.segments = 2}, 26, 27, {0, 0, -0.2}, {0, 0, -1}},
      {"bent, mitred", {.type = kLensBent90}, 9 * 24 + 2, 240, {0.3, 0, -0.2}, {1, 0, 0}},
      {"bent, smooth",
       {.type = kLensBent90, .bend_segments = 4},
       13 * 24 + 2,
       336,
       {0.3, 0, -0.2},
       {1, 0, 0}},
      {"back, mitred", {.type = kLensBent180}, 10 * 24 + 2, 264, {0.2, 0, -0.05}, {0, 0, 1}},
      {"back, smooth",
       {.type = kLensBent180, .bend_segments = 4},
       18 * 24 + 2,
       456,
       {0.2, 0, -0.05},
       {0, 0, 1}},
      {"back, no room for a rim",
       {.type = kLensBent180, .l3 = 0.04},
       8 * 24 + 2,
       216,
       {0.2, 0, -0.16},
       {0, 0, 1}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const LensBuildResult lens = BuildLensGeometry(c.lens);
    EXPECT_EQ(lens.mesh.vertices.size(), c.vertices);
    EXPECT_EQ(lens.mesh.faces.size(), c.faces);
    EXPECT_LT(Length(lens.exitPoint - c.exit), 1e-12);
    EXPECT_LT(Length(lens.exitDirection - c.direction), 1e-12);
  }
  const LensBuildResult standard = BuildLensGeometry({});
  // The glass takes the last two bands of faces: 216 - 168 = 48, the number that carries material
  // 1. Code that splits the mesh at this index relies on the glass coming last.
  EXPECT_EQ(standard.glassFirstFace, 168);
  EXPECT_EQ(std::ranges::count(standard.mesh.faceMaterials, 1), 48);
  ExpectExtents(standard.mesh, {-0.055, -0.055, -0.2}, {0.055, 0.055, 0});
  // Radius and depth in centimetres along the front of the lens, from the barrel over the rim and
  // back in to the glass.
  const std::pair<double, double> front[] = {
      {5, 17},  {5.5, 17}, {5.5, 20}, {4.84, 20}, {4.62, 19}, {4.29, 19}, {3.033459, 19.56568},
      {0, 19.8}};
  for (std::size_t i = 0; i < std::size(front); ++i) {
    // The rings come first and the two centres last. Index 25 is the second vertex of ring 1, each
    // step of 24 goes to the next ring, and 25 + 24 x 7 = 193 is the final vertex, the middle of
    // the glass.
    const ModelMesh::Point& p = standard.mesh.vertices[25 + 24 * i];
    EXPECT_NEAR(100 * std::hypot(p[0], p[1]), front[i].first, 1e-9) << i;
    EXPECT_NEAR(-100 * p[2], front[i].second, 1e-9) << i;
  }
  // If the two barrels are close together, the first bend ends midway between them.
  const ModelMesh narrow =
      BuildLensGeometry(
          {.type = kLensBent180, .l1 = 0.5, .l2 = 0.12, .l3 = 0.5, .bend_segments = 2})
          .mesh;
  // Vertices half a ring apart lie opposite each other, so their mean is the ring's centre. It
  // stays just short of 0.06, half of L2, which keeps the two bends from meeting in one ring.
  EXPECT_NEAR((narrow.vertices[3 * 24][0] + narrow.vertices[3 * 24 + 12][0]) / 2, 0.0599, 1e-12);
  // 8 rings of 1000 segments plus 2 centres make 8002, so the segment count stops at 1000.
  EXPECT_EQ(BuildLensGeometry({.segments = kHuge, .bend_segments = kHuge}).mesh.vertices.size(),
            8002u);
}

// The tubes go up to 0.149, just below half of the smallest side of 0.3. A tube of 0 must also
// give a solid frame. The volume has to stay below that of the enclosing box, and the frame is
// centred on the origin, unlike the body.
TEST(FrameMesh, EveryFrameIsClosedAndLooksOutward) {
  for (const double width : {0.3, 1.0, 5.0}) {
    for (const double height : {0.3, 1.0, 5.0}) {
      for (const double depth : {0.3, 1.0, 5.0}) {
        for (const double tube : {0.0, 0.01, 0.05, 0.149}) {
          SCOPED_TRACE(testing::Message() << width << ' ' << height << ' ' << depth << ' ' << tube);
          const FrameBuildResult frame = BuildFrameGeometry({width, height, depth, tube});
          ASSERT_TRUE(frame.ok);
          ExpectClosed(frame.mesh);
          const double volume = SignedVolume(frame.mesh);
          EXPECT_GT(volume, 0);
          EXPECT_LT(volume, width * height * depth);
          ExpectExtents(frame.mesh, {-width / 2, -height / 2, -depth / 2},
                        {width / 2, height / 2, depth / 2});
        }
      }
    }
  }
}

TEST(FrameMesh, Counts) {
  struct Case {
    FrameGeometry frame;
    std::size_t vertices, faces;
  };
  // A tube of 0 or NaN still gives a frame with the usual counts, whereas an unusable outer
  // dimension gives an empty mesh that is not ok.
  const Case cases[] = {
      {{2, 2, 2, 0.09}, 336, 352},     {{1, 0.4, 0.4, 0}, 272, 288}, {{1, 0.4, 0.4, 0.2}, 272, 288},
      {{1, 0.4, 0.4, kNaN}, 272, 288}, {{0, 1, 1, 0.1}, 0, 0},       {{1, -1, 1, 0.1}, 0, 0},
      {{1, 1, kNaN, 0.1}, 0, 0},       {{kInf, 1, 1, 0.1}, 0, 0},
  };
  for (const Case& c : cases) {
    const FrameBuildResult frame = BuildFrameGeometry(c.frame);
    EXPECT_EQ(frame.mesh.vertices.size(), c.vertices);
    EXPECT_EQ(frame.mesh.faces.size(), c.faces);
    EXPECT_EQ(frame.ok, c.faces > 0);
  }
}

TEST(ProbeMesh, StandsBelowItsSensor) {
  const ModelMesh probe = FinishProceduralMesh(MakeProbeMesh(2), 1);
  EXPECT_EQ(probe.vertices.size(), 257u);
  EXPECT_EQ(probe.faces.size(), 264u);
  // A fourth index of -1 marks a triangle, so 18 of the 264 faces are triangles and 246 are quads.
  EXPECT_EQ(std::ranges::count(probe.faces, -1, [](const auto& face) { return face[3]; }), 18);
  for (const auto& [x, y, z] : probe.vertices) {
    // Looks for a partner of each vertex with the sign of y reversed, by trying all vertices. A
    // vertex without one keeps a distance far above the tolerance, so the check proves left and
    // right symmetry without relying on vertex order.
    double to_mirror_image = 1;
    for (const auto& [u, v, w] : probe.vertices) {
      to_mirror_image = std::min(to_mirror_image, std::hypot(u - x, v + y, w - z));
    }
    EXPECT_LT(to_mirror_image, 1e-12) << x << ' ' << y << ' ' << z;
  }
  ExpectClosed(probe);
  EXPECT_GT(SignedVolume(probe), 0);
  // The total height is 2, the argument given above, from -0.5 to 1.5.
  ExpectExtents(probe, {-0.274, -0.5, -0.5}, {0.206, 0.5, 1.5});
}

}  // namespace
}  // namespace kavel
