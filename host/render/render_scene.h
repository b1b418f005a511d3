// A document prepared for tracing: triangles in world space, their surfaces, and the lights. It
// points into the document, which must not change meanwhile. Once built it is only read.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "host/render/lights.h"
#include "host/render/surface.h"
#include "host/render/triangle_scene.h"

namespace host {

// A luminance thrown from a camera by a texture tag.
struct MappedPicture {
  PictureCone cone;
  Channel luminance;
  const SelectionTag* restriction = nullptr;  // null: every polygon
};

struct SceneMesh {
  const PolygonObject* object = nullptr;
  std::span<const Vector> points;  // in world space
  std::span<const CPolygon> polygons;
  std::span<const UVWStruct> uvw;                   // may be shorter than `polygons`
  std::vector<const SurfaceShading*> surfaces;      // one for each polygon
  std::vector<std::array<Vector, 4>> soft_normals;  // empty without a Phong tag
  std::vector<MappedPicture> pictures;
  bool casts_shadows = true;
};

class RenderScene {
 public:
  // Null when the acceleration structure cannot be built. `textures` must outlive the scene.
  static std::unique_ptr<RenderScene> Build(const BaseDocument& document, Audience audience,
                                            std::int32_t engine, TextureSource& textures);

  const TriangleScene& Triangles() const { return *triangles_; }
  const SceneMesh& MeshOf(const Triangle& triangle) const { return meshes_[triangle.mesh]; }
  const std::vector<Light>& Lights() const { return lights_; }
  bool HasMappedPictures() const;

 private:
  RenderScene(Audience audience, TextureSource& textures)
      : audience_(audience), textures_(textures) {}

  SceneMesh ReadMesh(const ShownMesh& shown, std::span<const Vector> points);
  std::vector<const SurfaceShading*> ReadSurfaces(const ShownMesh& shown);
  std::vector<MappedPicture> ReadPictures(const ShownMesh& shown);
  const SurfaceShading& SurfaceOf(const BaseMaterial& material);

  Audience audience_;
  TextureSource& textures_;
  std::unique_ptr<TriangleScene> triangles_;
  std::vector<SceneMesh> meshes_;
  std::vector<Light> lights_;
  std::map<const BaseMaterial*, SurfaceShading> materials_;
  std::deque<SurfaceShading> display_colours_;
};

}  // namespace host
