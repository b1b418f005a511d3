// Light objects, reduced to what shading needs.
#pragma once

#include <optional>
#include <vector>

#include "host/render/picture_cone.h"
#include "host/render/shown_meshes.h"
#include "host/render/texture_source.h"

namespace host {

struct Light {
  Vector position;
  Vector direction;                 // unit length
  Vector colour;                    // times the brightness
  std::optional<PictureCone> cone;  // nullopt for a distant light
  const Texture* gobo = nullptr;    // fills the cone
  bool casts_shadows = false;
  std::vector<bool> excluded;  // for each mesh: neither lit by this light nor in its way
};

// Leaves out the lights that do not shine with that render engine.
std::vector<Light> ReadLights(const ShownScene& scene, std::int32_t engine,
                              TextureSource& textures);

}  // namespace host
