// The materials that carry the decal of a procedural body.
#include <algorithm>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/geometry/casing_decal.h"
#include "host/loop/events.h"
#include "host/pictures/bitmap.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/materials/material_edits.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// The material stores the exponent and the PNG export uses the size, 2048 pixels; deriving one
// from the other keeps both at the same resolution.
constexpr std::int32_t kDecalExponent = 11;
constexpr std::int32_t kDecalSize = 1 << kDecalExponent;  // pixels
// Absurd sizes print as hundreds of digits.
constexpr std::size_t kLongestSizeText = 111;

// Body and lens sizes come from the parameters, but the lens position comes from the exit frame.
// The colour is not set here and keeps the default of CasingKey.
CasingKey UnbrandedCasing(const CasingParametersCm& casing, const LensExitFrame& exit) {
  return {.width = casing.Body.Width,
          .height = casing.Body.Height,
          .depth = casing.Body.Depth,
          .lens_x = exit.Cx,
          .lens_y = exit.Cy,
          .lens_diameter = casing.Lens.Diameter,
          .branded = false};
}

// The lens diameter has no place in ProceduralBody, so callers convert it separately.
ProceduralBody BodyInMetres(const CasingKey& casing) {
  return {.width = casing.width * kMetresPerHostUnit,
          .height = casing.height * kMetresPerHostUnit,
          .depth = casing.depth * kMetresPerHostUnit,
          .offsetX = casing.lens_x * kMetresPerHostUnit,
          .offsetY = casing.lens_y * kMetresPerHostUnit};
}

// Describes the decal by its measures, in metres, instead of by a texture id. Returns null if the
// shader cannot be allocated.
host::Owned<host::BaseShader> CasingShader(const CasingKey& casing) {
  host::Owned<host::BaseShader> shader = host::BaseShader::Alloc(kProjectorTextureShader);
  if (shader == nullptr) return nullptr;
  const ProceduralBody body = BodyInMetres(casing);
  Set(*shader, DBTEXTURE_CASING_WIDTH, body.width);
  Set(*shader, DBTEXTURE_CASING_HEIGHT, body.height);
  Set(*shader, DBTEXTURE_CASING_DEPTH, body.depth);
  Set(*shader, DBTEXTURE_CASING_LENS_X, body.offsetX);
  Set(*shader, DBTEXTURE_CASING_LENS_Y, body.offsetY);
  Set(*shader, DBTEXTURE_CASING_LENS_DIAMETER, casing.lens_diameter * kMetresPerHostUnit);
  // The parameter is stored the other way round from the key: a branded casing writes false.
  Set(*shader, DBTEXTURE_CASING_UNBRANDED, !casing.branded);
  Set(*shader, DBTEXTURE_TINT, casing.colour);
  Set(*shader, DBTEXTURE_COLOUR, kNoTint);
  return shader;
}

}  // namespace

// The name serves as the lookup key in EnsureCasingMaterial, so whatever should lead to a separate
// material has to appear in it. Sizes are written with one decimal: widths of 30.01 and 30.04 both
// read 30.0 and share the material that was made first, if the rest is equal.
host::String CasingMaterialName(const CasingKey& casing) {
  const auto size = [](double centimetres) { return FixedNumberText(centimetres, 1); };
  std::string label = "Custom Casing " + size(casing.width) + "x" + size(casing.height) + "x" +
                      size(casing.depth) + " lens " + size(casing.lens_diameter) + " at " +
                      size(casing.lens_x) + "," + size(casing.lens_y);
  // Only the sizes are cut. The suffixes are added afterwards, so even an absurdly long name still
  // tells unbranded and coloured casings apart. The minimum matters because resize would otherwise
  // pad a short label with null characters.
  label.resize(std::min(label.size(), kLongestSizeText));
  if (!casing.branded) label += " unbranded";
  return MaterialNameWithColour(label, casing.colour);
}

