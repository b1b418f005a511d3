/*
 * Builds the box as six separate quads whose texture coordinates pick each face's panel in the
 * casing atlas. The table of faces lists the corners clockwise as seen from outside, and
 * AppendFace turns that into the mesh's order.
 */
#include "engine/geometry/body_mesh.h"

#include "engine/geometry/casing_atlas.h"
#include "engine/math/finite.h"

namespace kavel {
namespace {

// A face's corners, starting with the panel's top edge from left to right.
struct BodyFace {
  ModelMesh::Point corners[4];
  AtlasPanel panel;
};

void AppendFace(const BodyFace& face, const CasingAtlas& atlas, ModelMesh& mesh) {
  // Bound by position, so this follows the declaration order of AtlasPanel.
  const auto& [left, right, top, bottom] = face.panel;
  const double u[] = {left / atlas.width, right / atlas.width};
  const double v[] = {top / atlas.height, bottom / atlas.height};
  const auto first = static_cast<std::int32_t>(mesh.vertices.size());
  // Runs down the left edge first, which makes the quad counter-clockwise from outside. The
  // coordinates below follow the same corners: upper left, lower left, lower right, upper right.
  for (const int corner : {0, 3, 2, 1}) mesh.vertices.push_back(face.corners[corner]);
  mesh.uvs.insert(mesh.uvs.end(), {{u[0], v[0]}, {u[0], v[1]}, {u[1], v[1]}, {u[1], v[0]}});
  mesh.faces.push_back({first, first + 1, first + 2, first + 3});
}

}  // namespace

ModelMesh BuildBodyMesh(double width, double height, double depth) {
  ModelMesh mesh;
  for (const double size : {width, height, depth}) {
    if (!IsLength(size)) return mesh;
  }
  const CasingAtlas atlas = LayOutCasing(width, height, depth);
  const auto& panels = atlas.panels;
  const double x = width / 2, y = height / 2, z = -depth;
  const BodyFace faces[] = {
      {{{-x, y, 0}, {x, y, 0}, {x, -y, 0}, {-x, -y, 0}}, panels[kFrontFace]},
      {{{x, y, z}, {-x, y, z}, {-x, -y, z}, {x, -y, z}}, panels[kBackFace]},
      {{{x, y, 0}, {x, y, z}, {x, -y, z}, {x, -y, 0}}, panels[kRightFace]},
      {{{-x, y, z}, {-x, y, 0}, {-x, -y, 0}, {-x, -y, z}}, panels[kLeftFace]},
      {{{-x, y, z}, {x, y, z}, {x, y, 0}, {-x, y, 0}}, panels[kTopFace]},
      {{{x, -y, z}, {-x, -y, z}, {-x, -y, 0}, {x, -y, 0}}, panels[kBottomFace]},
  };
  // Four vertices for each of six faces. Corners are not shared, as each face needs its own
  // texture coordinates there.
  mesh.vertices.reserve(24);
  mesh.uvs.reserve(24);
  mesh.faces.reserve(6);
  for (const BodyFace& face : faces) AppendFace(face, atlas, mesh);
  return mesh;
}

}  // namespace kavel
