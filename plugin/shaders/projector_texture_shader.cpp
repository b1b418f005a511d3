// The Projector DB Texture shader: an image of the catalogue, the casing decal, or a flat colour.
#include <memory>
#include <string_view>
#include <utility>

#include "engine/catalogue/textures.h"
#include "engine/geometry/casing_decal.h"
#include "engine/pictures/srgb_texture.h"
#include "host/plugins/shader_data.h"
#include "plugin/base/bitmap_pixels.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/host_colours.h"
#include "plugin/shaders/shader_registration.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

constexpr std::int32_t kDecalSize = 2048;
constexpr Rgb kInitialColour = {0.5, 0.5, 0.5};

// Reads only the casing parameters, so InitRender and RenderProjectorTextureToBuffer get the same
// decal from the same container. The grey image is spread over three channels to match the buffers
// of LoadCatalogueTexture.
PixelBuffer RenderCasingDecal(const host::BaseContainer& data) {
  const ProceduralBody body = {.width = Get(data, DBTEXTURE_CASING_WIDTH),
                               .height = Get(data, DBTEXTURE_CASING_HEIGHT),
                               .depth = Get(data, DBTEXTURE_CASING_DEPTH),
                               .offsetX = Get(data, DBTEXTURE_CASING_LENS_X),
                               .offsetY = Get(data, DBTEXTURE_CASING_LENS_Y)};
  const GreyImage decal = RenderBodyDecal(body, kDecalSize, !Get(data, DBTEXTURE_CASING_UNBRANDED),
                                          Get(data, DBTEXTURE_CASING_LENS_DIAMETER));
  return GreyToColourBuffer(decal, 3, /*flip=*/false);
}

// Empty when there is no catalogue, no such row, or no readable image in it.
PixelBuffer LoadCatalogueTexture(std::int32_t id) {
  // An id of 0 or less means no texture and skips the catalogue. The shared pointer keeps this
  // catalogue alive until the read is done, even if another one replaces it meanwhile.
  const auto database = id > 0 ? GetProjectorDatabase() : nullptr;
  TextureBlob blob;
  // The order matters: ReadTexture has to fill the blob before its size is tested.
  if (database == nullptr || !database->ReadTexture(id, blob) || blob.FileData.empty()) return {};
  const std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::LoadFromMemory(
      {reinterpret_cast<const char*>(blob.FileData.data()), blob.FileData.size()});
  if (bitmap == nullptr) return {};
  return {bitmap->GetWidth(), bitmap->GetHeight(), 3, BitmapRgbBytes(*bitmap)};
}

// InitRender settles the texture, the flat colour and the tint; Output only reads them for each
// sample, and FreeRender drops the texture. Parameter changes therefore show only after the next
// InitRender.
class ProjectorTextureShader final : public host::ShaderData {
 public:
  bool Init(host::BaseList2D& node) override {
    host::BaseContainer* data = node.GetDataInstance();
    if (data == nullptr) return false;
    Set(*data, DBTEXTURE_ID, DBTEXTURE_ID.fallback);
    // A new shader starts mid-grey, unlike the parameter's own fallback, which is black. The
    // casing width is not set here, and its fallback of 0 selects the catalogue's texture.
    Set(*data, DBTEXTURE_COLOUR, ToHostColour(kInitialColour));
    Set(*data, DBTEXTURE_TINT, DBTEXTURE_TINT.fallback);
    return true;
  }

  host::InitRenderResult InitRender(host::BaseShader& shader,
                                    const host::InitRenderStruct&) override {
    const host::BaseContainer* data = shader.GetDataInstance();
    if (data == nullptr) return host::InitRenderResult::kFailed;
    const host::Vector colour = Get(*data, DBTEXTURE_COLOUR);
    // Converted once here rather than for each sample; an sRGB value of 0.5 becomes about 0.214.
    // The tint below is linear already and is taken as it is.
    flat_colour_ = {SrgbToLinear(colour.x), SrgbToLinear(colour.y), SrgbToLinear(colour.z)};
    tint_ = ToRgb(Get(*data, DBTEXTURE_TINT));
    const bool casing = Get(*data, DBTEXTURE_CASING_WIDTH) > 0;
    // An image that can't be loaded is no failure: the buffer is empty, Output falls back to the
    // flat colour, and the result is still kOk.
    Prepare(casing ? RenderCasingDecal(*data) : LoadCatalogueTexture(Get(*data, DBTEXTURE_ID)));
    return host::InitRenderResult::kOk;
  }

  void FreeRender(host::BaseShader&) override { texture_.reset(); }

  host::Vector Output(const host::BaseShader&, const host::ChannelData& sample) const override {
    // The tint applies to both cases: a linear 0.214 with a tint of 0.5 gives 0.107.
    const Rgb colour = texture_ ? texture_->Sample(sample.p.x, sample.p.y) : flat_colour_;
    return {colour.r * tint_.r, colour.g * tint_.g, colour.b * tint_.b};
  }

  std::int32_t GetRenderInfo(const host::BaseShader&) const override { return 0; }

  // An empty buffer leaves the shader without a texture.
  void Prepare(PixelBuffer rgb) {
    // Dropped first, so that an empty buffer can't leave the image of an earlier call in place.
    texture_.reset();
    if (!rgb.pixels.empty()) texture_.emplace(std::move(rgb));
  }

  // Returns the pixels by value, because RenderProjectorTextureToBuffer passes them on after its
  // shader is gone.
  PixelBuffer PreparedPixels() const { return texture_ ? texture_->Pixels() : PixelBuffer(); }

 private:
  std::optional<SrgbTexture> texture_;
  Rgb flat_colour_ = kInitialColour;  // linear
  Rgb tint_ = {1, 1, 1};
};

}  // namespace

// The id and the allocated class belong together: RenderProjectorTextureToBuffer allocates by this
// id and casts to this class.
bool RegisterProjectorTextureShader() {
  return RegisterShaderWithIcon(
      {.id = kProjectorTextureShader,
       .name = "Projector DB Texture",
       .allocate = [] { return std::make_unique<ProjectorTextureShader>(); },
       .description = "Xprojectortexture"},
      CommandIcon::kDatabaseTexture);
}

// Draws the casing decal whatever the casing width is; the texture id, the colour and the tint
// play no part. The temporary shader's own container isn't used, as the values come from
// `parameters`. The result is empty if the shader can't be allocated.
PixelBuffer RenderProjectorTextureToBuffer(const host::BaseContainer& parameters) {
  const host::Owned<host::BaseShader> shader = host::BaseShader::Alloc(kProjectorTextureShader);
  if (shader == nullptr) return {};
  auto& instance = static_cast<ProjectorTextureShader&>(*shader->GetNodeData());
  instance.Prepare(RenderCasingDecal(parameters));
  return instance.PreparedPixels();
}

double SRGBToLinearExact(double x) {
  return SrgbToLinear(x);
}

}  // namespace kavel
