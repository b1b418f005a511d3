// A document's undo history. Each step is a list of records, undone in reverse order.
#pragma once

#include <functional>
#include <vector>

#include "host/scene/document.h"

namespace host {

class UndoStack {
 public:
  void Open();
  void Close();
  bool IsOpen() const { return depth_ > 0; }
  std::size_t Steps() const { return steps_.size(); }
  void Join(std::size_t kept);

  bool Record(UndoKind kind, BaseList2D& node);
  // Removes the object from the document and keeps it for undo.
  void RecordDeletion(BaseDocument& document, BaseObject& object);

  // Undoes the last step and discards it.
  void UndoLastStep();

 private:
  using Undo = std::function<void()>;
  void Add(Undo undo);

  std::vector<std::vector<Undo>> steps_;
  int depth_ = 0;
};

}  // namespace host
