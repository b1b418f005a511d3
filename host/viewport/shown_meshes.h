// What is to be seen of a scene: its polygon objects and those in the caches of its generators,
// with the colours and materials that reach them. Not while the document is evaluated.
#pragma once

#include <span>
#include <vector>

#include "host/scene/document.h"

namespace host {

// Its pointers stay good until the scene changes.
struct ShownMesh {
  const PolygonObject* object = nullptr;
  std::span<const Vector> points;
  std::span<const CPolygon> polygons;
  Matrix matrix;                          // to the world
  bool own_colour = false;                // `colour` counts in place of materials
  Vector colour = Vector(0.8);            // the display colour
  std::vector<const TextureTag*> layers;  // a later one covers those before it
};

enum class Audience { kEditor, kRender };

// In the order of the document.
std::vector<ShownMesh> CollectShownMeshes(const BaseDocument& document, Audience audience);

// Which of `mesh.layers` shows on each polygon, -1 for none. Layers that throw their material from
// a camera cover nothing.
std::vector<int> FindTopLayers(const ShownMesh& mesh);

}  // namespace host
