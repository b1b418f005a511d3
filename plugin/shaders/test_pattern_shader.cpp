// The Test Pattern shader: the numbered test card in a material.
#include <algorithm>
#include <memory>

#include "engine/card/card_sampler.h"
#include "engine/card/card_shading.h"
#include "host/plugins/shader_data.h"
#include "host/system/system.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/host_values.h"
#include "plugin/shaders/card_container.h"
#include "plugin/shaders/shader_registration.h"
#include "plugin/shaders/shaders.h"
#include "plugin/shaders/test_card.h"

namespace kavel {
namespace {

// The material's preview size is the exponent of the texture's edge, or this code.
constexpr Param<std::int32_t> PREVIEW_SIZE{host::MATERIAL_PREVIEW_SIZE, 0};
constexpr std::int32_t kPreviewUnscaled = 1;
// An edge of 64 pixels. The codes below it are not taken as exponents, which keeps them apart from
// kPreviewUnscaled.
constexpr std::int32_t kSmallestPreviewExponent = 6;
// An edge of 16384 pixels.
constexpr std::int32_t kLargestExponent = 14;
// The edge for an exponent outside 1 to 14.
constexpr std::int32_t kFallbackEdge = 4096;

// Collects what the footprint estimate needs from a render hit. Nullopt when the host gives no ray
// start or pixel size, or when the polygon or one of its corners lies outside the arrays.
std::optional<CardSurfaceHit> SurfaceHitOf(const host::VolumeData& volume) {
  if (!volume.ray_start || !volume.pixel_size) return std::nullopt;
  if (volume.polygon < 0 || volume.polygon >= std::ssize(volume.polygons)) return std::nullopt;
  const host::CPolygon& polygon = volume.polygons[volume.polygon];
  // Only the corners a, b and d are read, so c is not checked. Given a braced list, std::minmax
  // returns copies, which makes the binding outlive the list.
  const auto [lowest, highest] = std::minmax({polygon.a, polygon.b, polygon.d});
  if (lowest < 0 || highest >= std::ssize(volume.points)) return std::nullopt;
  return CardSurfaceHit{.ray_start = ToVector3D(*volume.ray_start),
                        .point = ToVector3D(volume.hit),
                        .a = ToVector3D(volume.points[polygon.a]),
                        .b = ToVector3D(volume.points[polygon.b]),
                        .d = ToVector3D(volume.points[polygon.d]),
                        .pixel_size = *volume.pixel_size};
}

// Chooses between two ways of shading: without volume data the sample comes from a view, with it
// from a render. In a render, the footprint is estimated from the hit geometry only if the host
// left the UV derivative at exactly zero. If that geometry is incomplete too, the card is shaded
// without a footprint.
Rgb ShadeCard(const BuiltTestCard& card, const host::ChannelData& sample) {
  const CardUv uv = {{sample.p.x, sample.p.y}, {sample.d.x, sample.d.y}};
  if (sample.vd == nullptr) return ShadeCardInViewport(card, uv);
  const auto hit = uv.derivative == Point2() ? SurfaceHitOf(*sample.vd) : std::nullopt;
  return ShadeCardInRender(card, uv,
                           hit ? EstimateCardFootprint(card.layout, uv.point, *hit) : std::nullopt);
}

// One object per shader. InitRender builds the card, Output samples it and FreeRender drops its
// heavy parts, so Output relies on InitRender having succeeded before. The texture for views takes
// another path: InitGLImage builds a temporary card and leaves the member alone.
class TestPatternShader final : public host::ShaderData {
 public:
  bool Init(host::BaseList2D& node) override {
    host::BaseContainer* data = node.GetDataInstance();
    if (data == nullptr) return false;
    // Writes the default settings first and then empties the name of each image file.
    StoreTestCardSettings({}, *data);
    for (const CardImageParams& image : CARD_IMAGES) Set(*data, image.file, {});
    return true;
  }

