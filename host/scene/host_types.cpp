#include "host/scene/host_types.h"

#include "host/plugins/object_data.h"
#include "host/scene/material.h"
#include "host/scene/object.h"

namespace host {
namespace {

// Shows nothing; modules leave it out of a scene's bounds.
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

}  // namespace host