host::BaseMaterial* EnsureCasingMaterial(host::BaseDocument* document, const CasingKey& casing) {
  if (document == nullptr) return nullptr;
  const host::String name = CasingMaterialName(casing);
  host::BaseMaterial* found = document->SearchMaterial(name);
  // Off the main thread the document may only be searched, so the result is null until a call on
  // the main thread has made the material.
  if (found != nullptr || !host::GeIsMainThread()) return found;

  host::Owned<host::BaseMaterial> material = host::BaseMaterial::Alloc(host::Mmaterial);
  if (material == nullptr) return nullptr;
  material->SetName(name);
  material->SetChannelState(host::CHANNEL_COLOR, true);
  material->SetChannelState(host::CHANNEL_LUMINANCE, true);
  Set(*material, MATERIAL_MARK, MaterialMark::kBody);
  Set(*material, MATERIAL_BODY_SETTING, 1);
  Set(*material, MATERIAL_TEXTURE_EXPONENT, kDecalExponent);
  // Colour and glow each get a shader of their own, since an Owned shader can be handed over only
  // once.
  AttachShader(*material, COLOUR_CHANNEL_SHADER, CasingShader(casing));
  // The glow is set up only if its shader was attached; otherwise the channel keeps its default
  // brightness and colour.
  if (AttachShader(*material, GLOW_SHADER, CasingShader(casing))) {
    NodeEdit glow(*material);
    SetBodyGlow(glow);
  }
  return PublishMaterial(*document, std::move(material));
}

host::String CustomCasingMaterialName(const CasingParametersCm& casing, const LensExitFrame& exit) {
  return CasingMaterialName(UnbrandedCasing(casing, exit));
}

host::BaseMaterial* EnsureCasingMaterialFor(host::BaseDocument* document,
                                            const CasingParametersCm& casing,
                                            const LensExitFrame& exit) {
  return EnsureCasingMaterial(document, UnbrandedCasing(casing, exit));
}

void ApplyCasingMaterial(host::BaseObject* object, host::BaseDocument* document,
                         const CasingParametersCm& casing, const LensExitFrame& exit) {
  if (object == nullptr) return;
  // No material means no document, a failed allocation, or a call off the main thread before the
  // material exists. The object then gets a plain display colour instead of a texture tag.
  if (const host::BaseMaterial* material = EnsureCasingMaterialFor(document, casing, exit)) {
    CreateUvwTextureTag(*object, material);
  } else {
    SetDisplayColour(*object, kNoTint);
  }
}

// Renders the decal directly from the measures, so neither a document nor a material is needed.
// Returns false if the bitmap cannot be allocated or saved.
bool SaveCasingTexturePng(const host::Filename& file, const CasingParametersCm& casing,
                          const LensExitFrame& exit) {
  constexpr std::int32_t kChannels = 3;
  const CasingKey key = UnbrandedCasing(casing, exit);
  const GreyImage decal = RenderBodyDecal(BodyInMetres(key), kDecalSize, key.branded,
                                          key.lens_diameter * kMetresPerHostUnit);
  const PixelBuffer rgb = GreyToColourBuffer(decal, kChannels, /*flip=*/false);
  const auto bitmap = host::BaseBitmap::Alloc(rgb.width, rgb.height);
  if (bitmap == nullptr) return false;

  // The source rows lie back to back with three bytes per pixel: 2048 pixels take 6144 bytes, and
  // row 2 starts at byte 12288. Using size_t keeps the offsets out of int arithmetic.
  const std::size_t row_bytes = std::size_t{kChannels} * rgb.width;
  for (int y = 0; y < rgb.height; ++y) {
    // Rows are copied one at a time because the bitmap hands out its own address for each, which
    // need not follow the previous row directly.
    std::copy_n(&rgb.pixels[y * row_bytes], row_bytes, bitmap->Row(y));
  }
  return bitmap->Save(file, host::ImageFormat::kPng);
}

}  // namespace kavel
