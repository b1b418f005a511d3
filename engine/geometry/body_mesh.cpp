#include <algorithm>
#include <cmath>

#include "engine/geometry/model_mesh.h"

namespace kavel {
namespace {

// Where a face lies in the texture, in centimetres from its upper left corner.
struct Panel {
  double left, right, top, bottom;
};

// The corners of a face, the edge that the panel shows on top first, from left to right.
struct BodyFace {
  ModelMesh::Point corners[4];
  Panel panel;
};

struct Atlas {
  double width;
  double height;
};

void AppendFace(const BodyFace& face, const Atlas& atlas, ModelMesh& mesh) {
  const auto& [left, right, top, bottom] = face.panel;
  const double u[] = {left / atlas.width, right / atlas.width};
  const double v[] = {top / atlas.height, bottom / atlas.height};
  const auto first = static_cast<std::int32_t>(mesh.vertices.size());
  for (const int corner : {0, 3, 2, 1}) mesh.vertices.push_back(face.corners[corner]);
  mesh.uvs.insert(mesh.uvs.end(), {{u[0], v[0]}, {u[0], v[1]}, {u[1], v[1]}, {u[1], v[0]}});
  mesh.faces.push_back({first, first + 1, first + 2, first + 3});
}

}  // namespace

ModelMesh BuildBodyMesh(double width, double height, double depth) {
  ModelMesh mesh;
  for (const double size : {width, height, depth}) {
    if (!(std::isfinite(size) && size > 0)) return mesh;
  }
  // The panels stand 2 cm apart: the front above the back, beside them the two sides, and the top
  // and the bottom below.
  const double w = 100 * width, h = 100 * height, d = 100 * depth;
  const Atlas atlas{w + std::max(w, d) + 6, 2 * h + d + 8};
  const double x = width / 2, y = height / 2, z = -depth;
  const Panel front{2, w + 2, 2, h + 2};
  const Panel back{2, w + 2, h + 4, 2 * h + 4};
  const Panel right{w + 4, w + d + 4, 2, h + 2};
  const Panel left{w + 4, w + d + 4, h + 4, 2 * h + 4};
  const Panel top{2, w + 2, 2 * h + 6, 2 * h + d + 6};
  const Panel bottom{w + 4, 2 * w + 4, 2 * h + 6, 2 * h + d + 6};
  const BodyFace faces[] = {
      {{{-x, y, 0}, {x, y, 0}, {x, -y, 0}, {-x, -y, 0}}, front},
      {{{x, y, z}, {-x, y, z}, {-x, -y, z}, {x, -y, z}}, back},
      {{{x, y, 0}, {x, y, z}, {x, -y, z}, {x, -y, 0}}, right},
      {{{-x, y, z}, {-x, y, 0}, {-x, -y, 0}, {-x, -y, z}}, left},
      {{{-x, y, z}, {x, y, z}, {x, y, 0}, {-x, y, 0}}, top},
      {{{x, -y, z}, {-x, -y, z}, {-x, -y, 0}, {x, -y, 0}}, bottom},
  };
  mesh.vertices.reserve(24);
  mesh.uvs.reserve(24);
  mesh.faces.reserve(6);
  for (const BodyFace& face : faces) AppendFace(face, atlas, mesh);
  return mesh;
}

}  // namespace kavel
