// Objects of a scene: a tree of frames that carry geometry, tags and what generators built.
#pragma once

#include "host/scene/node.h"
#include "host/scene/tag.h"
#include "host/values/matrix.h"

namespace host {

// The host's own types. Every object is an Obase, every material an Mbase.
enum ObjectTypes : std::int32_t {
  Opolygon = 5100,
  Olight = 5102,
  Ocamera = 5103,
  Onull = 5140,
  Obase = 5155,
  Ocube = 5159,
};

// Whether an object shows; unset means as its parent.
enum ObjectMode : std::int32_t { MODE_ON = 0, MODE_OFF = 1, MODE_UNDEF = 2 };

// Parameters that the host keeps itself.
enum ObjectParameters : std::int32_t {
  ID_BASELIST_NAME = 900,
  ID_BASEOBJECT_REL_POSITION = 903,
  ID_BASEOBJECT_USECOLOR = 907,  // 2: always
  ID_BASEOBJECT_COLOR = 908,
};

class BaseObject : public BaseList2D {
 public:
  // Null when the type is unknown or refused. A plug-in object has its registered name and the
  // defaults that its Init sets.
  static Owned<BaseObject> Alloc(std::int32_t type);
  ~BaseObject() override;

  bool IsInstanceOf(std::int32_t type) const override;

  // Its place in the tree. In a cache the way up ends at the cache's root.
  BaseObject* GetUp() const { return up_; }
  BaseObject* GetDown() const { return first_child_; }
  BaseObject* GetDownLast() const { return last_child_; }
  BaseObject* GetNext() const { return next_; }
  BaseObject* GetPred() const { return pred_; }

  // Puts `child` under this object, last or first, and answers it.
  BaseObject* InsertLast(Owned<BaseObject> child);
  BaseObject* InsertFirst(Owned<BaseObject> child);
  // Puts `sibling` right after this object.
  BaseObject* InsertAfter(Owned<BaseObject> sibling);
  // Takes the object out of wherever it stands; the same pointer can be put back elsewhere.
  Owned<BaseObject> Remove();

  BaseTag* GetFirstTag() const { return tags_.first(); }
  // The first of that type.
  BaseTag* GetTag(std::int32_t type) const;
  // Null when the tag cannot be made. Without `after` it becomes the first.
  BaseTag* MakeTag(std::int32_t type, BaseTag* after = nullptr);
  BaseTag* InsertTag(Owned<BaseTag> tag, BaseTag* after = nullptr);
  Owned<BaseTag> RemoveTag(BaseTag* tag);

  const Matrix& GetMl() const { return local_; }
  void SetMl(const Matrix& m);
  // The parent's global matrix.
  Matrix GetUpMg() const;
  Matrix GetMg() const;
  void SetMg(const Matrix& m);
  void SetRelPos(const Vector& position);
  void SetRelRot(const Vector& hpb);

  // The bounding box along the object's own axes: its middle and half its size.
  virtual Vector GetMp() const;
  virtual Vector GetRad() const;

  // What the last build left, its siblings included; null when nothing was built.
  BaseObject* GetCache() const { return cache_; }
  BaseObject* GetDeformCache() const { return deform_cache_; }

  ObjectMode GetEditorMode() const { return editor_mode_; }
  void SetEditorMode(ObjectMode mode);
  ObjectMode GetRenderMode() const { return render_mode_; }
  void SetRenderMode(ObjectMode mode);
  // The enabled switch.
  bool GetDeformMode() const { return enabled_; }
  void SetDeformMode(bool on);

  // The flags that its type was registered with.
  std::int32_t GetInfo() const;

  // The sum of change counts of this object and everything below it; caches do not count.
  std::uint32_t GetHDirty(std::int32_t mask) const;

  // State, children and tags, with ids of its own and without caches. May fail.
  Owned<BaseObject> GetClone() const;

  bool GetParameter(const DescId& id, GeData& value) const override;
  bool SetParameter(const DescId& id, const GeData& value) override;

 protected:
  BaseObject(std::int32_t type, Owned<NodeData> plugin);
  void CountAbove(std::int32_t hierarchical) override;

 private:
  friend class NodeKeeper;
  friend class ObjectTree;

  BaseObject* up_ = nullptr;
  BaseObject* next_ = nullptr;
  BaseObject* pred_ = nullptr;
  BaseObject* first_child_ = nullptr;
  BaseObject* last_child_ = nullptr;
  // The generator whose cache this object is the root level of.
  BaseObject* generator_ = nullptr;
  BaseObject* cache_ = nullptr;
  BaseObject* deform_cache_ = nullptr;
  TagList tags_;
  Matrix local_;
  ObjectMode editor_mode_ = MODE_UNDEF;
  ObjectMode render_mode_ = MODE_UNDEF;
  bool enabled_ = true;
  std::int32_t use_colour_ = 0;
  Vector colour_ = Vector(0.8);
  std::array<std::uint32_t, 6> hierarchical_ = {};
};

// A polygon by the numbers of its points; a triangle has c equal to d.
struct CPolygon {
  std::int32_t a = 0;
  std::int32_t b = 0;
  std::int32_t c = 0;
  std::int32_t d = 0;

  friend bool operator==(const CPolygon&, const CPolygon&) = default;
};

class PolygonObject : public BaseObject {
 public:
  // Points at 0, polygons of point 0. Null when it cannot be made.
  static Owned<PolygonObject> Alloc(std::int32_t points, std::int32_t polygons);

  std::int32_t GetPointCount() const { return static_cast<std::int32_t>(points_.size()); }
  std::int32_t GetPolygonCount() const { return static_cast<std::int32_t>(polygons_.size()); }
  // Call Message(MSG_UPDATE) after a change.
  Vector* GetPointW() { return points_.data(); }
  const Vector* GetPointR() const { return points_.data(); }
  CPolygon* GetPolygonW() { return polygons_.data(); }
  const CPolygon* GetPolygonR() const { return polygons_.data(); }

  Vector GetMp() const override;
  Vector GetRad() const override;
  bool Message(std::int32_t type, void* data = nullptr) override;

 private:
  friend class NodeKeeper;
  PolygonObject(std::int32_t points, std::int32_t polygons);

  std::vector<Vector> points_;
  std::vector<CPolygon> polygons_;
  Vector middle_;
  Vector radius_;
};

}  // namespace host
