/*
 * Lists the node types that the host registers itself, with the parameters that new nodes start
 * with, and builds the mesh for the cube. The cache builder calls BuildHostObject for generators
 * without a plugin; the cube is the one type in the table flagged as a generator, so the function
 * needs no choice by type.
 */
#include "host/scene/host_types.h"

#include <algorithm>

#include "host/plugins/object_data.h"
#include "host/scene/material.h"
#include "host/scene/polygon_object.h"
#include "host/scene/render_data.h"

namespace host {
namespace {

// A type without geometry; modules exclude it from scene bounds.
constexpr std::int32_t kWithoutShape = 5136;

BaseContainer CubeDefaults() {
  BaseContainer data;
  data.SetData(CUBE_SIZE, Vector(200));
  return data;
}

// Equal focal length and aperture give a horizontal field of view of 2 * atan(0.5), about 53
// degrees.
BaseContainer CameraDefaults() {
  BaseContainer data;
  data.SetData(CAMERA_FOCUS, 36.0);
  data.SetData(CAMERA_APERTURE, 36.0);
  data.SetData(CAMERA_FILM_OFFSET_X, 0.0);
  data.SetData(CAMERA_FILM_OFFSET_Y, 0.0);
  return data;
}

BaseContainer RenderDefaults() {
  BaseContainer data;
  data.SetData(RDATA_RENDERENGINE, RENDERENGINE_STANDARD);
  data.SetData(RDATA_ANTIALIASING, ANTIALIASING_GEOMETRY);
  data.SetData(RDATA_XRES, 1280);
  data.SetData(RDATA_YRES, 720);
  data.SetData(RDATA_SIZE_PRESET, 1);
  // Matches the resolution above at square pixels, about 1.78. The 1280.0 matters: an integer
  // division would give 1.
  data.SetData(RDATA_FILM_ASPECT, 1280.0 / 720);
  data.SetData(RDATA_PIXEL_ASPECT, 1.0);
  data.SetData(RDATA_FRAME_RANGE, 0);
  for (const std::int32_t id :
       {RDATA_SAVE_ANYTHING, RDATA_SAVE_IMAGE, RDATA_SAVE_ALPHA, RDATA_SAVE_LAYERS}) {
    data.SetData(id, false);
  }
  return data;
}

}  // namespace

std::vector<NodeClass> HostTypes() {
  constexpr NodeKind kObject = NodeKind::kObject;
  constexpr NodeKind kTag = NodeKind::kTag;
  return {
      {kObject, Opolygon, "Polygon"},
      {kObject, Olight, "Light"},
      {kObject, Oredshiftlight, "Redshift Light"},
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
      {NodeKind::kRenderData, Rsettings, "Render Settings", 0, RenderDefaults()},
  };
}

// A box of the cube's size, with its polygons facing outwards.
Owned<BaseObject> BuildHostObject(const BaseObject& cube) {
  // Each side joins the four corners that share one bit of their number: 2, 3, 1, 0 all have bit 2
  // clear and form the side at -Z. The order of the indices decides which way a side faces.
  constexpr CPolygon kSides[] = {{2, 3, 1, 0}, {5, 7, 6, 4}, {1, 5, 4, 0},
                                 {6, 7, 3, 2}, {4, 6, 2, 0}, {3, 7, 5, 1}};
  Owned<PolygonObject> mesh = PolygonObject::Alloc(8, 6);
  if (mesh == nullptr) return nullptr;
  Vector* const points = mesh->GetPointW();
  CPolygon* const polygons = mesh->GetPolygonW();
  if (points == nullptr || polygons == nullptr) return nullptr;
  const Vector half = cube.GetRad();
  for (int corner = 0; corner < 8; ++corner) {
    // Bits 0, 1 and 2 of the corner number choose the sign on X, Y and Z. Corner 5, binary 101,
    // lies at (+, -, +), so a half size of 100 puts it at (100, -100, 100).
    const auto side = [corner](int axis) { return (corner >> axis & 1) != 0 ? 1.0 : -1.0; };
    points[corner] = Scaled(half, {side(0), side(1), side(2)});
  }
  std::ranges::copy(kSides, polygons);
  mesh->SetName(cube.GetName());
  // Sent last, when points and polygons are both complete.
  mesh->Message(MSG_UPDATE);
  return mesh;
}

}  // namespace host