  host::InitRenderResult InitRender(host::BaseShader& shader,
                                    const host::InitRenderStruct& init) override {
    const host::BaseContainer* data = shader.GetDataInstance();
    if (data == nullptr) return host::InitRenderResult::kFailed;
    // Replaces the whole card, so nothing of the previous render remains. Building here keeps
    // Output free of writes, which matters because several threads may call it at once.
    card_ = BuildTestCard(*data, init.document, init.linear_workflow);
    return host::InitRenderResult::kOk;
  }

  void FreeRender(host::BaseShader&) override {
    // Releases the texts and images that this card holds; the rest of it, such as the layout,
    // stays until the next InitRender.
    card_.texts.clear();
    card_.images.clear();
  }

  host::Vector Output(const host::BaseShader&, const host::ChannelData& sample) const override {
    return ToHostColour(ShadeCard(card_, sample));
  }

  std::int32_t GetRenderInfo(const host::BaseShader&) const override { return 0; }

  bool InitGLImage(host::BaseShader& shader, host::BaseDocument* document, host::BaseThread* thread,
                   host::BaseBitmap& bitmap, bool linear_workflow) override {
    const host::BaseContainer* data = shader.GetDataInstance();
    if (data == nullptr) return false;
    // The linear workflow flag acts twice: it makes the build load linear images, and it has the
    // finished pixels encoded as sRGB. Changing one use without the other would shift the colours
    // in views.
    const CardRenderRequest request = {.width = bitmap.GetWidth(),
                                       .height = bitmap.GetHeight(),
                                       .viewportMode = true,
                                       .encodeSrgb = linear_workflow};
    return RenderCardToBitmap(BuildTestCard(*data, document, linear_workflow), bitmap, request,
                              thread);
  }

  // The preview size of the material, if there is one, overrides what the caller asks for. A code
  // of 10 gives a longer side of 1024 pixels whatever `exponent` says, 1 switches scaling off, and
  // other codes outside 6 to 14 leave the caller's values as they are.
  std::optional<host::ImageSize> GetGLImageSize(const host::BaseShader& shader, host::BaseDocument*,
                                                std::int32_t exponent,
                                                bool no_scale) const override {
    if (const host::BaseMaterial* material = shader.GetMaterial()) {
      const std::int32_t chosen = Get(material->Data(), PREVIEW_SIZE);
      if (chosen >= kSmallestPreviewExponent && chosen <= kLargestExponent) exponent = chosen;
      if (chosen == kPreviewUnscaled) no_scale = true;
    }
    // Also keeps the shift below within range: exponent 14 gives 16384, while 0 or 15 falls back
    // to 4096.
    const bool usable = exponent >= 1 && exponent <= kLargestExponent;
    const host::BaseContainer* data = shader.GetDataInstance();
    // A shader without a container gets the size of a card with default settings.
    const CardSize card = CardSizeOf(data ? LoadTestCardSettings(*data) : TestCardSettings());
    const CardSize size = FitCardImageSize(card, usable ? 1 << exponent : kFallbackEdge, no_scale);
    return host::ImageSize{size.width, size.height};
  }

  bool CopyTo(host::NodeData& destination, const host::BaseList2D&,
              host::BaseList2D&) const override {
    // Only the given settings are carried over. The built card is not, since InitRender makes it
    // anew. The cast requires the destination to be of this class too.
    static_cast<TestPatternShader&>(destination).given_ = given_;
    return true;
  }

  host::BaseContainer& GivenSettings() { return given_; }

