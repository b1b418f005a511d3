/*
 * Builds an open box around a beam in two forms and checks points, faces and texture coordinates.
 * The shell tests give a gate in front of the lens and look along +X. The mesh tests start from
 * the four picture corners of Beam, vary the parameters and get a mesh that looks along +Z, whose
 * faces LookAway judges from the lens at the origin.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/geometry/open_box_mesh.h"
#include "engine/geometry/open_box_shell.h"

namespace kavel {
namespace {

TEST(OpenBoxShell, PointsAndFaces) {
  const PolyMesh gate = MakeGateQuad({2, 1, 5});
  EXPECT_EQ(gate.points,
            (std::vector<Vector3D>{{5, -1, -0.5}, {5, 1, -0.5}, {5, 1, 0.5}, {5, -1, 0.5}}));
  struct Case {
    const char* name;
    Gate gate;
    bool include_gate, flared;
    std::size_t points, faces;
  };
  // Including the gate adds 4 points and 1 face. A flared shell whose gate is far enough away gets
  // one more ring of corners with four walls, so 12 points and 9 faces become 16 and 13.
  const Case cases[] = {
      {"plain", {2, 1, 5}, false, false, 8, 5},
      {"plain with its gate", {2, 1, 5}, true, false, 12, 6},
      {"flared at the gate", {2, 1, 1.5}, false, true, 12, 9},
      {"flared just before it", {2, 1, 2.1}, false, true, 16, 13},
      {"flared before it", {2, 1, 5}, false, true, 16, 13},
      {"flared with its gate", {2, 1, 5}, true, true, 20, 14},
      {"without depth", {2, 1, 0}, false, true, 12, 9},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const PolyMesh shell = MakeOpenBoxShell(c.gate, c.include_gate, c.flared);
    EXPECT_EQ(shell.points.size(), c.points);
    EXPECT_EQ(shell.faces.size(), c.faces);
  }
}

TEST(OpenBoxShell, AFlaredShellLeavesRoomAroundItsGate) {
  const PolyMesh shell = MakeOpenBoxShell({2, 1, 5, 0.5, 0}, false, true);
  // The indices pick the first corner of each ring of four. Corner 8 is on the ray from the origin
  // to corner 12, 2.1 / 5 x -0.5 = -0.21, so the last walls follow the beam.
  const std::pair<int, Vector3D> first_corners[] = {{0, {-1.05, -2.1, -1}},
                                                    {4, {2.1, -2.1, -1}},
                                                    {8, {2.1, -0.21, -0.21}},
                                                    {12, {5, -0.5, -0.5}}};
  for (const auto& [index, corner] : first_corners) {
    EXPECT_LT(Length(shell.points[index] - corner), 1e-12) << index;
  }
}

// A 2 x 1 slide at distance 1, projecting a 20 x 10 picture at distance 10.
OpenBoxParams Beam() {
  OpenBoxParams params{.width = 2, .height = 1, .depth = 1};
  params.corners = {{{10, -10, -5}, {10, 10, -5}, {10, 10, 5}, {10, -10, 5}}};
  return params;
}

// Positive for a face that points away from the lens, 0 for one seen edge-on.
double LookAway(const ModelMesh& mesh, const ModelMesh::Face& face) {
  const auto point = [&](int i) {
    const ModelMesh::Point& p = mesh.vertices[face[i]];
    return Vector3D{p[0], p[1], p[2]};
  };
  return Dot(point(0), Cross(point(1), point(2)));
}

TEST(OpenBoxMesh, ReachesTheCornersOfThePicture) {
  struct Case {
    const char* name;
    void (*change)(OpenBoxParams&);
    bool corner_mode;
    std::size_t vertices, faces;
  };
  // The slide adds 4 vertices and 1 face. A corner behind the lens leaves 4 of the 8 wall faces,
  // plus the slide. A missing corner or disabled corners switch to the other mode, while a zero
  // width or a NaN gives an empty mesh.
  const Case cases[] = {
      {"beam", [](OpenBoxParams&) {}, true, 12, 9},
      {"without slide", [](OpenBoxParams& p) { p.slide = false; }, true, 8, 8},
      {"corner behind the lens", [](OpenBoxParams& p) { p.corners[1] = {-10, 10, -5}; }, true, 12,
       5},
      {"one corner missing", [](OpenBoxParams& p) { p.corners[2] = {}; }, false, 12 + 4, 10},
      {"corners off", [](OpenBoxParams& p) { p.cornersEnabled = false; }, false, 12 + 4, 10},
      {"no width", [](OpenBoxParams& p) { p.width = 0; }, false, 0, 0},
      {"no number", [](OpenBoxParams& p) { p.corners[0].y = std::nan(""); }, false, 0, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    OpenBoxParams params = Beam();
    c.change(params);
    const OpenBoxBuildResult box = BuildOpenBoxGeometry(params);
    EXPECT_EQ(box.cornerMode, c.corner_mode);
    EXPECT_EQ(box.mesh.vertices.size(), c.vertices);
    EXPECT_EQ(box.mesh.faces.size(), c.faces);
    const bool has_slide = params.slide && c.faces > 0;
    EXPECT_EQ(box.slideFace, has_slide ? static_cast<std::int32_t>(c.faces) - 1 : -1);
    EXPECT_EQ(box.mesh.uvs.size(), has_slide ? c.vertices : 0);
    for (const ModelMesh::Face& face : box.mesh.faces) {
      EXPECT_TRUE(!box.cornerMode || LookAway(box.mesh, face) >= -1e-9);
    }
  }
}

TEST(OpenBoxMesh, LooksAlongItsAxisWithTheSlideInFront) {
  const OpenBoxBuildResult box = BuildOpenBoxGeometry(Beam());
  // A picture corner {x, y, z} becomes {-y, z, x}, so {10, -10, -5} ends up at {10, -5, 10}. The
  // slide corner is a tenth of that, as the slide is at 1 and the picture at 10.
  EXPECT_EQ(box.mesh.vertices[4], (ModelMesh::Point{10, -5, 10}));
  EXPECT_EQ(box.mesh.vertices[8], (ModelMesh::Point{1, -0.5, 1}));
  EXPECT_EQ(box.mesh.uvs[8], (ModelMesh::Uv{0, 1}));
  // The slide covers exactly the picture, so the walls run along rays from the lens.
  for (int i = 0; i < 8; ++i) EXPECT_NEAR(LookAway(box.mesh, box.mesh.faces[i]), 0, 1e-9) << i;
  // The scale is held between 0.001 and 1000; with a depth of 1 it equals the slide's z.
  const std::pair<double, double> scales[] = {{0, 0.001}, {0.5, 0.5}, {5000, 1000}};
  for (const auto& [asked, used] : scales) {
    OpenBoxParams params = Beam();
    params.cornerScale = asked;
    EXPECT_NEAR(BuildOpenBoxGeometry(params).mesh.vertices[8][2], used, 1e-12);
  }
}

}  // namespace
}  // namespace kavel
