// The views of a document.
#include <algorithm>

#include "host/scene/document.h"
#include "host/viewport/view.h"

namespace host {

BaseDraw* BaseDocument::GetBaseDraw(std::int32_t index) const {
  return index >= 0 && index < GetBaseDrawCount() ? views_[index].get() : nullptr;
}

BaseDraw* BaseDocument::AddBaseDraw() {
  Owned<BaseDraw> view = BaseDraw::Alloc(*this);
  if (view == nullptr) return nullptr;
  return active_view_ = views_.emplace_back(std::move(view)).get();
}

void BaseDocument::SetActiveBaseDraw(BaseDraw* view) {
  // Only pointers are compared, so null or another document's view leaves the active one
  // unchanged.
  const auto is_view = [view](const Owned<BaseDraw>& each) { return each.get() == view; };
  if (std::ranges::any_of(views_, is_view)) active_view_ = view;
}

void BaseDocument::RemoveBaseDraw(BaseDraw* view) {
  std::erase_if(views_, [view](const Owned<BaseDraw>& each) { return each.get() == view; });
  // `view` may be destroyed by now; only its address is used. The last remaining view takes over.
  if (view == active_view_) active_view_ = views_.empty() ? nullptr : views_.back().get();
}

bool BaseDocument::CopyViews(const BaseDocument& source) {
  views_.clear();
  active_view_ = nullptr;
  for (const Owned<BaseDraw>& view : source.views_) {
    // AddBaseDraw makes each copy active, so the earlier choice is put back unless the original
    // was active. With the second of three active, the choice goes null, second, second.
    BaseDraw* const active = active_view_;
    BaseDraw* copy = AddBaseDraw();
    if (copy == nullptr) return false;
    copy->CopyState(*view);
    if (view.get() != source.active_view_) active_view_ = active;
  }
  return true;
}

}  // namespace host
