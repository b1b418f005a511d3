/*
 * Carries out the edits that a user makes to the objects of a document. The edits of objects and
 * parameters hold a Step, so their undo records gather until the function returns and the change
 * event comes last. Pasting and duplicating insert their trees first and then pass them to Arrive,
 * which selects, records and notifies them. Copying, duplicating and deleting start from
 * SelectedTrees, so that a selected object below another selected one is not handled a second
 * time.
 */
#include "host/driver/edits.h"

#include "host/loop/events.h"

namespace host {
namespace {

// Groups an edit's undo records into one step and raises a change event at its end.
class Step {
 public:
  explicit Step(BaseDocument& document) : document_(document) { document_.StartUndo(); }
  // Runs on each way out of an edit, early returns included.
  ~Step() {
    document_.EndUndo();
    EventAdd();
  }
  Step(const Step&) = delete;
  Step& operator=(const Step&) = delete;

 private:
  BaseDocument& document_;
};

// Records the selection for undo, before an edit that changes it.
void KeepSelection(BaseDocument& document) {
  for (BaseObject* selected : document.GetActiveObjects()) {
    document.AddUndo(UndoKind::kSelection, selected);
  }
}

// Selects only the new objects, records them for undo, and sends the arrival message to each and to
// its descendants.
void Arrive(BaseDocument& document, const std::vector<BaseObject*>& trees) {
  // With nothing new, the old selection stays.
  if (trees.empty()) return;
  // Cleared first, because kAdd below only adds to what is selected.
  document.SetActiveObject(nullptr);
  std::vector<BaseLink> arrived;
  for (BaseObject* tree : trees) {
    document.SetActiveObject(tree, SelectionMode::kAdd);
    document.AddUndo(UndoKind::kNewObject, tree);
    for (BaseObject* each = tree; each != nullptr; each = NextInWalk(each, tree)) {
      // Links are gathered before the first message goes out: a handler may change the trees or
      // delete objects, which would break a walk in progress or leave a plain pointer dangling.
      arrived.emplace_back(each);
    }
  }
  for (const BaseLink& link : arrived) {
    auto* object = static_cast<BaseObject*>(link.GetLink(&document));
    DocumentInfo info = {DOCUMENT_INFO_ARRIVED, &document, object};
    if (object != nullptr) object->Message(MSG_DOCUMENT_INFO, &info);
  }
}

}  // namespace

BaseObject* CreateObject(BaseDocument& document, std::int32_t type) {
  // Allocated before the step opens, so a failure leaves no undo step and raises no event.
  Owned<BaseObject> made = BaseObject::Alloc(type);
  if (made == nullptr) return nullptr;
  const Step step(document);
  KeepSelection(document);
  BaseObject* object = document.InsertObject(std::move(made));
  document.AddUndo(UndoKind::kNewObject, object);
  document.SetActiveObject(object);
  object->Message(MSG_CREATED, &document);
  return object;
}

std::vector<BaseObject*> SelectedTrees(const BaseDocument& document) {
  std::vector<BaseObject*> trees = document.GetActiveObjects();
  // Each object climbs from its parent upwards until it meets a selected ancestor or runs out.
  // With A > B > C and A and C selected, C passes B, meets A and is dropped, while A finds no
  // parent and stays.
  std::erase_if(trees, [](const BaseObject* object) {
    do {
      object = object->GetUp();
    } while (object != nullptr && !object->GetBit(BIT_ACTIVE));
    return object != nullptr;
  });
  return trees;
}

CopiedObjects CopySelection(const BaseDocument& document) {
  CopiedObjects copied;
  for (const BaseObject* tree : SelectedTrees(document)) {
    if (Owned<BaseObject> copy = tree->GetClone()) copied.push_back(std::move(copy));
  }
  return copied;
}

void Paste(BaseDocument& document, const CopiedObjects& copied) {
  const Step step(document);
  KeepSelection(document);
  std::vector<BaseObject*> pasted;
  for (const Owned<BaseObject>& tree : copied) {
    BaseObject* last = pasted.empty() ? nullptr : pasted.back();
    // Clones once more, so that the clipboard keeps its own trees. Naming the last pasted tree as
    // predecessor keeps the order: for A and B, A goes in without a predecessor and B after A.
    BaseObject* placed = document.InsertObject(tree->GetClone(), nullptr, last);
    if (placed != nullptr) pasted.push_back(placed);
  }
  Arrive(document, pasted);
}

void DuplicateSelection(BaseDocument& document) {
  const Step step(document);
  KeepSelection(document);
  std::vector<BaseObject*> copies;
  // The list is complete before the first insertion, so the copies are not duplicated in turn.
  for (BaseObject* tree : SelectedTrees(document)) {
    if (BaseObject* copy = tree->InsertAfter(tree->GetClone())) copies.push_back(copy);
  }
  Arrive(document, copies);
}

void DeleteSelection(BaseDocument& document) {
  const Step step(document);
  for (BaseObject* tree : SelectedTrees(document)) document.DeleteObject(tree);
}

bool EditParameter(BaseDocument& document, BaseList2D& node, const DescId& id,
                   const GeData& value) {
  const Step step(document);
  // Recorded before the change, while the node still has its old value.
  document.AddUndo(UndoKind::kChange, &node);
  if (!node.SetParameter(id, value)) return false;
  // The message takes a pointer to non-const data, so it gets a copy of the id.
  DescId edited = id;
  node.Message(MSG_EDITED, &edited);
  return true;
}

void PressButton(BaseList2D& node, DescId id) {
  node.Message(MSG_BUTTON, &id);
  EventAdd();
}

}  // namespace host
