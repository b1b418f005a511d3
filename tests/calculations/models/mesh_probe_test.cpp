/*
 * Checks what a probe reports about a small host mesh, and how the faces selected as glass are
 * located.
 */
#include "calculations/models/mesh_probe.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "plugin/base/scene_objects.h"

namespace kavel {
namespace {

class MeshProbe : public ::testing::Test {
 protected:
  host::Session session_;
  // A quad, a triangle, and a point that neither uses.
  host::Owned<host::PolygonObject> mesh_ = MakePolygonObjectFromArrays(
      {.Points = {{100, 200, 300}, {0, 0, 0}, {0, 100, 0}, {100, 0, 0}, {-100, 0, 0}},
       .Polygons = {{0, 1, 2, 3}, {1, 2, 3, 3}},
       .Uvw = {{0.25, 0.5, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {1, 1, 0}}});
};

TEST_F(MeshProbe, ReportsInTheFrameOfTheModels) {
  const Json probe = Json::parse(R"({"vertices": 0, "faces": [1, 0], "uvs": [0, 4]})");
  // Coordinates get the offset added, are divided by 100 and have z negated: z 300 becomes -(300 +
  // 100) / 100 = -4. Faces keep their first corner and reverse the rest. The unused point still
  // widens the bounds, but its uv reads 0, 0.
  EXPECT_EQ(MeshProbeJson(*mesh_, probe, {.off = {0, 0, 100}}), Json::parse(R"({
    "vertex_count": 5, "face_count": 2, "uv_count": 5,
    "bounds": [[-1, 0, -4], [1, 2, -1]],
    "vertices": [[0, [1, 2, -4]]],
    "faces": [[1, [1, 3, 2, -1]], [0, [0, 3, 2, 1]]],
    "uvs": [[0, [0.25, 0.5]], [4, [0, 0]]]})"));
}

TEST_F(MeshProbe, TellsWhetherTheGlassComesLast) {
  EXPECT_EQ(GlassFirstFace(*mesh_), -1);
  AddSelectionFrom(*mesh_, 1, "Glass");
  EXPECT_EQ(GlassFirstFace(*mesh_), 1);
  EXPECT_EQ(LastSelectedFace(*mesh_, "Glass"), 1);

  // Face 2 is past the end, so this selection holds just face 0, and glass that is not at the end
  // gives -2.
  AddSelectionFrom(*mesh_, 2, "Glass")->Select(0);
  EXPECT_EQ(GlassFirstFace(*mesh_), -2);
  EXPECT_EQ(LastSelectedFace(*mesh_, "Glass"), 0);
}

}  // namespace
}  // namespace kavel
