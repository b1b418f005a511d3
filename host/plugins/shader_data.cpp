/*
 * Supplies the defaults for a shader class. One that overrides only Output still gets a texture
 * for the views, because InitGLImage samples Output at the centre of each pixel.
 */
#include "host/plugins/shader_data.h"

#include <algorithm>

#include "host/loop/parallel.h"
#include "host/pictures/srgb.h"

namespace host {

InitRenderResult ShaderData::InitRender(BaseShader&, const InitRenderStruct&) {
  return InitRenderResult::kOk;
}
void ShaderData::FreeRender(BaseShader&) {}
Vector ShaderData::Output(const BaseShader&, const ChannelData&) const {
  return {};
}
std::int32_t ShaderData::GetRenderInfo(const BaseShader&) const {
  return 0;
}

bool ShaderData::InitGLImage(BaseShader& shader, BaseDocument* document, BaseThread* thread,
                             BaseBitmap& bitmap, bool linear_workflow) {
  // If InitRender fails or the thread is asked to stop, the bitmap stays untouched and the result
  // is false, but FreeRender below still runs.
  const bool ready = InitRender(shader, {document, linear_workflow}) == InitRenderResult::kOk &&
                     !AsksToStop(thread);
  if (ready) {
    const ColourCoding& coding = ColourCoding::Get(linear_workflow);
    // For a bitmap of 4 by 2 pixels this is (0.25, 0.5), so pixel (1, 0) is sampled at u = 1.5 *
    // 0.25 = 0.375 and v = 0.25.
    const Vector texel = {1.0 / bitmap.GetWidth(), 1.0 / bitmap.GetHeight(), 0};
    ForEachIndex(bitmap.GetHeight(), [&](int y) {
      for (int x = 0; x < bitmap.GetWidth(); ++x) {
        const ChannelData sample = {.p = Scaled({x + 0.5, y + 0.5, 0}, texel), .d = texel};
        bitmap.SetPixel(x, y, coding.Encode(Output(shader, sample)));
      }
    });
  }
  FreeRender(shader);
  return ready;
}

std::optional<ImageSize> ShaderData::GetGLImageSize(const BaseShader&, BaseDocument*,
                                                    std::int32_t exponent, bool) const {
  // The clamp keeps the shift valid and the edge between 1 and 8192 pixels: 10 gives 1024, 20
  // gives 8192.
  const int edge = 1 << std::clamp(exponent, 0, 13);
  return ImageSize{edge, edge};
}

}  // namespace host
