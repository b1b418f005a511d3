// Collects a scene's visible meshes and lights, including those in generator caches, with the
// colours and materials that apply to the meshes. Must not run while the document is being
// evaluated.
#pragma once

#include <span>
#include <vector>

#include "host/render/triangle_scene.h"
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

// Both in document order.
struct ShownScene {
  std::vector<ShownMesh> meshes;
  std::vector<const BaseObject*> lights;
};
ShownScene CollectShownScene(const BaseDocument& document, Audience audience);

// In world space; a triangle's mesh is an index into `scene.meshes`.
TriangleSoup SoupOf(const ShownScene& scene);

// The polygons of a mesh that a layer covers.
struct Coverage {
  bool any = true;                          // false when its selection does not exist
  const SelectionTag* selection = nullptr;  // null: all of them
};
Coverage FindCoverage(const ShownMesh& mesh, const TextureTag& layer);

// Such a layer adds light and hides no other.
bool IsCameraMapped(const TextureTag& layer);

}  // namespace host
