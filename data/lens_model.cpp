/*
 * Turns the mesh builder's lens into the catalogue's axes and adds two rings to longer straight
 * barrels. The rings are built in the final axes, so they are appended after the vertices have
 * been turned.
 */
#include "data/lens_model.h"

#include "data/slabs.h"
#include "engine/geometry/lens_mesh.h"

namespace kavel {
namespace {

// The mesh builder's lenses point towards -z and bend towards +x.
ModelMesh::Point Turned(const ModelMesh::Point& p) {
  // Swapping x and y and negating z is a half-turn, not a mirroring, so faces keep their winding.
  return {p[1], p[0], -p[2]};
}

// Start and end of the zoom and focus rings, as fractions of the barrel length.
constexpr double kRings[][2] = {{0.12, 0.3}, {0.36, 0.52}};

void AddRings(const ProceduralLensGeometry& lens, ModelMesh& mesh) {
  SlabModel rings({}, {});
  // The rings stand out by 3 percent of the diameter; corners of half the size make the slabs
  // round.
  const double size = 1.06 * lens.diameter;
  for (const auto& [from, to] : kRings) {
    rings.Add(Side::kFront, {.width = size,
                             .height = size,
                             .back = from * lens.l1,
                             .front = to * lens.l1,
                             .corner = size / 2,
                             .edge = 0.002});
  }
  // Taken before the append, since the ring faces count their vertices from 0.
  const auto first = static_cast<std::int32_t>(mesh.vertices.size());
  const ModelMesh& added = rings.Mesh();
  mesh.vertices.insert(mesh.vertices.end(), added.vertices.begin(), added.vertices.end());
  for (const auto& [a, b, c, d] : added.faces) {
    mesh.faces.push_back({first + a, first + b, first + c, first + d});
    mesh.faceMaterials.push_back(0);
  }
}

}  // namespace

ModelMesh BuildLens(const ProceduralLensGeometry& lens) {
  LensBuildResult built = BuildLensGeometry(lens);
  ModelMesh& mesh = built.mesh;
  for (ModelMesh::Point& point : mesh.vertices) point = Turned(point);
  const Vector3D ahead = built.exitPoint + built.exitDirection;
  mesh.hasBoxOrigin = mesh.hasProjectionDirection = true;
  mesh.boxOrigin = Turned({built.exitPoint.x, built.exitPoint.y, built.exitPoint.z});
  // A point one step ahead of the exit, not a direction vector.
  mesh.projectionDirection = Turned({ahead.x, ahead.y, ahead.z});
  if (lens.type == kLensStraight && lens.l1 > 0.1) AddRings(lens, mesh);
  // The name refers into a local object, so without the move the mesh would be copied.
  return std::move(mesh);
}

}  // namespace kavel
