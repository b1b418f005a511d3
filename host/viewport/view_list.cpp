/*
 * Owns a document's views and keeps the active pointer either null or pointing into the list. Add
 * moves that pointer to each new view, so CopyFrom and Read first build all the views and only
 * then select the right one. Both clear the list beforehand, and a failure partway leaves the
 * views built so far.
 */
#include "host/viewport/view_list.h"

#include <algorithm>

#include "host/scene/node_keeper.h"
#include "host/values/hyper_file.h"

namespace host {

void ViewList::SetActive(BaseDraw* view) {
  const auto is_view = [view](const Owned<BaseDraw>& each) { return each.get() == view; };
  // Null or a view from another list is ignored, and the active view stays.
  if (std::ranges::any_of(views_, is_view)) active_ = view;
}

BaseDraw* ViewList::Add() {
  Owned<BaseDraw> view = BaseDraw::Alloc(document_);
  if (view == nullptr) return nullptr;
  return active_ = views_.emplace_back(std::move(view)).get();
}

void ViewList::Remove(BaseDraw* view) {
  std::erase_if(views_, [view](const Owned<BaseDraw>& each) { return each.get() == view; });
  // The view may be destroyed by now, so only its address is compared. The last view takes over,
  // not a neighbour.
  if (view == active_) active_ = views_.empty() ? nullptr : views_.back().get();
}

void ViewList::Clear() {
  views_.clear();
  active_ = nullptr;
}

bool ViewList::CopyFrom(const ViewList& source) {
  Clear();
  for (const Owned<BaseDraw>& view : source.views_) {
    BaseDraw* copy = Add();
    if (copy == nullptr) return false;
    copy->CopyState(*view);
  }
  const auto active = std::ranges::find(source.views_, source.active_, &Owned<BaseDraw>::get);
  // Copies keep their order, so the index carries over. Without an active view in `source` the
  // index is the count, Get returns null, and the last copy stays active.
  SetActive(Get(static_cast<std::int32_t>(active - source.views_.begin())));
  return true;
}

bool ViewList::Write(HyperFile& file) const {
  if (!file.WriteInt32(GetCount())) return false;
  for (const Owned<BaseDraw>& view : views_) {
    const BaseObject& camera = view->GetEditorCamera();
    // Read expects exactly this order: active flag, view container, camera container, camera
    // matrix.
    if (!file.WriteBool(view.get() == active_) || !file.WriteContainer(view->Data()) ||
        !file.WriteContainer(camera.Data()) || !file.WriteMatrix(camera.GetMl())) {
      return false;
    }
  }
  return true;
}

bool ViewList::Read(HyperFile& file) {
  std::int32_t count = 0;
  // Checked before clearing, so a bad count leaves the existing views in place.
  if (!file.ReadInt32(count) || count < 0) return false;
  Clear();
  BaseDraw* active = nullptr;
  for (std::int32_t i = 0; i < count; ++i) {
    BaseDraw* view = Add();
    bool is_active = false;
    Matrix place;
    if (view == nullptr || !file.ReadBool(is_active) || !file.ReadContainer(view->Data()) ||
        !file.ReadContainer(NodeKeeper::Data(view->GetEditorCamera())) || !file.ReadMatrix(place)) {
      return false;
    }
    view->GetEditorCamera().SetMl(place);
    // Only remembered here, because the next Add would change the active view again. If no view is
    // flagged, the last one read stays active.
    if (is_active) active = view;
  }
  SetActive(active);
  return true;
}

}  // namespace host
