/*
 * Prepares a document for tracing. Build collects the shown meshes, puts their triangles in one
 * acceleration structure, then gives each mesh a slice of the shared points, a surface for each
 * polygon, soft normals and the pictures that cameras throw on it, and last reads the lights.
 * Meshes hold pointers to surfaces, which live in a map and a deque because adding to these moves
 * no earlier element.
 */
#include "host/render/render_scene.h"

#include <algorithm>
#include <ranges>

#include "host/render/mesh_normals.h"
#include "host/scene/camera.h"

namespace host {
namespace {

// The nearest compositing tag at or above the object decides.
bool CastsShadows(const BaseObject* object) {
  for (; object != nullptr; object = object->GetUpOrGenerator()) {
    const BaseTag* tag = object->GetTag(Tcompositing);
    if (tag == nullptr) continue;
    const auto is_on = [tag](std::int32_t id) { return tag->Data().GetBool(id, true); };
    // Any one of the three being on is enough, and a missing one counts as on; only a tag with all
    // three off stops the shadow.
    return is_on(COMPOSITINGTAG_CAST_SHADOW) || is_on(COMPOSITINGTAG_RECEIVE_SHADOW) ||
           is_on(COMPOSITINGTAG_SEEN_BY_RAYS);
  }
  return true;
}

std::vector<std::array<Vector, 4>> SoftNormals(const SceneMesh& mesh) {
  if (mesh.object->GetTag(Tphong) == nullptr) return {};
  const MeshNormals normals(*mesh.object, mesh.polygons, mesh.points);
  std::vector<std::array<Vector, 4>> corners(mesh.polygons.size());
  for (std::int32_t i = 0; i < std::ssize(corners); ++i) {
    // The corners of such a polygon stay zero; AtCorner must not be called for them, as it indexes
    // by point.
    if (!normals.IsWhole(i)) continue;
    const auto [a, b, c, d] = mesh.polygons[i];
    corners[i] = {normals.AtCorner(i, a), normals.AtCorner(i, b), normals.AtCorner(i, c),
                  normals.AtCorner(i, d)};
  }
  return corners;
}

PictureCone CameraCone(const BaseObject& camera, double aspect) {
  const CameraLens lens = LensOf(camera);
  // Half the aperture over the focal length: 36 and 36 give 0.5, and aspect 2 then makes the
  // vertical tangent 0.25.
  const double tangent = lens.aperture / lens.focus / 2;
  PictureCone cone(camera.GetMg(), tangent, tangent / aspect);
  cone.axis_uv = {0.5 - lens.offset_x, 0.5 - lens.offset_y, 0};
  return cone;
}

}  // namespace

std::unique_ptr<RenderScene> RenderScene::Build(const BaseDocument& document, Audience audience,
                                                std::int32_t engine, TextureSource& textures) {
  const ShownScene shown = CollectShownScene(document, audience);
  std::unique_ptr<RenderScene> scene(new RenderScene(audience, textures));
  scene->triangles_ = TriangleScene::Build(SoupOf(shown));
  if (scene->triangles_ == nullptr) return nullptr;
  // The soup holds the points mesh by mesh in the order of shown.meshes, so slices are cut from
  // the front: meshes of 4 and 6 points get points 0 to 3 and 4 to 9.
  std::span<const Vector> points = scene->triangles_->Soup().points;
  for (const ShownMesh& mesh : shown.meshes) {
    scene->meshes_.push_back(scene->ReadMesh(mesh, points.first(mesh.points.size())));
    points = points.subspan(mesh.points.size());
  }
  scene->lights_ = ReadLights(shown, engine, textures);
  return scene;
}

bool RenderScene::HasMappedPictures() const {
  return std::ranges::any_of(meshes_, [](const SceneMesh& mesh) { return !mesh.pictures.empty(); });
}

SceneMesh RenderScene::ReadMesh(const ShownMesh& shown, std::span<const Vector> points) {
  SceneMesh mesh = {.object = shown.object,
                    .points = points,
                    .polygons = shown.polygons,
                    .surfaces = ReadSurfaces(shown),
                    .pictures = ReadPictures(shown),
                    .casts_shadows = CastsShadows(shown.object)};
  if (const BaseTag* uvw = shown.object->GetTag(Tuvw)) {
    mesh.uvw = static_cast<const UVWTag*>(uvw)->Coordinates();
  }
  // Comes last because it reads the object, points and polygons of the mesh.
  mesh.soft_normals = SoftNormals(mesh);
  return mesh;
}

std::vector<const SurfaceShading*> RenderScene::ReadSurfaces(const ShownMesh& shown) {
  const SurfaceShading& plain =
      display_colours_.emplace_back(SurfaceShading{{textures_.OfColour(shown.colour)}});
  // Each polygon starts with the display colour, and each layer used below overwrites the polygons
  // it covers, so the last one wins.
  std::vector<const SurfaceShading*> surfaces(shown.polygons.size(), &plain);
  for (const TextureTag* layer : shown.layers) {
    const BaseMaterial* material = layer->GetMaterial();
    const Coverage coverage = FindCoverage(shown, *layer);
    // Camera-mapped layers are left to ReadPictures.
    if (material == nullptr || IsCameraMapped(*layer) || !coverage.any) continue;
    const SurfaceShading* surface = &SurfaceOf(*material);
    // In views a display colour replaces the colour of materials, but not their light.
    if (shown.own_colour && audience_ == Audience::kEditor) {
      surface = &display_colours_.emplace_back(
          SurfaceShading{plain.colour, surface->luminance, surface->transparency});
    }
    for (std::int32_t i = 0; i < std::ssize(surfaces); ++i) {
      if (coverage.selection == nullptr || coverage.selection->IsSelected(i)) surfaces[i] = surface;
    }
  }
  return surfaces;
}

std::vector<MappedPicture> RenderScene::ReadPictures(const ShownMesh& shown) {
  std::vector<MappedPicture> pictures;
  std::vector<const BaseObject*> cameras;
  // Backwards: of several tags with one camera, the one nearest to the mesh counts.
  for (const TextureTag* layer : shown.layers | std::views::reverse) {
    const BaseContainer& data = layer->Data();
    const BaseMaterial* material = layer->GetMaterial();
    const auto* camera = static_cast<const BaseObject*>(
        data.GetLink(TEXTURETAG_CAMERA, shown.object->GetDocument(), Ocamera));
    const Coverage coverage = FindCoverage(shown, *layer);
    if (!IsCameraMapped(*layer) || material == nullptr || camera == nullptr || !coverage.any ||
        std::ranges::count(cameras, camera) != 0) {
      continue;
    }
    // Claimed even if the material has no luminance, so such a layer still hides those farther
    // from the mesh that use the same camera.
    cameras.push_back(camera);
    if (const std::optional<Channel>& luminance = SurfaceOf(*material).luminance) {
      pictures.push_back({CameraCone(*camera, data.GetFloat(TEXTURETAG_CAMERA_ASPECT, 1)),
                          *luminance, coverage.selection});
    }
  }
  return pictures;
}

const SurfaceShading& RenderScene::SurfaceOf(const BaseMaterial& material) {
  const auto [found, added] = materials_.try_emplace(&material);
  // Only the first request reads the material; later ones, from whichever mesh, share the entry.
  if (added) found->second = ReadSurface(material, textures_);
  return found->second;
}

}  // namespace host
