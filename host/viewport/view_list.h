// The ordered list of a document's views, one of them active. Main thread.
#pragma once

#include <memory>
#include <vector>

#include "host/viewport/view.h"

namespace host {

class ViewList {
 public:
  // Starts with one view, unless allocation fails.
  explicit ViewList(BaseDocument& document) : document_(document) { Add(); }

  std::int32_t GetCount() const { return static_cast<std::int32_t>(views_.size()); }
  // Returns null if the index is out of range.
  BaseDraw* Get(std::int32_t index) const {
    return index >= 0 && index < GetCount() ? views_[index].get() : nullptr;
  }
  // Null when there is no view at all.
  BaseDraw* GetActive() const { return active_; }
  void SetActive(BaseDraw* view);

  // Appends a view and makes it active. Returns null if allocation fails.
  BaseDraw* Add();
  void Remove(BaseDraw* view);

  // Replaces the views with copies of those in `source`. Returns false if one cannot be allocated.
  bool CopyFrom(const ViewList& source);

  // Saved with the document. Links are unresolved after reading.
  bool Write(HyperFile& file) const;
  bool Read(HyperFile& file);

 private:
  void Clear();

  BaseDocument& document_;
  std::vector<Owned<BaseDraw>> views_;
  BaseDraw* active_ = nullptr;
};

}  // namespace host
