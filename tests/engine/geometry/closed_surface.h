// Checks that a mesh is a closed surface with outward faces.
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <utility>
#include <vector>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// Turns each face of a mesh into a list of three or four corners, from which the checks below sum
// a signed volume and pair up directed edges. A negative fourth index marks a triangle, so {0, 1,
// 2, -1} gives the three corners 0, 1 and 2.
inline std::vector<std::vector<std::int32_t>> CornersOfFaces(const ModelMesh& mesh) {
  std::vector<std::vector<std::int32_t>> faces;
  for (const ModelMesh::Face& face : mesh.faces) {
    faces.emplace_back(face.begin(), face[3] < 0 ? face.end() - 1 : face.end());
  }
  return faces;
}

// Positive for a closed surface with outward faces.
inline double SignedVolume(const ModelMesh& mesh) {
  const auto point = [&](std::int32_t i) {
    return Vector3D{mesh.vertices[i][0], mesh.vertices[i][1], mesh.vertices[i][2]};
  };
  double volume = 0;
  for (const auto& face : CornersOfFaces(mesh)) {
    for (std::size_t i = 2; i < face.size(); ++i) {
      // Fans the face out from corner 0. Each triangle spans a tetrahedron with the origin, whose
      // volume counts negative where the face looks towards the origin.
      volume += Dot(point(face[0]), Cross(point(face[i - 1]), point(face[i]))) / 6;
    }
  }
  return volume;
}

// Expects every edge to be used once in each direction. `weld` merges coincident vertices.
inline void ExpectClosed(const ModelMesh& mesh, bool weld = false) {
  std::map<ModelMesh::Point, std::int32_t> places;
  std::vector<std::int32_t> id;
  for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
    const auto own = static_cast<std::int32_t>(i);
    // The first vertex at a place lends its index to later ones with equal coordinates, as
    // try_emplace keeps the existing entry.
    id.push_back(weld ? places.try_emplace(mesh.vertices[i], own).first->second : own);
  }
  std::map<std::pair<std::int32_t, std::int32_t>, int> edges;
  for (const auto& face : CornersOfFaces(mesh)) {
    for (std::size_t i = 0; i < face.size(); ++i) {
      ASSERT_LT(static_cast<std::size_t>(face[i]), mesh.vertices.size());
      ++edges[{id[face[i]], id[face[(i + 1) % face.size()]]}];
    }
  }
  ASSERT_FALSE(edges.empty());
  for (const auto& [edge, count] : edges) {
    const auto back = edges.find({edge.second, edge.first});
    // A count of 2 means that two faces run along the edge the same way, as when one of them is
    // flipped.
    ASSERT_TRUE(count == 1 && back != edges.end() && back->second == 1)
        << "edge " << edge.first << " to " << edge.second;
  }
}

}  // namespace kavel
