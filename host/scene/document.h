// Documents: the objects and materials of a scene, what is selected, the way back from every
// change, and the evaluation that keeps caches in step.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "host/scene/material.h"
#include "host/scene/polygon_object.h"

namespace host {

class BaseDraw;
class UndoStack;
class ViewList;

enum class UndoKind : std::int32_t {
  kChange = 40,       // before the change
  kChangeSmall = 42,  // likewise
  kNewObject = 44,    // after the insertion
  kSelection = 48,    // before the change
};

enum class SelectionMode : std::int32_t { kNew = 0, kAdd = 1 };

struct Passes {
  bool expressions = true;
  bool caches = true;
  std::int32_t build_flags = 0;
};

class BaseDocument {
 public:
  // Outside the host's list: evaluated when asked, never active by itself. Null when it cannot be
  // made.
  static Owned<BaseDocument> Alloc();
  ~BaseDocument();
  BaseDocument(const BaseDocument&) = delete;
  BaseDocument& operator=(const BaseDocument&) = delete;

  BaseObject* GetFirstObject() const { return objects_.First(); }
  // Calls `visit` with every object that stands here now. It may insert and remove objects: those
  // that are gone when their turn comes are left out.
  void VisitObjects(const std::function<void(BaseObject&)>& visit);
  // At the top level: the head of the list, or right after `pred`, or under `parent` as its first
  // child. Answers the object. With `check_name` a name that the document has already gets a
  // number.
  BaseObject* InsertObject(Owned<BaseObject> object, BaseObject* parent = nullptr,
                           BaseObject* pred = nullptr, bool check_name = false);
  // As the user deletes it: the step back brings the same node to the same place.
  void DeleteObject(BaseObject* object);

  BaseMaterial* GetFirstMaterial() const { return materials_.First(); }
  std::int32_t GetMaterialCount() const;
  // The first of exactly that name.
  BaseMaterial* SearchMaterial(const String& name) const;
  // First in the list, or right after `pred`.
  BaseMaterial* InsertMaterial(Owned<BaseMaterial> material, BaseMaterial* pred = nullptr);

  // The selected object; null when nothing or several are selected.
  BaseObject* GetActiveObject() const;
  // Every selected object in document order.
  std::vector<BaseObject*> GetActiveObjects() const;
  // Null with kNew deselects all.
  void SetActiveObject(BaseObject* object, SelectionMode mode = SelectionMode::kNew);

  // Groups nest; the outermost makes one step, also when nothing was recorded in it.
  void StartUndo();
  // Outside any group the record is a step of its own. False without a node, or when its state
  // cannot be kept.
  bool AddUndo(UndoKind kind, BaseList2D* node);
  void EndUndo();
  // Takes the last step back. False when there is none, or when a group is open.
  bool DoUndo();
  std::size_t GetUndoSteps() const;

  // One evaluation, finished on return: expressions and generators in the order of their
  // priority.
  void ExecutePasses(const Passes& passes = {});

  // Its views in order, one of them active. A new document has one.
  BaseDraw* GetActiveBaseDraw() const;
  std::int32_t GetBaseDrawCount() const;
  BaseDraw* GetBaseDraw(std::int32_t index) const;
  // To add and remove some.
  ViewList& Views() const;

  BaseContainer& Data() { return data_; }
  std::uint32_t GetHDirty(std::int32_t mask) const { return counts_.Sum(mask); }
  // The host asks to save a changed document.
  void SetChanged() { changed_ = true; }
  bool IsChanged() const { return changed_; }

  // The file it was loaded from or saved to; empty while it has none.
  const Filename& GetFile() const { return file_; }

  // A copy of everything but caches and undo, its links leading inside the copy. May fail.
  Owned<BaseDocument> GetClone() const;

 private:
  friend class BaseObject;
  friend class BaseMaterial;
  friend class DocumentFile;
  BaseDocument();

  UndoStack& Undo();
  void Count(std::int32_t hierarchical);
  // Before anything is inserted or removed.
  static void CheckThread();

  NodeList<BaseObject> objects_;
  NodeList<BaseMaterial> materials_;
  mutable std::unique_ptr<ViewList> views_;  // made when they are first asked for
  BaseContainer data_;
  Filename file_;
  bool changed_ = false;
  ChangeCounts counts_;
  std::unique_ptr<UndoStack> undo_;  // made with the first group or record
  LiveCount live_{"BaseDocument"};
};

// The host's list of open documents. Main thread, but for GetActiveDocument.
BaseDocument* InsertDocument(Owned<BaseDocument> document);
// Null, and a document that is not in the list, change nothing.
void SetActiveDocument(BaseDocument* document);
BaseDocument* GetActiveDocument();
// Removes and frees it. The last in the list becomes active.
void CloseDocument(BaseDocument* document);
void CloseAllDocuments();
// By address alone.
bool IsOpenDocument(const BaseDocument* document);

// For tests: objects, materials and shaders may be inserted into a document and removed from it on
// the main thread alone. While this is on, another thread that tries ends the run.
void ForbidChangesOffMain(bool on);

// Null when the file cannot be read.
Owned<BaseDocument> LoadDocument(const Filename& file);
// False when anything cannot be written; the old file then stays.
bool SaveDocument(BaseDocument& document, const Filename& file);

}  // namespace host
