// The views of a document in their order, one of them active. Main thread.
#pragma once

#include <memory>
#include <vector>

#include "host/viewport/view.h"

namespace host {

class ViewList {
 public:
  // With one view, unless it cannot be made.
  explicit ViewList(BaseDocument& document) : document_(document) { Add(); }

  std::int32_t GetCount() const { return static_cast<std::int32_t>(views_.size()); }
  // Null for an index that is none.
  BaseDraw* Get(std::int32_t index) const {
    return index >= 0 && index < GetCount() ? views_[index].get() : nullptr;
  }
  // Null when there is no view at all.
  BaseDraw* GetActive() const { return active_; }
  void SetActive(BaseDraw* view);

  // Last, and active. Null when it cannot be made.
  BaseDraw* Add();
  void Remove(BaseDraw* view);

  // Copies of the other document's views in the place of its own. False when one cannot be made.
  bool CopyFrom(const ViewList& source);

  // Saved with the document. Links lead nowhere after the read.
  bool Write(HyperFile& file) const;
  bool Read(HyperFile& file);

 private:
  void Clear();

  BaseDocument& document_;
  std::vector<Owned<BaseDraw>> views_;
  BaseDraw* active_ = nullptr;
};

}  // namespace host
