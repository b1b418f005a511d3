// Collects a scene's visible meshes, including those in generator caches, with the colours and
// materials that apply to them. Must not run while the document is being evaluated.
#pragma once

#include <span>
#include <vector>

#include "host/scene/document.h"

namespace host {

// The pointers stay valid until the scene changes.
struct ShownMesh {
  const PolygonObject* object = nullptr;
  std::span<const Vector> points;
  std::span<const CPolygon> polygons;
  Matrix matrix;                          // local to world
  bool own_colour = false;                // `colour` overrides the materials
  Vector colour = Vector(0.8);            // the display colour
  std::vector<const TextureTag*> layers;  // a later one covers those before it
};

enum class Audience { kEditor, kRender };

// In document order.
std::vector<ShownMesh> CollectShownMeshes(const BaseDocument& document, Audience audience);

// Returns, for each polygon, the index of the topmost layer in `mesh.layers`, or -1 if there is
// none. Camera-projected layers are ignored.
std::vector<int> FindTopLayers(const ShownMesh& mesh);

}  // namespace host
