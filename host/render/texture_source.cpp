/*
 * Hands out one texture per shader or image file and remembers it, failures included. Bitmap
 * shaders go by their file and colour shaders become flat textures; the rest go to the subclass.
 * RenderTextures runs the plugin for each sample, between InitRender and FreeRender, while
 * ViewTextures has it paint an image once and reuses images from the previous picture whose inputs
 * are unchanged.
 */
#include "host/render/texture_source.h"

#include <algorithm>
#include <utility>

#include "host/pictures/image_files.h"
#include "host/plugins/guard.h"
#include "host/system/faults.h"

namespace host {
namespace {

// The edge of a view's shader image is 2^exponent pixels.
constexpr std::int32_t kDefaultExponent = 10;
constexpr std::int32_t kSmallestExponent = 6;
constexpr std::int32_t kLargestExponent = 14;
constexpr std::int32_t kNoScaling = 1;

// Stands in for a plugin shader that fails. Null would not do: the channel would then show its
// plain colour instead.
std::shared_ptr<const Texture> Black() {
  return std::make_shared<FlatTexture>(Vector());
}

class ShaderTexture final : public Texture {
 public:
  // Keeps references only, so the shader and its plugin data must outlive the texture. The
  // shader's class must be loaded, which OfShader checks first.
  explicit ShaderTexture(const BaseShader& shader)
      : shader_(shader),
        plugin_(*ShaderDataOf(shader)),
        zero_derivatives_(FailsNow(Fault::kUvDerivatives)) {}

  Vector Sample(const ChannelData& sample) const override {
    return CallModule("ShaderData::Output", [&] {
      if (!zero_derivatives_) return plugin_.Output(shader_, sample);
      return plugin_.Output(shader_, {.p = sample.p, .n = sample.n, .vd = sample.vd});
    });
  }

 private:
  const BaseShader& shader_;
  const ShaderData& plugin_;
  bool zero_derivatives_;
};

std::optional<ImageSize> AskImageSize(const BaseShader& shader, BaseDocument& document) {
  const std::int32_t setting = shader.GetMaterial()->Data().GetInt32(MATERIAL_PREVIEW_SIZE);
  // Settings outside 6 to 14 fall back to exponent 10: 8 asks for exponent 8, and 1 asks for 10
  // with the no-scaling flag set.
  const bool is_exponent = setting >= kSmallestExponent && setting <= kLargestExponent;
  return CallModule("ShaderData::GetGLImageSize", [&] {
    return ShaderDataOf(shader)->GetGLImageSize(
        shader, &document, is_exponent ? setting : kDefaultExponent, setting == kNoScaling);
  });
}

}  // namespace

const Texture* TextureSource::OfShader(BaseShader& shader) {
  const BaseContainer& data = shader.Data();
  // Keyed by file, so that shaders showing the same image share one texture.
  if (shader.GetType() == Xbitmap) return OfFile(data.GetFilename(BITMAPSHADER_FILENAME));
  // A new entry starts as null and stays so if no branch below fills it, which keeps later calls
  // from trying again.
  const auto [found, added] = by_shader_.try_emplace(&shader);
  if (added && shader.GetType() == Xcolor) {
    found->second =
        std::make_shared<FlatTexture>(OfColour(data.GetVector(COLORSHADER_COLOR, Vector(1))) *
                                      data.GetFloat(COLORSHADER_BRIGHTNESS, 1));
  } else if (added && ShaderDataOf(shader) != nullptr) {
    found->second = OfPluginShader(shader);
  }
  return found->second.get();
}

const Texture* TextureSource::OfFile(const Filename& file) {
  const auto [found, added] = by_file_.try_emplace(file);
  // Only the first request loads the file; a failed load leaves null behind for the later ones.
  if (const auto bitmap = added ? BaseBitmap::Load(file) : nullptr) {
    const ColourCoding& coding = ColourCoding::Get(document_.IsLinearWorkflow());
    found->second = std::make_unique<ImageTexture>(*bitmap, coding);
  }
  return found->second.get();
}

Vector TextureSource::OfColour(const Vector& picked) const {
  return document_.IsLinearWorkflow() ? DecodeSrgb(picked) : picked;
}

RenderTextures::~RenderTextures() {
  for (BaseShader* shader : initialised_) {
    CallModule("ShaderData::FreeRender", [&] { ShaderDataOf(*shader)->FreeRender(*shader); });
  }
}

std::shared_ptr<const Texture> RenderTextures::OfPluginShader(BaseShader& shader) {
  // Recorded before the call, so that FreeRender also follows an InitRender that reports failure.
  initialised_.push_back(&shader);
  const InitRenderResult result = CallModule("ShaderData::InitRender", [&] {
    return ShaderDataOf(shader)->InitRender(shader, {&Document(), Document().IsLinearWorkflow()});
  });
  if (result != InitRenderResult::kOk) return Black();
  return std::make_shared<ShaderTexture>(shader);
}

// Empties `kept` and holds its old images in `earlier_`. Those used again are put back one by one,
// and the others go when this source is destroyed.
ViewTextures::ViewTextures(BaseDocument& document, ShaderImages& kept)
    : TextureSource(document), kept_(kept), earlier_(std::exchange(kept, {})) {}

std::shared_ptr<const Texture> ViewTextures::OfPluginShader(BaseShader& shader) {
  const std::optional<ImageSize> size = AskImageSize(shader, Document());
  if (!size) return Black();
  ShaderImages::Inputs inputs = {BaseLink(&shader), shader.Data(), shader.GetDirty(DIRTYFLAGS_DATA),
                                 *size, Document().IsLinearWorkflow()};
  const auto earlier = std::ranges::find(earlier_.images, inputs, &ShaderImages::Image::inputs);
  std::shared_ptr<const Texture> texture =
      earlier != earlier_.images.end() ? earlier->texture : Paint(shader, inputs);
  // A failure is not added to `kept_`, so the next picture tries again, while this source goes on
  // returning black for the shader.
  if (texture == nullptr) return Black();
  kept_.images.push_back({std::move(inputs), texture});
  return texture;
}

// Null on failure.
std::shared_ptr<const Texture> ViewTextures::Paint(BaseShader& shader,
                                                   const ShaderImages::Inputs& inputs) {
  // Each side is capped separately. Look-ups run from 0 to 1, so the image still covers the same
  // area. The inputs keep the uncapped size, which the next picture's comparison needs.
  const auto bitmap = BaseBitmap::Alloc(std::min(inputs.size.width, kLongestSide),
                                        std::min(inputs.size.height, kLongestSide));
  const bool painted = bitmap != nullptr && CallModule("ShaderData::InitGLImage", [&] {
                         return ShaderDataOf(shader)->InitGLImage(shader, &Document(), nullptr,
                                                                  *bitmap, inputs.linear_workflow);
                       });
  if (!painted) return nullptr;
  // The texture copies the pixels, so the bitmap can be released on return.
  return std::make_shared<ImageTexture>(*bitmap, ColourCoding::Get(inputs.linear_workflow));
}

}  // namespace host
