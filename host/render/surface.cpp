/*
 * Reduces the channels of a material to a constant plus a scaled texture each, so that a surface
 * can be shaded without its material parameters. Colours pass through the TextureSource, which
 * converts them for the document's workflow.
 */
#include "host/render/surface.h"

namespace host {
namespace {

constexpr Vector kDefaultColour(0.8);
constexpr Vector kWhite(1);

const Texture* LinkedTexture(const BaseMaterial& material, std::int32_t id,
                             TextureSource& textures) {
  // The cast gives null for an empty link or another kind of object. A shader outside a material
  // is refused too, because ViewTextures reads the preview size from its material.
  auto* shader = dynamic_cast<BaseShader*>(material.Data().GetData(id).GetLink().Target());
  const bool usable = shader != nullptr && shader->GetMaterial() != nullptr;
  return usable ? textures.OfShader(*shader) : nullptr;
}

Channel TextureOrColour(const Texture* texture, const Vector& colour) {
  return texture != nullptr ? Channel{.gain = kWhite, .texture = texture} : Channel{.base = colour};
}

Channel ReadLuminance(const BaseMaterial& material, TextureSource& textures) {
  const BaseContainer& data = material.Data();
  const Vector glow = textures.OfColour(data.GetVector(MATERIAL_LUMINANCE_COLOR, kWhite)) *
                      data.GetFloat(MATERIAL_LUMINANCE_BRIGHTNESS, 1);
  const Texture* texture = LinkedTexture(material, MATERIAL_LUMINANCE_SHADER, textures);
  if (texture == nullptr) return {.base = glow};
  // Outside add mode the glow tints the texture: glow 0.5 and texture 0.4 give 0.2. Added at
  // strength 0.25 they give 0.5 + 0.25 * 0.4 = 0.6.
  if (data.GetInt32(MATERIAL_LUMINANCE_MIX_MODE) != MIXMODE_ADD) return {{}, glow, texture};
  return {glow, Vector(data.GetFloat(MATERIAL_LUMINANCE_MIX_STRENGTH, 1)), texture};
}

}  // namespace

SurfaceShading ReadSurface(const BaseMaterial& material, TextureSource& textures) {
  const auto read = [&](std::int32_t shader, std::int32_t colour, const Vector& fallback) {
    return TextureOrColour(LinkedTexture(material, shader, textures),
                           textures.OfColour(material.Data().GetVector(colour, fallback)));
  };
  SurfaceShading surface;
  if (material.GetChannelState(CHANNEL_LUMINANCE)) {
    surface.luminance = ReadLuminance(material, textures);
  }
  // Set even when its colour is black: shadow rays are filtered by a surface that has a
  // transparency and stopped by one without.
  if (material.GetChannelState(CHANNEL_TRANSPARENCY)) {
    surface.transparency = read(MATERIAL_TRANSPARENCY_SHADER, MATERIAL_TRANSPARENCY_COLOR, kWhite);
  }
  surface.colour = material.GetChannelState(CHANNEL_COLOR)
                       ? read(MATERIAL_COLOR_SHADER, MATERIAL_COLOR_COLOR, kDefaultColour)
                       : surface.transparency.value_or(Channel());
  return surface;
}

}  // namespace host
