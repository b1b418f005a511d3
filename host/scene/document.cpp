/*
 * Keeps a document's objects, materials, render settings, scene hooks, selection and undo steps.
 * Nodes come in as owned pointers, are placed in a list or under another object, and are then told
 * which document they belong to. Render settings, views and the undo stack are created on first
 * use, so even a const getter may build them. Changes are counted by kind in Count, which can also
 * end the run when the hierarchy is changed off the main thread.
 */
#include "host/scene/document.h"

#include <atomic>

#include "host/loop/events.h"
#include "host/plugins/guard.h"
#include "host/plugins/registry.h"
#include "host/scene/evaluation.h"
#include "host/scene/undo.h"
#include "host/system/faults.h"
#include "host/viewport/view_list.h"

namespace host {
namespace {

// Atomic because CheckThread may read it on any thread. The check is off until
// ForbidChangesOffMain turns it on.
std::atomic<bool> only_main_changes = false;

bool HasObjectNamed(const BaseDocument& document, const String& name) {
  for (BaseObject* object = document.GetFirstObject(); object != nullptr;
       object = NextInWalk(object)) {
    if (object->GetName() == name) return true;
  }
  return false;
}

// Appends ".1", ".2" and so on to a name that is taken.
String FreeName(const BaseDocument& document, const String& name) {
  // The number is added to the full name given, not to the last attempt: with "Cube" and "Cube.1"
  // taken, "Cube" becomes "Cube.2", while "Cube.1" becomes "Cube.1.1".
  String free = name;
  for (int number = 1; HasObjectNamed(document, free); ++number) {
    free = name + "." + String::FromInt(number);
  }
  return free;
}

}  // namespace

Owned<BaseDocument> BaseDocument::Alloc() {
  if (FailsNow(Fault::kAllocation, 0)) return nullptr;
  Owned<BaseDocument> document(new BaseDocument);
  // IsLinearWorkflow looks for this 1, so new documents start out linear.
  document->data_.SetData(DOCUMENT_COLOR_MANAGEMENT, 1);
  for (const NodeClass* hook_class : NodeClassesOf(NodeKind::kSceneHook)) {
    // A hook that cannot be allocated is left out, and the document is still returned.
    // FindSceneHook may therefore return null even for a registered type.
    if (auto hook = BaseSceneHook::Alloc(hook_class->type)) {
      document->PlaceSceneHook(std::move(hook));
    }
  }
  return document;
}

BaseDocument::BaseDocument() = default;

// The hooks go first, while everything that they may refer to is still there.
BaseDocument::~BaseDocument() {
  hooks_.Clear();
}

void ForbidChangesOffMain(bool on) {
  only_main_changes = on;
}

void BaseDocument::CheckThread() {
  if (only_main_changes && !GeIsMainThread()) {
    EndRun("A document's nodes were inserted or removed off the main thread.");
  }
}

void BaseDocument::Count(std::int32_t hierarchical) {
  // Other kinds of change are counted without a check of the thread.
  if ((hierarchical & HDIRTYFLAGS_OBJECT_HIERARCHY) != 0) CheckThread();
  counts_.Add(hierarchical);
}

// Collects links before the first visit, because `visit` may remove objects or change the tree
// under the walk. Each link is resolved just before its turn, so an object that is gone by then is
// skipped. Objects inserted by a visit are not visited.
void BaseDocument::VisitObjects(const std::function<void(BaseObject&)>& visit) {
  std::vector<BaseLink> objects;
  for (BaseObject* each = GetFirstObject(); each != nullptr; each = NextInWalk(each)) {
    objects.emplace_back(each);
  }
  for (const BaseLink& link : objects) {
    if (BaseList2D* object = link.GetLink(this)) visit(static_cast<BaseObject&>(*object));
  }
}

BaseObject* BaseDocument::InsertObject(Owned<BaseObject> object, BaseObject* parent,
                                       BaseObject* pred, bool check_name) {
  if (object == nullptr) return nullptr;
  // Done before the insertion, or the object would find its own name taken. Names of its children
  // are not checked.
  if (check_name) object->SetName(FreeName(*this, object->GetName()));
  // `pred` takes precedence: when it is given, `parent` is ignored.
  if (pred != nullptr) return pred->InsertAfter(std::move(object));
  if (parent != nullptr) return parent->InsertFirst(std::move(object));
  BaseObject* placed = objects_.Insert(std::move(object), nullptr);
  placed->EnterDocument(this);
  placed->CountMove();
  return placed;
}

void BaseDocument::DeleteObject(BaseObject* object) {
  if (object == nullptr || object->GetDocument() != this) return;
  // Nothing here unlinks or frees the object; that is left to the undo stack. Objects of other
  // documents were turned away above.
  Undo().RecordDeletion(*this, *object);
}

std::int32_t BaseDocument::GetMaterialCount() const {
  std::int32_t count = 0;
  for (BaseMaterial* each = GetFirstMaterial(); each != nullptr; each = each->GetNext()) ++count;
  return count;
}

BaseMaterial* BaseDocument::SearchMaterial(const String& name) const {
  BaseMaterial* material = GetFirstMaterial();
  while (material != nullptr && material->GetName() != name) material = material->GetNext();
  return material;
}

BaseMaterial* BaseDocument::InsertMaterial(Owned<BaseMaterial> material, BaseMaterial* pred) {
  if (material == nullptr) return nullptr;
  BaseMaterial* placed = materials_.Insert(std::move(material), pred);
  placed->EnterDocument(this);
  placed->SetDirty(DIRTYFLAGS_DATA);
  return placed;
}

BaseDocument::RenderSettings& BaseDocument::Settings() const {
  if (render_settings_ == nullptr) {
    auto& self = const_cast<BaseDocument&>(*this);
    // Must come first, as it sets `render_settings_`. The two calls on the next line use
    // Settings() themselves and would recurse without end if it were still null.
    self.ClearRenderData();
    self.SetActiveRenderData(self.InsertRenderData(RenderData::Alloc()));
  }
  return *render_settings_;
}

RenderData* BaseDocument::InsertRenderData(Owned<RenderData> settings, RenderData* pred) {
  RenderData* placed = Settings().list.Insert(std::move(settings), pred);
  if (placed != nullptr) placed->EnterDocument(this);
  return placed;
}

RenderData* BaseDocument::GetActiveRenderData() const {
  return static_cast<RenderData*>(Settings().active.GetLink(this));
}

void BaseDocument::SetActiveRenderData(const RenderData* settings) {
  Settings().active.SetLink(settings);
}

BaseSceneHook* BaseDocument::FindSceneHook(std::int32_t id) const {
  BaseSceneHook* hook = GetFirstSceneHook();
  while (hook != nullptr && hook->GetType() != id) hook = hook->GetNext();
  return hook;
}

void BaseDocument::PlaceSceneHook(Owned<BaseSceneHook> hook) {
  // Looked up before the insertion, while a hook of this type can only be the old one. The new
  // hook goes in behind it and the old one is then taken out, so the position is kept: A, B, C
  // becomes A, B, B', C and then A, B', C. `hook` must not be null.
  BaseSceneHook* old = FindSceneHook(hook->GetType());
  hooks_.Insert(std::move(hook), old != nullptr ? old : hooks_.Last())->SetDocument(this);
  if (old != nullptr) hooks_.Take(old);
}

bool BaseDocument::IsLinearWorkflow() const {
  return data_.GetInt32(DOCUMENT_COLOR_MANAGEMENT) == 1 || data_.GetBool(DOCUMENT_LINEAR_WORKFLOW);
}

BaseObject* BaseDocument::GetActiveObject() const {
  BaseObject* selected = nullptr;
  for (BaseObject* object = GetFirstObject(); object != nullptr; object = NextInWalk(object)) {
    if (!object->GetBit(BIT_ACTIVE)) continue;
    // A second selected object makes the answer null, just as if none were selected. Callers that
    // accept several use GetActiveObjects.
    if (selected != nullptr) return nullptr;
    selected = object;
  }
  return selected;
}

std::vector<BaseObject*> BaseDocument::GetActiveObjects() const {
  std::vector<BaseObject*> selected;
  for (BaseObject* object = GetFirstObject(); object != nullptr; object = NextInWalk(object)) {
    if (object->GetBit(BIT_ACTIVE)) selected.push_back(object);
  }
  return selected;
}

void BaseDocument::SetActiveObject(BaseObject* object, SelectionMode mode) {
  if (mode == SelectionMode::kNew) {
    // With a null object this just clears the selection. Modes other than kNew leave the existing
    // selection alone.
    for (BaseObject* selected : GetActiveObjects()) selected->DelBit(BIT_ACTIVE);
  }
  if (object != nullptr) object->SetBit(BIT_ACTIVE);
}

UndoStack& BaseDocument::Undo() {
  if (undo_ == nullptr) undo_ = std::make_unique<UndoStack>();
  return *undo_;
}

void BaseDocument::StartUndo() {
  Undo().Open();
}
void BaseDocument::EndUndo() {
  Undo().Close();
}

bool BaseDocument::AddUndo(UndoKind kind, BaseList2D* node) {
  return node != nullptr && Undo().Record(kind, *node);
}

bool BaseDocument::DoUndo() {
  // Zero steps includes the case where no stack exists yet, so `undo_` can be dereferenced after
  // the first test. While a step is open nothing is undone.
  if (GetUndoSteps() == 0 || undo_->IsOpen()) return false;
  undo_->UndoLastStep();
  EventAdd();
  return true;
}

std::size_t BaseDocument::GetUndoSteps() const {
  // Does not go through Undo(), so that asking for the count creates no stack.
  return undo_ == nullptr ? 0 : undo_->Steps();
}

void BaseDocument::JoinUndoSteps(std::size_t kept) {
  Undo().Join(kept);
}

void BaseDocument::ExecutePasses(const Passes& passes) {
  Evaluate(*this, passes);
}

ViewList& BaseDocument::Views() const {
  // GetClone tests `views_` directly, so cloning a document whose views were never asked for does
  // not create them in the original.
  if (views_ == nullptr) views_ = std::make_unique<ViewList>(const_cast<BaseDocument&>(*this));
  return *views_;
}

BaseDraw* BaseDocument::GetActiveBaseDraw() const {
  return Views().GetActive();
}
std::int32_t BaseDocument::GetBaseDrawCount() const {
  return Views().GetCount();
}
BaseDraw* BaseDocument::GetBaseDraw(std::int32_t index) const {
  return Views().Get(index);
}

}  // namespace host
