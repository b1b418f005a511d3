// Documents: a scene's objects and materials, its selection, its undo history and its evaluation.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "host/scene/material.h"
#include "host/scene/polygon_object.h"
#include "host/scene/render_data.h"
#include "host/scene/scene_hook.h"

namespace host {

class BaseDraw;
class UndoStack;
class ViewList;

enum class UndoKind : std::int32_t {
  kChange = 40,       // record before the change
  kChangeSmall = 42,  // record before the change
  kNewObject = 44,    // record after the insertion
  kSelection = 48,    // record before the change
};

enum class SelectionMode : std::int32_t { kNew = 0, kAdd = 1 };

enum DocumentParameters : std::int32_t {
  DOCUMENT_LINEAR_WORKFLOW = 2102,    // counts unless colour management is 1
  DOCUMENT_COLOR_MANAGEMENT = 50050,  // 1, as in a new document, implies the linear workflow
};

// The host's own tool, active at first.
inline constexpr std::int32_t kMoveTool = 200000088;

struct Passes {
  bool expressions = true;
  bool caches = true;
  std::int32_t build_flags = 0;
};

class BaseDocument {
 public:
  // Creates a document outside the host's list: it is evaluated only on request and is not active.
  // Returns null if allocation fails.
  static Owned<BaseDocument> Alloc();
  ~BaseDocument();
  BaseDocument(const BaseDocument&) = delete;
  BaseDocument& operator=(const BaseDocument&) = delete;

  BaseObject* GetFirstObject() const { return objects_.First(); }
  // Calls `visit` for every object that is in the document at the start. `visit` may insert and
  // remove objects; those removed before their turn are skipped.
  void VisitObjects(const std::function<void(BaseObject&)>& visit);
  // Inserts the object right after `pred`, or as the first child of `parent`, or else first at the
  // top level, and returns it. With `check_name`, a name that is already in use gets a number.
  BaseObject* InsertObject(Owned<BaseObject> object, BaseObject* parent = nullptr,
                           BaseObject* pred = nullptr, bool check_name = false);
  // Deletes the object undoably: undo puts the same node back in the same place.
  void DeleteObject(BaseObject* object);

  BaseMaterial* GetFirstMaterial() const { return materials_.First(); }
  std::int32_t GetMaterialCount() const;
  // Returns the first material with exactly that name.
  BaseMaterial* SearchMaterial(const String& name) const;
  // Inserts at the head of the list, or right after `pred`.
  BaseMaterial* InsertMaterial(Owned<BaseMaterial> material, BaseMaterial* pred = nullptr);

  // The selected object; null when nothing or several are selected.
  BaseObject* GetActiveObject() const;
  // Every selected object in document order.
  std::vector<BaseObject*> GetActiveObjects() const;
  // Null with kNew deselects all.
  void SetActiveObject(BaseObject* object, SelectionMode mode = SelectionMode::kNew);

  // Undo groups nest. The outermost makes one step, even if nothing was recorded in it.
  void StartUndo();
  // Outside a group, the record is a step of its own. Returns false if `node` is null or its state
  // cannot be copied.
  bool AddUndo(UndoKind kind, BaseList2D* node);
  void EndUndo();
  // Undoes the last step. Returns false if there is none, or if a group is open.
  bool DoUndo();
  std::size_t GetUndoSteps() const;
  // Makes one step of all that follow the first `kept`.
  void JoinUndoSteps(std::size_t kept);

  // Evaluates the document synchronously: expressions and generators in priority order.
  void ExecutePasses(const Passes& passes = {});

  // A document has a list of views, one of them active. A new document has one view.
  BaseDraw* GetActiveBaseDraw() const;
  std::int32_t GetBaseDrawCount() const;
  BaseDraw* GetBaseDraw(std::int32_t index) const;
  // For adding and removing views.
  ViewList& Views() const;

  // The view whose camera a render uses.
  BaseDraw* GetRenderBaseDraw() const { return GetActiveBaseDraw(); }

  // A new document has one set of render settings, which is active.
  RenderData* GetFirstRenderData() const { return Settings().list.First(); }
  // First in the list, or right after `pred`.
  RenderData* InsertRenderData(Owned<RenderData> settings, RenderData* pred = nullptr);
  // Null after the active settings were removed.
  RenderData* GetActiveRenderData() const;
  void SetActiveRenderData(const RenderData* settings);

  BaseSceneHook* GetFirstSceneHook() const { return hooks_.First(); }
  BaseSceneHook* FindSceneHook(std::int32_t id) const;

  // A tool id. Neither saved nor copied.
  std::int32_t GetActiveTool() const { return active_tool_; }
  void SetActiveTool(std::int32_t id) { active_tool_ = id; }

  // Whether shading works on linear values and pictures are encoded as sRGB.
  bool IsLinearWorkflow() const;

  BaseContainer& Data() { return data_; }
  std::uint32_t GetHDirty(std::int32_t mask) const { return counts_.Sum(mask); }
  // Marks the document as having unsaved changes.
  void SetChanged() { changed_ = true; }
  bool IsChanged() const { return changed_; }

  // The file it was loaded from or saved to; empty while it has none.
  const Filename& GetFile() const { return file_; }

  // Copies everything except caches and undo history; links point into the copy. Returns null on
  // failure.
  Owned<BaseDocument> GetClone() const;

 private:
  friend class BaseObject;
  friend class BaseMaterial;
  friend class DocumentFile;
  BaseDocument();

  struct RenderSettings {
    NodeList<RenderData> list;
    BaseLink active;
  };
  RenderSettings& Settings() const;
  // Without even the default ones, for a document that is about to get another's.
  void ClearRenderData() { render_settings_ = std::make_unique<RenderSettings>(); }

  // Replaces the hook of the same type.
  void PlaceSceneHook(Owned<BaseSceneHook> hook);
  UndoStack& Undo();
  void Count(std::int32_t hierarchical);
  // Enforces ForbidChangesOffMain; called before every insertion and removal.
  static void CheckThread();

  NodeList<BaseObject> objects_;
  NodeList<BaseMaterial> materials_;
  mutable std::unique_ptr<RenderSettings> render_settings_;  // created on first use
  NodeList<BaseSceneHook> hooks_;
  mutable std::unique_ptr<ViewList> views_;  // created on first use
  BaseContainer data_;
  Filename file_;
  bool changed_ = false;
  std::int32_t active_tool_ = kMoveTool;
  ChangeCounts counts_;
  std::unique_ptr<UndoStack> undo_;  // created with the first group or record
  LiveCount live_{"BaseDocument"};
};

// The host's list of open documents. Main thread, except for GetActiveDocument.
BaseDocument* InsertDocument(Owned<BaseDocument> document);
// Ignores null and documents that are not in the list.
void SetActiveDocument(BaseDocument* document);
BaseDocument* GetActiveDocument();
// Removes and frees the document. The last one in the list becomes active.
void CloseDocument(BaseDocument* document);
void CloseAllDocuments();
// Compares addresses only, so the pointer may dangle.
bool IsOpenDocument(const BaseDocument* document);

// For tests: while this is on, inserting or removing an object, material or shader of a document on
// any thread but the main one aborts the run.
void ForbidChangesOffMain(bool on);

// Null when the file cannot be read.
Owned<BaseDocument> LoadDocument(const Filename& file);
// Returns false if anything cannot be written; an existing file is then left unchanged.
bool SaveDocument(BaseDocument& document, const Filename& file);

}  // namespace host
