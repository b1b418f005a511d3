/*
 * Records changes as closures and runs them backwards to undo a step. Records added between Open
 * and Close share one step; outside such a pair each one forms its own. Nodes are held by link,
 * except for a deleted object, which its record owns until undo puts it back.
 */
#include "host/scene/undo.h"

#include <ranges>

#include "host/scene/node_keeper.h"

namespace host {
namespace {

void SetSelected(BaseList2D& node, bool selected) {
  selected ? node.SetBit(BIT_ACTIVE) : node.DelBit(BIT_ACTIVE);
}

void PutStateBack(const BaseList2D& before, BaseList2D& node) {
  // Copying the state would also bring back the old selection, so the current one is saved and set
  // again; selection has its own kind of record.
  const bool selected = node.GetBit(BIT_ACTIVE);
  NodeKeeper::CopyState(before, node);
  SetSelected(node, selected);
  node.SetDirty(DIRTYFLAGS_DATA | DIRTYFLAGS_MATRIX | DIRTYFLAGS_DESCRIPTION);
}

// Reinserts the object at its old position, or as close to it as the surviving nodes allow.
void PutObjectBack(BaseDocument& document, Owned<BaseObject> object, const BaseLink& parent,
                   const BaseLink& pred) {
  auto* const above = static_cast<BaseObject*>(parent.GetLink(&document));
  auto* const before = static_cast<BaseObject*>(pred.GetLink(&document));
  // The old predecessor counts only if it still has the same parent. If it was freed or moved
  // elsewhere, the object is inserted without one.
  const bool beside = before != nullptr && before->GetUp() == above;
  document.InsertObject(std::move(object), above, beside ? before : nullptr);
}

}  // namespace

void UndoStack::Open() {
  // Only the outermost Open starts a step; nested ones just raise the depth.
  if (depth_++ == 0) steps_.emplace_back();
}

void UndoStack::Close() {
  if (depth_ > 0) --depth_;
}

// Merges all steps after the first `kept` into one: with five steps and `kept` at 2, three remain.
// Each later step is appended to the one before it, so records stay in order and undo still runs
// newest first.
void UndoStack::Join(std::size_t kept) {
  while (steps_.size() > kept + 1) {
    const std::vector<Undo> last = std::move(steps_.back());
    steps_.pop_back();
    steps_.back().insert(steps_.back().end(), last.begin(), last.end());
  }
}

void UndoStack::Add(Undo undo) {
  if (!IsOpen()) steps_.emplace_back();
  steps_.back().push_back(std::move(undo));
}

// Records refer to their nodes by link, so undo skips a node that was freed meanwhile.
bool UndoStack::Record(UndoKind kind, BaseList2D& node) {
  const BaseLink link(&node);
  switch (kind) {
    case UndoKind::kSelection:
      Add([link, selected = node.GetBit(BIT_ACTIVE)] {
        if (BaseList2D* target = link.Target()) SetSelected(*target, selected);
      });
      return true;
    case UndoKind::kNewObject:
      if (!node.IsInstanceOf(Obase)) return false;
      Add([link] {
        // The returned owner is dropped at once, which frees the object.
        if (BaseList2D* target = link.Target()) static_cast<BaseObject*>(target)->Remove();
      });
      return true;
    case UndoKind::kChange:
    case UndoKind::kChangeSmall: {
      // Shared, because Join copies records; the copies then refer to the same saved state.
      const std::shared_ptr<const BaseList2D> before = NodeKeeper::CopyOfState(node);
      if (before == nullptr) return false;
      Add([link, before] {
        if (BaseList2D* target = link.Target()) PutStateBack(*before, *target);
      });
      return true;
    }
  }
  return false;
}

void UndoStack::RecordDeletion(BaseDocument& document, BaseObject& object) {
  // Parent and predecessor must be noted before Remove, which detaches the object from both.
  const BaseLink parent(object.GetUp());
  const BaseLink pred(object.GetPred());
  const auto kept = std::make_shared<Owned<BaseObject>>(object.Remove());
  // Moving the object out empties `kept`, so this record can put it back only once.
  Add([&document, kept, parent, pred] { PutObjectBack(document, std::move(*kept), parent, pred); });
}

// There must be at least one step, since back() needs a non-empty container. The step leaves the
// stack before its records run.
void UndoStack::UndoLastStep() {
  const std::vector<Undo> step = std::move(steps_.back());
  steps_.pop_back();
  for (const Undo& undo : step | std::views::reverse) undo();
}

}  // namespace host
