// The way back from every change of a document, step by step. Each step is a row of records, taken
// back last first.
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

  bool Record(UndoKind kind, BaseList2D& node);
  // Takes the object out of the document and keeps it for the way back.
  void RecordDeletion(BaseDocument& document, BaseObject& object);

  // The last step becomes undone and is forgotten.
  void TakeBack();

 private:
  using Undo = std::function<void()>;
  void Add(Undo undo);

  std::vector<std::vector<Undo>> steps_;
  int depth_ = 0;
};

}  // namespace host
