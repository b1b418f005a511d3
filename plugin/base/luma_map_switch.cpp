#include "plugin/base/luma_map_switch.h"

#include "host/viewport/view.h"

namespace kavel {

host::BaseVideoPost* FindLumaMapVideoPost(const host::BaseDocument* document) {
  const host::RenderData* settings =
      document != nullptr ? document->GetActiveRenderData() : nullptr;
  host::BaseVideoPost* post = settings != nullptr ? settings->GetFirstVideoPost() : nullptr;
  while (post != nullptr && post->GetType() != kLumaMapVideoPost) post = post->GetNext();
  return post;
}

bool IsLumaMapShownInView(const host::BaseDocument* document, const host::BaseDraw* view) {
  if (document == nullptr || view == nullptr || document->GetActiveBaseDraw() != view) return false;
  host::GeData shown;
  if (!view->GetParameter(host::VIEW_LIGHT_MAP, shown) || shown.GetInt32() == 0) return false;
  const host::BaseVideoPost* post = FindLumaMapVideoPost(document);
  return post != nullptr && !post->GetBit(host::BIT_VPDISABLED) &&
         post->GetDataInstance() != nullptr && Get(post->Data(), LUMA_OPACITY) > 0;
}

}  // namespace kavel
