/*
 * Decides whether a view shows the luma map by checking the active view, its switch, the video
 * post and the gradient in turn. IsLumaMapShownInView combines the other functions and leaves the
 * gradient for last, since that check builds and prepares an object only to test it.
 */
#include "plugin/base/luma_map_switch.h"

#include "host/viewport/view.h"

namespace kavel {

host::BaseVideoPost* FindLumaMapVideoPost(const host::BaseDocument* document) {
  const host::RenderData* settings =
      document != nullptr ? document->GetActiveRenderData() : nullptr;
  // Null passes through each step, so missing settings or a list without a match both end in null.
  host::BaseVideoPost* post = settings != nullptr ? settings->GetFirstVideoPost() : nullptr;
  while (post != nullptr && post->GetType() != kLumaMapVideoPost) post = post->GetNext();
  return post;
}

bool WantsLightMap(const host::BaseDraw& view) {
  host::GeData shown;
  // A view that does not deliver the parameter counts as switched off.
  return view.GetParameter(host::VIEW_LIGHT_MAP, shown) && shown.GetInt32() != 0;
}

std::unique_ptr<host::Gradient> PrepareGradient(const host::GeData& value,
                                                const host::BaseDocument* document) {
  std::unique_ptr<host::Gradient> gradient = host::Gradient::FromData(value);
  if (gradient == nullptr || !gradient->InitRender(document)) return nullptr;
  return gradient;
}

bool IsLumaMapShownInView(const host::BaseDocument* document, const host::BaseDraw* view) {
  if (document == nullptr || view == nullptr || document->GetActiveBaseDraw() != view) return false;
  if (!WantsLightMap(*view)) return false;
  const host::BaseVideoPost* post = FindLumaMapVideoPost(document);
  if (post == nullptr || post->GetBit(host::BIT_VPDISABLED)) return false;
  const host::BaseContainer* data = post->GetDataInstance();
  return data != nullptr && Get(*data, LUMA_OPACITY) > 0 &&
         PrepareGradient(data->GetData(LUMA_GRADIENT), document) != nullptr;
}

}  // namespace kavel