 private:
  host::BaseContainer given_;
  // What render threads sample. Everything else builds a card of its own, since it may run during a
  // render.
  BuiltTestCard card_;
};

// The type test is what makes it valid to treat the node data as a TestPatternShader, and the
// other tests allow the callers to use the container and node data without checking again.
bool IsUsableTestPattern(const host::BaseShader* shader) {
  return shader != nullptr && shader->GetType() == kTestPatternShader &&
         shader->GetNodeData() != nullptr && shader->GetDataInstance() != nullptr;
}

// The shader must have passed IsUsableTestPattern.
BuiltTestCard BuildLinearCard(const host::BaseShader& shader) {
  return BuildTestCard(shader.Data(), shader.GetDocument(), /*linear_images=*/true);
}

// Converts a point in card units to the UV sample that a view would send: a point at half the
// card's width gets u = 0.5, and the footprint is divided by the same sizes. No volume data is
// set, so ShadeCard takes its viewport path.
host::ChannelData ViewportSampleAt(const CardLayout& layout, const CardPoint& at) {
  return {.p = {at.x / layout.width, at.y / layout.height, 0},
          .d = {at.footprint / layout.width, at.footprint / layout.height, 0}};
}

}  // namespace

bool RegisterTestPatternShader() {
  host::ConsolePrint("KavelEngine: Test Pattern shader build 2026-09-17 (issue #68 numbered card)");
  return RegisterShaderWithIcon({.id = kTestPatternShader,
                                 .name = "Test Pattern",
                                 .allocate = [] { return std::make_unique<TestPatternShader>(); },
                                 .description = "Xtestpattern"},
                                CommandIcon::kTestPattern);
}

// Nothing is checked here: with a shader of another type the cast would be undefined behaviour.
// The reference points into the shader's node data and must not be kept longer than the shader.
host::BaseContainer& GivenCardSettings(host::BaseShader& card) {
  return static_cast<TestPatternShader*>(card.GetNodeData())->GivenSettings();
}

bool RenderTestPattern(const host::BaseShader* shader, host::BaseBitmap* bitmap,
                       const CardWindow& window) {
  if (!IsUsableTestPattern(shader) || bitmap == nullptr) return false;
  const CardRenderRequest request = {.width = bitmap->GetWidth(),
                                     .height = bitmap->GetHeight(),
                                     .encodeSrgb = true,
                                     .window = window};
  // With no thread to ask, the rows go straight into the caller's bitmap, without a scratch copy.
  return RenderCardToBitmap(BuildLinearCard(*shader), *bitmap, request, nullptr);
}

bool TestPatternGLImage(host::BaseShader* shader, host::BaseBitmap* bitmap, bool linear_workflow) {
  if (!IsUsableTestPattern(shader) || bitmap == nullptr) return false;
  // Goes through the same method that the host calls, so the caller gets the very picture that
  // views show.
  return host::ShaderDataOf(*shader)->InitGLImage(*shader, shader->GetDocument(), nullptr, *bitmap,
                                                  linear_workflow);
}

std::optional<CardSize> TestPatternGLImageSize(const host::BaseShader* shader,
                                               std::int32_t exponent, bool no_scale) {
  if (!IsUsableTestPattern(shader)) return std::nullopt;
  // The material's preview size applies here as well, so the result may differ from the exponent
  // passed in.
  const std::optional<host::ImageSize> size = host::ShaderDataOf(*shader)->GetGLImageSize(
      *shader, shader->GetDocument(), exponent, no_scale);
  if (!size) return std::nullopt;
  return CardSize{size->width, size->height};
}

std::optional<CardLayout> ReadTestCardLayout(const host::BaseShader* shader) {
  if (!IsUsableTestPattern(shader)) return std::nullopt;
  // Computed from the settings alone; no card is built and no image is loaded.
  return ComputeCardLayout(LoadTestCardSettings(shader->Data()));
}

std::optional<TestCardSettings> ReadTestCardSettings(const host::BaseShader* shader) {
  if (shader == nullptr || shader->GetDataInstance() == nullptr) return std::nullopt;
  return LoadTestCardSettings(shader->Data());
}

std::optional<std::vector<Rgb>> SampleTestPatternAt(const host::BaseShader* shader,
                                                    std::span<const CardPoint> points,
                                                    bool through_output) {
  if (!IsUsableTestPattern(shader)) return std::nullopt;
  // One card serves all points, so they all see the same settings and images. Colour i of the
  // result belongs to point i.
  const BuiltTestCard card = BuildLinearCard(*shader);
  std::vector<Rgb> colours;
  colours.reserve(points.size());
  for (const CardPoint& at : points) {
    // The direct way samples the card in its own units with supersampling. The other way converts
    // to UV and shades as Output does for a view, so comparing the two shows what that path
    // changes.
    colours.push_back(through_output ? ShadeCard(card, ViewportSampleAt(card.layout, at))
                                     : SampleCardSupersampled(card, at));
  }
  return colours;
}

}  // namespace kavel
