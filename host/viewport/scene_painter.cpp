#include "host/viewport/scene_painter.h"

#include <algorithm>
#include <map>
#include <optional>

#include "host/viewport/canvas_texture.h"
#include "host/viewport/mesh_normals.h"
#include "host/viewport/shown_meshes.h"

namespace host {
namespace {

// In camera space: over the viewer's left shoulder.
const Vector kToLight = Normalized({-0.35, 0.55, -1});
// Ambient and wrap-around lighting keep the shape of faces that are turned away from the light
// visible.
constexpr double kAmbient = 0.3;
constexpr double kWrap = 0.45;

double LightOn(const Vector& normal) {
  const double facing = (Dot(normal, kToLight) + kWrap) / (1 + kWrap);
  return kAmbient + (1 - kAmbient) * std::max(facing, 0.0);
}

std::vector<Vector> PointsInCamera(std::span<const Vector> points, const Matrix& matrix,
                                   const Projection& projection) {
  std::vector<Vector> seen;
  seen.reserve(points.size());
  for (const Vector& point : points) seen.push_back(projection.WorldToCamera(matrix * point));
  return seen;
}

// Paints one mesh, in camera space.
class MeshPainter {
 public:
  MeshPainter(const ShownMesh& mesh, ViewCanvas& canvas)
      : canvas_(canvas),
        polygons_(mesh.polygons),
        points_(PointsInCamera(mesh.points, mesh.matrix, canvas.GetProjection())),
        normals_(*mesh.object, polygons_, points_) {}

  // `uvw` and `texture` may be null.
  void Fill(std::int32_t polygon, const Vector& colour, const UVWStruct* uvw,
            CanvasTexture* texture) {
    if (!normals_.IsWhole(polygon)) return;
    const CPolygon& p = polygons_[polygon];
    const UVWStruct places = uvw != nullptr ? *uvw : UVWStruct();
    std::array<PaintedCorner, 4> corners = {CornerAt(p.a, places.a), CornerAt(p.b, places.b),
                                            CornerAt(p.c, places.c), CornerAt(p.d, places.d)};
    // Polygons are two-sided; the visible side is lit.
    const Vector to_viewer =
        canvas_.GetProjection().IsParallel() ? Vector(0, 0, -1) : -points_[p.a];
    const double side = Dot(normals_.OfPolygon(polygon), to_viewer) < 0 ? -1 : 1;
    const std::int32_t ids[] = {p.a, p.b, p.c, p.d};
    for (int i = 0; i < 4; ++i) {
      corners[i].colour = colour * LightOn(normals_.AtCorner(polygon, ids[i]) * side);
    }
    canvas_.FillPolygon(std::span(corners).first(p.c == p.d ? 3 : 4), {texture});
  }

 private:
  PaintedCorner CornerAt(std::int32_t point, const Vector& uvw) const {
    return {.point = points_[point], .u = uvw.x, .v = uvw.y};
  }

  ViewCanvas& canvas_;
  std::span<const CPolygon> polygons_;
  std::vector<Vector> points_;
  MeshNormals normals_;
};

class ScenePainter {
 public:
  ScenePainter(const BaseDocument& document, ViewCanvas& canvas)
      : document_(document), canvas_(canvas) {}

  void Paint(const ShownMesh& mesh) {
    MeshPainter painter(mesh, canvas_);
    std::vector<Surface> surfaces = {{mesh.colour}};
    for (const TextureTag* layer : mesh.layers) {
      surfaces.push_back(mesh.own_colour ? surfaces[0] : SurfaceOf(layer->GetMaterial()));
    }
    const auto* coordinates = static_cast<const UVWTag*>(mesh.object->GetTag(Tuvw));
    const std::vector<int> top = FindTopLayers(mesh);
    for (std::size_t i = 0; i < top.size(); ++i) {
      const Surface& surface = surfaces[top[i] + 1];
      const bool mapped = coordinates != nullptr && i < coordinates->Coordinates().size();
      painter.Fill(static_cast<std::int32_t>(i), surface.colour,
                   mapped ? &coordinates->Coordinates()[i] : nullptr,
                   mapped ? surface.texture : nullptr);
    }
  }

 private:
  struct Surface {
    Vector colour = Vector(0.8);
    CanvasTexture* texture = nullptr;
  };

  Surface SurfaceOf(const BaseMaterial* material) {
    if (material == nullptr) return {};
    const BaseList2D* shader = material->Data().GetLink(MATERIAL_COLOR_SHADER, &document_);
    if (shader != nullptr && shader->GetType() == Xbitmap) {
      CanvasTexture* texture = Load(shader->Data().GetFilename(BITMAPSHADER_FILENAME));
      if (texture != nullptr) return {Vector(1), texture};
    }
    return {material->Data().GetVector(MATERIAL_COLOR_COLOR, Surface().colour)};
  }

  // Null when the file cannot be read.
  CanvasTexture* Load(const Filename& file) {
    const auto [found, added] = textures_.try_emplace(file);
    std::optional<CanvasTexture>& texture = found->second;
    if (added) {
      if (const auto bitmap = BaseBitmap::Load(file)) texture.emplace(*bitmap, false);
    }
    return texture.has_value() ? &*texture : nullptr;
  }

  const BaseDocument& document_;
  ViewCanvas& canvas_;
  std::map<Filename, std::optional<CanvasTexture>> textures_;  // cached by file name
};

}  // namespace

void PaintScene(const BaseDocument& document, ViewCanvas& canvas) {
  ScenePainter painter(document, canvas);
  for (const ShownMesh& mesh : CollectShownMeshes(document, Audience::kEditor)) painter.Paint(mesh);
}

}  // namespace host
