// A material, reduced to what shading needs.
#pragma once

#include <optional>

#include "host/render/texture_source.h"

namespace host {

// One channel of a material: `base`, plus `gain` times the texture.
struct Channel {
  Vector base;
  Vector gain;
  const Texture* texture = nullptr;

  // `locate` returns the ChannelData; it is called only when there is a texture.
  template <class Locate>
  Vector At(const Locate& locate) const {
    return texture == nullptr ? base : base + Scaled(gain, texture->Sample(locate()));
  }
};

struct SurfaceShading {
  Channel colour;
  std::optional<Channel> luminance;
  std::optional<Channel> transparency;
};

// Without its colour channel a material is black, or has the colour of its transparency.
SurfaceShading ReadSurface(const BaseMaterial& material, TextureSource& textures);

}  // namespace host
