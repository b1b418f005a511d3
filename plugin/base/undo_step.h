// The scope of one edit: everything recorded in it is undone together. Main thread.
#pragma once

#include "host/scene/document.h"

namespace kavel {

// Opens the undo step and closes it on every path. Scopes nest; the outermost makes the step.
class UndoStep {
 public:
  explicit UndoStep(host::BaseDocument& document) : document_(document) { document_.StartUndo(); }
  ~UndoStep() { document_.EndUndo(); }
  UndoStep(const UndoStep&) = delete;
  UndoStep& operator=(const UndoStep&) = delete;

  // Call before changing the node.
  void Change(host::BaseList2D& node) { document_.AddUndo(host::UndoKind::kChange, &node); }
  // Call before changing only the node's own parameters.
  void ChangeSmall(host::BaseList2D& node) {
    document_.AddUndo(host::UndoKind::kChangeSmall, &node);
  }
  // Call before selecting or deselecting the node.
  void Select(host::BaseList2D& node) { document_.AddUndo(host::UndoKind::kSelection, &node); }
  // Call after inserting the node.
  void Inserted(host::BaseList2D& node) { document_.AddUndo(host::UndoKind::kNewObject, &node); }

 private:
  host::BaseDocument& document_;
};

}  // namespace kavel
