/*
 * Implements the objects of the scene tree: their place in it, their tags, transforms, caches and
 * stored state. Insertion sets the parent or generator first, then spreads the document through
 * the subtree, and then counts the move, because counting follows those pointers. Data and matrix
 * changes climb the parents to the document, but stop at the root of a generator's cache. Such a
 * root has no parent; its generator takes that place for transforms.
 */
#include "host/scene/object.h"

#include "host/plugins/guard.h"
#include "host/plugins/object_data.h"
#include "host/scene/document.h"
#include "host/scene/node_keeper.h"
#include "host/scene/polygon_object.h"
#include "host/values/hyper_file.h"

namespace host {

Owned<BaseObject> BaseObject::Alloc(std::int32_t type) {
  // Polygon objects have a class of their own; the general path below would create a plain
  // BaseObject.
  if (type == Opolygon) return PolygonObject::Alloc(0, 0);
  return NodeKeeper::Make<BaseObject>(type);
}

BaseObject::BaseObject(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

BaseObject::~BaseObject() {
  LeaveLinks();
  // Free the descendants iteratively, so that a deep tree cannot overflow the stack.
  for (BaseObject* child = GetDown(); child != nullptr; child = child->GetNext()) {
    // Grandchildren join the end of the list being walked, so the loop reaches them too. With A
    // holding B and B holding C, the list grows from A to A, B, C, and the nodes are then freed
    // one after another.
    children_.AppendAll(child->children_);
  }
}

bool BaseObject::IsInstanceOf(std::int32_t type) const {
  return type == Obase || BaseList2D::IsInstanceOf(type);
}

// Takes ownership of the child and returns null only for a null child. A `pred` that is not a
// child of this object puts the new one at the head.
BaseObject* BaseObject::PlaceChild(Owned<BaseObject> child, BaseObject* pred) {
  BaseObject* placed = children_.Insert(std::move(child), pred);
  if (placed == nullptr) return nullptr;
  placed->up_ = this;
  placed->EnterDocument(GetDocument());
  placed->CountMove();
  return placed;
}

BaseObject* BaseObject::InsertLast(Owned<BaseObject> child) {
  return PlaceChild(std::move(child), GetDownLast());
}

BaseObject* BaseObject::InsertFirst(Owned<BaseObject> child) {
  return PlaceChild(std::move(child), nullptr);
}

BaseObject* BaseObject::InsertAfter(Owned<BaseObject> sibling) {
  // An object outside a list has no siblings. The one passed in is freed on this path, since
  // ownership has already been handed over.
  if (!IsListed() || sibling == nullptr) return nullptr;
  BaseObject* placed = List()->Insert(std::move(sibling), this);
  placed->up_ = up_;
  // Roots in one cache share a generator, so a new sibling of a cache root has to get it too.
  placed->generator_ = generator_;
  placed->EnterDocument(GetDocument());
  placed->CountMove();
  return placed;
}

Owned<BaseObject> BaseObject::Remove() {
  if (!IsListed()) return nullptr;
  // Counted while the parent and document are still known; after the lines below there would be
  // nowhere to count the move.
  CountMove();
  Owned<BaseObject> self = List()->Take(this);
  up_ = generator_ = nullptr;
  EnterDocument(nullptr);
  return self;
}

void BaseObject::EnterDocument(BaseDocument* document) {
  // Also covers insertion under a parent that is in no document, where both pointers are null.
  if (document == GetDocument()) return;  // the descendants are in it too
  for (BaseObject* object = this; object != nullptr; object = NextInWalk(object, this)) {
    object->SetDocument(document);
    for (BaseTag* tag = object->GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
      // Tags hold a copy of the document pointer, and carrying them again renews it.
      object->Carry(*tag);
    }
    // Caches hang beside the tree and the walk does not enter them, so each of their roots is
    // handled by a recursive call.
    for (BaseObject* root : {object->GetCache(), object->GetDeformCache()}) {
      for (; root != nullptr; root = root->GetNext()) root->EnterDocument(document);
    }
  }
}

// Returns the first tag of exactly this type, or null.
BaseTag* BaseObject::GetTag(std::int32_t type) const {
  BaseTag* tag = GetFirstTag();
  while (tag != nullptr && tag->GetType() != type) tag = tag->GetNext();
  return tag;
}

BaseTag* BaseObject::MakeTag(std::int32_t type, BaseTag* after) {
  // If the type cannot be allocated, InsertTag receives null and returns null without marking the
  // object dirty.
  return InsertTag(BaseTag::Alloc(type), after);
}

BaseTag* BaseObject::InsertTag(Owned<BaseTag> tag, BaseTag* after) {
  BaseTag* placed = tags_.Insert(std::move(tag), after);
  if (placed == nullptr) return nullptr;
  Carry(*placed);
  SetDirty(DIRTYFLAGS_DATA);
  return placed;
}

Owned<BaseTag> BaseObject::RemoveTag(BaseTag* tag) {
  // Take relies on the tag being in this list, so a tag of another object is turned away first.
  if (tag == nullptr || tag->GetObject() != this) return nullptr;
  Owned<BaseTag> removed = tags_.Take(tag);
  Detach(*removed);
  SetDirty(DIRTYFLAGS_DATA);
  return removed;
}

void BaseObject::SetMl(const Matrix& m) {
  state_.local = m;
  SetDirty(DIRTYFLAGS_MATRIX);
}

// The global matrix of what the object hangs from, either a parent or, for a cache root, the
// generator.
Matrix BaseObject::GetUpMg() const {
  const BaseObject* above = GetUpOrGenerator();
  return above == nullptr ? Matrix() : above->GetMg();
}

void BaseObject::SetMg(const Matrix& m) {
  // The global matrix is the upper one times the local one, hence the inverse. With an unrotated,
  // unscaled parent at x = 100, a global x of 150 becomes a local x of 50.
  SetMl(Inverse(GetUpMg()) * m);
}

void BaseObject::SetRelPos(const Vector& position) {
  Matrix m = GetMl();
  m.off = position;
  SetMl(m);
}

void BaseObject::SetRelRot(const Vector& hpb) {
  const Matrix rotation = HPBToMatrix(hpb);
  const Matrix& old = GetMl();
  // Each new axis takes the length of the old one, so scale and position survive: axes of lengths
  // 2, 1 and 1 keep those lengths after the turn.
  SetMl({old.off, rotation.v1 * Length(old.v1), rotation.v2 * Length(old.v2),
         rotation.v3 * Length(old.v3)});
}

void BaseObject::SetAbsPos(const Vector& position) {
  // Only the position is converted to the parent's space; the local axes stay as they were.
  SetRelPos(Inverse(GetUpMg()) * position);
}

BaseObject::Box BaseObject::GetBox() const {
  Box box;
  // The radius is half the edge, so a cube of size 200 has a radius of 100. A plug-in, if there is
  // one, can overwrite both values next.
  if (GetType() == Ocube) box.radius = Data().GetVector(CUBE_SIZE) * 0.5;
  if (const ObjectData* plugin = ObjectDataOf(*this)) {
    CallModule("ObjectData::GetDimension",
               [&] { plugin->GetDimension(*this, box.middle, box.radius); });
  }
  return box;
}

// A null tree empties the cache.
void BaseObject::SetDeformCache(Owned<BaseObject> tree) {
  NodeList<BaseObject> level;
  if (tree != nullptr) level.Append(std::move(tree));
  FillCache(deform_cache_, level);
}

void BaseObject::FillCache(NodeList<BaseObject>& cache, NodeList<BaseObject>& built) {
  // Holds the old nodes until the function returns, so they are freed after the new cache is
  // complete. `built` ends up empty.
  NodeList<BaseObject> old;
  old.AppendAll(cache);
  cache.AppendAll(built);
  for (BaseObject* root = cache.First(); root != nullptr; root = root->GetNext()) {
    // Only roots store the generator; objects below them reach it by climbing to their root.
    root->generator_ = this;
    root->EnterDocument(GetDocument());
  }
}

void BaseObject::SetEditorMode(ObjectMode mode) {
  state_.editor_mode = mode;
  SetDirty(DIRTYFLAGS_DATA);
}

void BaseObject::SetRenderMode(ObjectMode mode) {
  state_.render_mode = mode;
  SetDirty(DIRTYFLAGS_DATA);
}

void BaseObject::SetDeformMode(bool on) {
  state_.enabled = on;
  SetDirty(DIRTYFLAGS_DATA);
}

// Translates node flags into hierarchical ones. Data and matrix together, 4 | 2, become 2 | 4 in
// the other enum; cache and description changes alone count nothing.
void BaseObject::CountAbove(std::int32_t flags) {
  std::int32_t hierarchical = 0;
  if ((flags & DIRTYFLAGS_DATA) != 0) hierarchical |= HDIRTYFLAGS_OBJECT;
  if ((flags & DIRTYFLAGS_MATRIX) != 0) hierarchical |= HDIRTYFLAGS_OBJECT_MATRIX;
  if (hierarchical != 0) CountUpwards(hierarchical);
}

void BaseObject::CountUpwards(std::int32_t hierarchical) {
  // The loop starts at this object, so `top` is not null afterwards.
  const BaseObject* top = nullptr;
  for (BaseObject* object = this; object != nullptr; object = object->up_) {
    object->hierarchical_.Add(hierarchical);
    top = object;
  }
  // Rebuilding a cache does not count as a scene change.
  if (top->generator_ == nullptr && GetDocument() != nullptr) GetDocument()->Count(hierarchical);
}

void BaseObject::CountMove() {
  // The move counts for the parent and those above it, not for the moved object. A top-level
  // object counts in the document directly, and a cache root counts nowhere.
  if (up_ != nullptr) {
    up_->CountUpwards(HDIRTYFLAGS_OBJECT_HIERARCHY);
  } else if (generator_ == nullptr && GetDocument() != nullptr) {
    GetDocument()->Count(HDIRTYFLAGS_OBJECT_HIERARCHY);
  }
}

bool BaseObject::GetOwnParameter(std::int32_t id, GeData& value) const {
  switch (id) {
    case ID_BASEOBJECT_REL_POSITION:
      value = state_.local.off;
      return true;
    case ID_BASEOBJECT_USECOLOR:
      value = state_.use_colour;
      return true;
    case ID_BASEOBJECT_USECOLOR_SWITCH:
      // The switch is a yes-or-no view of the same field as the id above: it reads true for
      // kColourAlways alone.
      value = state_.use_colour == kColourAlways;
      return true;
    case ID_BASEOBJECT_COLOR:
    case ID_BASEOBJECT_COLOR_VALUE:
      value = state_.colour;
      return true;
    default:
      return BaseList2D::GetOwnParameter(id, value);
  }
}

bool BaseObject::SetOwnParameter(std::int32_t id, const GeData& value) {
  switch (id) {
    case ID_BASEOBJECT_REL_POSITION:
      // Goes through the setter so that the matrix is marked dirty as well; SetParameter itself
      // marks only the data.
      SetRelPos(value.GetVector(state_.local.off));
      return true;
    case ID_BASEOBJECT_USECOLOR:
      state_.use_colour = value.GetInt32();
      return true;
    case ID_BASEOBJECT_USECOLOR_SWITCH:
      // Switching off stores 0, so any other mode held before is lost.
      state_.use_colour = value.GetBool() ? kColourAlways : 0;
      return true;
    case ID_BASEOBJECT_COLOR:
    case ID_BASEOBJECT_COLOR_VALUE:
      // Both ids share one colour, and the current one is passed as the fallback.
      state_.colour = value.GetVector(state_.colour);
      return true;
    default:
      return BaseList2D::SetOwnParameter(id, value);
  }
}

Owned<BaseList2D> BaseObject::MakeAlike() const {
  // If the class is no longer registered, this gives a placeholder without a plug-in, so the
  // object can still be copied.
  return NodeKeeper::MakeOrKeep<BaseObject>(GetType());
}

void BaseObject::CopyOwnState(const BaseList2D& source) {
  // Covers the transform, modes and colour. Parent, children, tags and caches are not part of the
  // state.
  state_ = static_cast<const BaseObject&>(source).state_;
}

bool BaseObject::WriteOwn(HyperFile& file) const {
  // ReadOwn must read the same fields in the same order.
  return file.WriteMatrix(state_.local) && file.WriteInt32(state_.editor_mode) &&
         file.WriteInt32(state_.render_mode) && file.WriteBool(state_.enabled) &&
         file.WriteInt32(state_.use_colour) && file.WriteVector(state_.colour);
}

bool BaseObject::ReadOwn(HyperFile& file) {
  // The modes are read as plain integers and become enum values only after the range check below.
  // On failure, other fields may already have been overwritten.
  std::int32_t editor_mode = 0;
  std::int32_t render_mode = 0;
  const bool read = file.ReadMatrix(state_.local) && file.ReadInt32(editor_mode) &&
                    file.ReadInt32(render_mode) && file.ReadBool(state_.enabled) &&
                    file.ReadInt32(state_.use_colour) && file.ReadVector(state_.colour);
  const auto is_mode = [](std::int32_t mode) { return mode >= MODE_ON && mode <= MODE_UNDEF; };
  if (!read || !is_mode(editor_mode) || !is_mode(render_mode)) return false;
  state_.editor_mode = static_cast<ObjectMode>(editor_mode);
  state_.render_mode = static_cast<ObjectMode>(render_mode);
  return true;
}

// Gives the next object in depth-first order, parents before children. For a root R with children
// A and C, and B under A, the walk is R, A, B, C, then null.
BaseObject* NextInWalk(const BaseObject* object, const BaseObject* root) {
  if (object->GetDown() != nullptr) return object->GetDown();
  // Climbs until an ancestor has a next sibling. Stopping at `root` keeps the walk from entering
  // the root's own siblings; with a null root it continues through them and ends above the top
  // level.
  while (object != root && object != nullptr) {
    if (object->GetNext() != nullptr) return object->GetNext();
    object = object->GetUp();
  }
  return nullptr;
}

}  // namespace host
