#include "host/scene/host_types.h"

#include <algorithm>

#include "host/plugins/object_data.h"
#include "host/scene/material.h"
#include "host/scene/polygon_object.h"

namespace host {
namespace {

// A type without geometry; modules exclude it from scene bounds.
constexpr std::int32_t kWithoutShape = 5136;

BaseContainer CubeDefaults() {
  BaseContainer data;
  data.SetData(CUBE_SIZE, Vector(200));
  return data;
}

BaseContainer CameraDefaults() {
  BaseContainer data;
  data.SetData(CAMERA_FOCUS, 36.0);
  data.SetData(CAMERA_APERTURE, 36.0);
  data.SetData(CAMERA_FILM_OFFSET_X, 0.0);
  data.SetData(CAMERA_FILM_OFFSET_Y, 0.0);
  return data;
}

}  // namespace

std::vector<NodeClass> HostTypes() {
  constexpr NodeKind kObject = NodeKind::kObject;
  constexpr NodeKind kTag = NodeKind::kTag;
  return {
      {kObject, Opolygon, "Polygon"},
      {kObject, Olight, "Light"},
      {kObject, Ocamera, "Camera", 0, CameraDefaults()},
      {kObject, Ofloor, "Floor"},
      {kObject, Osky, "Sky"},
      {kObject, Oenvironment, "Environment"},
      {kObject, Oforeground, "Foreground"},
      {kObject, Obackground, "Background"},
      {kObject, kWithoutShape, ""},
      {kObject, Onull, "Null"},
      {kObject, Ocube, "Cube", OBJECT_GENERATOR, CubeDefaults()},
      {kTag, Tphong, "Phong"},
      {kTag, Tdisplay, "Display"},
      {kTag, Ttexture, "Texture"},
      {kTag, Tprotection, "Protection"},
      {kTag, Tcompositing, "Compositing"},
      {kTag, Tuvw, "UVW"},
      {kTag, Tpolygonselection, ""},
      {NodeKind::kMaterial, Mmaterial, "Material"},
      {NodeKind::kShader, Xcolor, "Colour"},
      {NodeKind::kShader, Xbitmap, "Bitmap"},
  };
}

// A box of the cube's size, with its polygons facing outwards.
Owned<BaseObject> BuildHostObject(const BaseObject& cube) {
  constexpr CPolygon kSides[] = {{2, 3, 1, 0}, {5, 7, 6, 4}, {1, 5, 4, 0},
                                 {6, 7, 3, 2}, {4, 6, 2, 0}, {3, 7, 5, 1}};
  Owned<PolygonObject> mesh = PolygonObject::Alloc(8, 6);
  if (mesh == nullptr) return nullptr;
  Vector* const points = mesh->GetPointW();
  CPolygon* const polygons = mesh->GetPolygonW();
  if (points == nullptr || polygons == nullptr) return nullptr;
  const Vector half = cube.GetRad();
  for (int corner = 0; corner < 8; ++corner) {
    const auto side = [corner](int axis) { return (corner >> axis & 1) != 0 ? 1.0 : -1.0; };
    points[corner] = Scaled(half, {side(0), side(1), side(2)});
  }
  std::ranges::copy(kSides, polygons);
  mesh->SetName(cube.GetName());
  mesh->Message(MSG_UPDATE);
  return mesh;
}

}  // namespace host
