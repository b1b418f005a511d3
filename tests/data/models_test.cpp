// The sample catalogue's 3D models have the right size and position, are closed, and have no
// overlapping coplanar faces that would flicker.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "data/accessory_model.h"
#include "data/lens_model.h"
#include "engine/catalogue/projector_database.h"
#include "engine/geometry/body_mesh.h"

namespace kavel {
namespace {

// The corner must not be the fourth of a triangle, which holds -1 instead of an index.
Vector3D CornerOf(const ModelMesh& mesh, const ModelMesh::Face& face, int corner) {
  const ModelMesh::Point& p = mesh.vertices[face[corner]];
  return {p[0], p[1], p[2]};
}

// Counts each edge in the direction in which its face runs along it. In a closed mesh with
// consistent winding, two neighbours run along their common edge in opposite directions, so a
// directed edge occurs once and so does its reverse. The volume then tells whether the faces point
// outwards.
void ExpectClosed(const ModelMesh& mesh) {
  std::map<std::pair<int, int>, int> edges;
  double volume = 0;
  for (const ModelMesh::Face& face : mesh.faces) {
    const int corners = face[3] < 0 ? 3 : 4;
    for (int i = 0; i < corners; ++i) ++edges[{face[i], face[(i + 1) % corners]}];
    // Splits the face into a fan of triangles from corner 0 and adds six times the signed volume
    // of the tetrahedron that each spans with the origin. A quad gives 0, 1, 2 and 0, 2, 3.
    for (int i = 2; i < corners; ++i) {
      volume +=
          Dot(CornerOf(mesh, face, 0), Cross(CornerOf(mesh, face, i - 1), CornerOf(mesh, face, i)));
    }
  }
  const auto is_joined = [&edges](const auto& edge) {
    const auto back = edges.find({edge.first.second, edge.first.first});
    // A missing reverse means a hole; a count above 1 means a doubled or wrongly wound face.
    return edge.second == 1 && back != edges.end() && back->second == 1;
  };
  EXPECT_TRUE(std::all_of(edges.begin(), edges.end(), is_joined));
  EXPECT_GT(volume, 0) << "inside out";
}

// An axis-aligned face, as a rectangle in its plane.
struct FlatFace {
  int solid;
  double from[2], to[2];
};

// Keyed by axis, direction and position in tenths of a millimetre.
using Planes = std::map<std::tuple<int, bool, long>, std::vector<FlatFace>>;

Planes FindFlatFaces(const ModelMesh& mesh) {
  Planes planes;
  int solid = 0;
  std::int32_t last = -1;
  for (const ModelMesh::Face& face : mesh.faces) {
    // The faces of one solid are contiguous, and so are their points.
    if (last >= 0 && *std::min_element(face.begin(), face.begin() + 3) > last) ++solid;
    // Highest point index so far. A face whose first three corners all lie above it starts the
    // next solid; the fourth may be -1 and is left out there.
    last = std::max(last, *std::max_element(face.begin(), face.end()));
    const Vector3D normal = Cross(CornerOf(mesh, face, 1) - CornerOf(mesh, face, 0),
                                  CornerOf(mesh, face, 2) - CornerOf(mesh, face, 0));
    const double along[] = {normal.x, normal.y, normal.z};
    for (int axis = 0; axis < 3; ++axis) {
      // Keeps faces whose normal is within about 0.8 degrees of the axis, in either direction.
      if (std::abs(along[axis]) < 0.9999 * Length(normal)) continue;
      FlatFace flat{solid, {1e9, 1e9}, {-1e9, -1e9}};
      for (const std::int32_t corner : face) {
        if (corner < 0) continue;
        for (int i = 0; i < 2; ++i) {
          // The two axes after the normal's, wrapping round: for y they are z and x.
          const double at = mesh.vertices[corner][(axis + 1 + i) % 3];
          flat.from[i] = std::min(flat.from[i], at);
          flat.to[i] = std::max(flat.to[i], at);
        }
      }
      // Rounding puts faces at nearly the same place under one key: 0.25 m becomes 2500.
      planes[{axis, along[axis] > 0, std::lround(mesh.vertices[face[0]][axis] * 1e4)}].push_back(
          flat);
    }
  }
  return planes;
}

bool Overlap(const FlatFace& a, const FlatFace& b) {
  const auto shared = [&](int i) {
    // Negative when the faces are apart; up to a tenth of a millimetre counts as touching.
    return std::min(a.to[i], b.to[i]) - std::max(a.from[i], b.from[i]);
  };
  return a.solid != b.solid && shared(0) > 1e-4 && shared(1) > 1e-4;
}

// Two solids may touch, but must not have overlapping coplanar faces with the same normal.
void ExpectNoFlicker(const ModelMesh& mesh) {
  for (const auto& [plane, faces] : FindFlatFaces(mesh)) {
    for (std::size_t i = 0; i < faces.size(); ++i) {
      for (std::size_t j = 0; j < i; ++j) {
        // Stops at the first overlap of this mesh; the caller still goes on to the next one.
        ASSERT_FALSE(Overlap(faces[i], faces[j]))
            << "across axis " << std::get<0>(plane) << " at " << std::get<2>(plane) * 0.1 << " mm";
      }
    }
  }
}

TEST(Models, AreClosedAndDoNotFlicker) {
  ProjectorDatabase database(ProjectorDatabase::DefaultPath());
  ASSERT_TRUE(database.Open());
  std::map<std::string, std::size_t> most_faces;
  for (const ProjectorRow& row : database.Projectors()) most_faces[row.Model3DName] = 1000;
  for (const LensRow& row : database.Lenses()) most_faces[row.Model3DName] = 400;
  for (const AccessoryRow& row : database.Accessories()) most_faces[row.Model3DName] = 400;
  for (const auto& [name, most] : most_faces) {
    const ModelMesh* mesh = database.GetModel3D(name);
    if (mesh == nullptr || mesh->isProcedural) continue;
    SCOPED_TRACE(name);
    EXPECT_LE(mesh->faces.size(), most);
    ExpectClosed(*mesh);
    ExpectNoFlicker(*mesh);
  }
}

// Joins two meshes by shifting the point indices of the second; -1 stays as it is. Appending its
// points after those of the first lets FindFlatFaces tell the two apart as separate solids.
ModelMesh Together(const ModelMesh& one, const ModelMesh& other) {
  ModelMesh both = one;
  const auto first = static_cast<std::int32_t>(one.vertices.size());
  both.vertices.insert(both.vertices.end(), other.vertices.begin(), other.vertices.end());
  for (ModelMesh::Face face : other.faces) {
    for (std::int32_t& corner : face) corner = corner < 0 ? corner : corner + first;
    both.faces.push_back(face);
  }
  return both;
}

TEST(Models, DoNotFlickerIntoWhatIsMountedOnThem) {
  ProjectorDatabase database(ProjectorDatabase::DefaultPath());
  ASSERT_TRUE(database.Open());
  std::set<std::pair<const ModelMesh*, const ModelMesh*>> pairs;
  for (const ProjectorRow& row : database.Projectors()) {
    const ModelMesh* body = database.GetModel3D(row.Model3DName);
    const auto add = [&](const std::string& name) {
      const ModelMesh* mounted = database.GetModel3D(name);
      // A pair is recorded when both meshes exist, and just its first occurrence is checked.
      if (body == nullptr || mounted == nullptr || !pairs.emplace(body, mounted).second) return;
      SCOPED_TRACE(row.Model3DName + " with " + name);
      ExpectNoFlicker(Together(*body, *mounted));
    };
    for (const LensRow* lens : database.LensesOfProjector(row.IdProjector)) add(lens->Model3DName);
    for (const ProjectorAccessoryRow* part : database.ProjectorAccessoriesOf(row.IdProjector)) {
      add(database.FindAccessory(part->IdAccessory)->Model3DName);
    }
  }
  // Guards against passing because hardly any model was found.
  EXPECT_GT(pairs.size(), 60u);
}

TEST(Models, BodiesFillTheirBoxAroundTheLens) {
  const BodyShape small = {0.33, 0.12, 0.29, 0.08, 0, 0.07};
  const BodyShape large = {0.78, 0.56, 1.24, -0.12, 0.04, 0.29};
  for (const char* look : {"soft", "sleek", "rugged"}) {
    for (const BodyShape& body : {small, large}) {
      SCOPED_TRACE(look);
      // The origin lies at the lens mount on the front, so a width of 0.33 with the mount at 0.08
      // spans -0.245 to 0.085 in x, and z runs from -depth to 0.
      const ModelExtents box = ComputeModelExtents(BuildBody(body, *FindBodyLook(look)));
      const double expected[3][2] = {
          {-body.width / 2 - body.mount_x, body.width / 2 - body.mount_x},
          {-body.height / 2 - body.mount_y, body.height / 2 - body.mount_y},
          {-body.depth, 0}};
      for (int axis = 0; axis < 3; ++axis) {
        EXPECT_NEAR(box.min[axis], expected[axis][0], 1e-9) << axis;
        EXPECT_NEAR(box.max[axis], expected[axis][1], 1e-9) << axis;
      }
    }
  }
  EXPECT_EQ(FindBodyLook("rough"), nullptr);
}

TEST(Models, TakeTheirColoursWhereAPlainBoxShowsNone) {
  const ModelMesh drawn = BuildBody({0.6, 0.34, 0.78, 0, 0, 0.22}, *FindBodyLook("soft"));
  const ModelMesh plain = BuildBodyMesh(0.8, 0.4, 1.1);
  const auto by_row = [](const ModelMesh::Uv& a, const ModelMesh::Uv& b) { return a[1] < b[1]; };
  const double middle = (*std::max_element(drawn.uvs.begin(), drawn.uvs.end(), by_row))[1];
  // The lowest v of the plain box must lie beyond the row of colours, whose far edge is taken as
  // twice its middle.
  const double highest = (*std::min_element(plain.uvs.begin(), plain.uvs.end(), by_row))[1];
  EXPECT_LT(2 * middle, highest) << "the row of colours would show on the box";
}

TEST(Models, LightLeavesLensesAtTheirGlass) {
  const ModelMesh straight = BuildLens({.diameter = 0.2, .l1 = 0.3});
  EXPECT_EQ(straight.boxOrigin, (ModelMesh::Point{0, 0, 0.3}));
  // projectionDirection is a point one unit ahead of the exit, not a vector: 0.3 + 1 = 1.3.
  EXPECT_EQ(straight.projectionDirection, (ModelMesh::Point{0, 0, 1.3}));
  EXPECT_NEAR(ComputeModelExtents(straight).max[2], 0.3, 1e-9);
  // Up and back over the projector.
  const ModelMesh bent =
      BuildLens({.type = kLensBent180, .diameter = 0.2, .l1 = 0.36, .l2 = 0.28, .l3 = 0.12});
  // The exit is at l2 in y and at l1 - l3 = 0.36 - 0.12 = 0.24 in z. The light runs backwards, so
  // the point ahead is at 0.24 - 1.
  const ModelMesh::Point exit = {0, 0.28, 0.24}, ahead = {0, 0.28, -0.76};
  for (int axis = 0; axis < 3; ++axis) {
    EXPECT_NEAR(bent.boxOrigin[axis], exit[axis], 1e-9);
    EXPECT_NEAR(bent.projectionDirection[axis], ahead[axis], 1e-9);
  }
  EXPECT_GT(ComputeModelExtents(bent).max[1], 0.37);
}

TEST(Models, FramesStandOnEachOther) {
  const BodyShape body = {0.6, 0.34, 0.78, 0.1, 0.02, 0.22};
  for (const bool full : {true, false}) {
    const ModelExtents box = ComputeModelExtents(BuildFrame(body, 0.47, full));
    EXPECT_NEAR(box.max[1] - box.min[1], 0.47, 1e-9);
    // The middle is at -0.1, opposite to the mount, so the two ends add up to -0.2.
    EXPECT_NEAR(box.min[0] + box.max[0], -0.2, 1e-9) << "around the body's middle";
    // The underside of the body is at -0.17 - 0.02 = -0.19.
    EXPECT_LT(box.min[1], -0.34 / 2 - 0.02) << "the body stands on it";
  }
}

}  // namespace
}  // namespace kavel
