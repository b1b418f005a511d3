/*
 * Converts a small mesh and checks the scale, the mirrored z, the winding and that an incomplete
 * set of texture coordinates is dropped.
 */
#include "engine/geometry/mesh_arrays.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(MeshToHostArrays, TurnsZRoundAndKeepsFacesOutward) {
  ModelMesh mesh;
  mesh.vertices = {{0, 0, 0}, {1, 0, 0}, {1, 2, 0}, {0, 2, 3}};
  mesh.faces = {{0, 1, 2, 3}, {0, 1, 2, -1}};
  mesh.uvs = {{0, 0}, {1, 0}, {1, 1}};
  MeshArrays arrays = MeshToHostArrays(mesh, 100);
  EXPECT_EQ(arrays.Points[3], (Vector3D{0, 200, -300}));
  // Mirroring z would turn faces inside out, so the corners after the first run backwards; a
  // triangle repeats its last corner.
  EXPECT_EQ(arrays.Polygons[0], (std::array{0, 3, 2, 1}));
  EXPECT_EQ(arrays.Polygons[1], (std::array{0, 2, 1, 1}));
  EXPECT_TRUE(arrays.Uvw.empty()) << "one is missing";

  mesh.uvs.push_back({0.25, 1});
  arrays = MeshToHostArrays(mesh, 100);
  ASSERT_EQ(arrays.Uvw.size(), 4u);
  EXPECT_EQ(arrays.Uvw[3], (Vector3D{0.25, 1, 0}));
}

}  // namespace
}  // namespace kavel
