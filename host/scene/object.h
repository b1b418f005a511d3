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
  Ofloor = 5104,
  Osky = 5105,
  Oenvironment = 5106,
  Oforeground = 5121,
  Obackground = 5122,
  Onull = 5140,
  Obase = 5155,
  Ocube = 5159,
};

// Whether an object shows; unset means as its parent.
enum ObjectMode : std::int32_t { MODE_ON = 0, MODE_OFF = 1, MODE_UNDEF = 2 };

// Parameters that every object keeps itself.
enum ObjectParameters : std::int32_t {
  ID_BASEOBJECT_REL_POSITION = 903,
  ID_BASEOBJECT_USECOLOR = 907,  // kColourAlways or 0
  ID_BASEOBJECT_COLOR = 908,
  // The same switch, as a bool, and the same colour.
  ID_BASEOBJECT_USECOLOR_SWITCH = 1041670,
  ID_BASEOBJECT_COLOR_VALUE = 1041671,
};

inline constexpr std::int32_t kColourAlways = 2;

enum CubeParameters : std::int32_t { CUBE_SIZE = 1100 };

enum CameraParameters : std::int32_t {
  CAMERA_FOCUS = 500,           // mm
  CAMERA_APERTURE = 1006,       // mm
  CAMERA_FILM_OFFSET_X = 1118,  // image widths, to the right
  CAMERA_FILM_OFFSET_Y = 1119,  // image heights, down
  CAMERA_NEAR_DISTANCE = 1122,
  CAMERA_NEAR_CLIPPING = 1123,
};

// What the evaluations of a document did with one object.
struct EvaluationLog {
  int builds = 0;  // answers of the old cache are none
  int executions = 0;
  double build_seconds = 0;
  double execution_seconds = 0;
};

class BaseObject : public BaseList2D, public ListMember<BaseObject> {
 public:
  // Null when the type is unknown or refused. A plug-in object has its registered name and the
  // defaults that its Init sets.
  static Owned<BaseObject> Alloc(std::int32_t type);
  ~BaseObject() override;

  bool IsInstanceOf(std::int32_t type) const override;

  // Its place in the tree. In a cache the way up ends at the cache's root.
  BaseObject* GetUp() const { return up_; }
  BaseObject* GetDown() const { return children_.First(); }
  BaseObject* GetDownLast() const { return children_.Last(); }

  // Puts `child` under this object, last or first, and answers it. A missing node is no error for
  // any insertion: nothing happens, and the answer is null.
  BaseObject* InsertLast(Owned<BaseObject> child);
  BaseObject* InsertFirst(Owned<BaseObject> child);
  // Puts `sibling` right after this object, which stands under a parent, in a document or in a
  // cache. Else the sibling is freed, and the answer is null.
  BaseObject* InsertAfter(Owned<BaseObject> sibling);
  // Takes the object out of wherever it stands; the same pointer can be put back elsewhere. Null
  // when it stands nowhere and so belongs to the caller already.
  Owned<BaseObject> Remove();

  BaseTag* GetFirstTag() const { return tags_.First(); }
  // The first of that type.
  BaseTag* GetTag(std::int32_t type) const;
  // Null when the tag cannot be made. Without `after` it becomes the first.
  BaseTag* MakeTag(std::int32_t type, BaseTag* after = nullptr);
  BaseTag* InsertTag(Owned<BaseTag> tag, BaseTag* after = nullptr);
  // Null when the tag is not this object's.
  Owned<BaseTag> RemoveTag(BaseTag* tag);

  const Matrix& GetMl() const { return state_.local; }
  void SetMl(const Matrix& m);
  // The parent's global matrix; of a cache's root, the generator's.
  Matrix GetUpMg() const;
  Matrix GetMg() const { return GetUpMg() * GetMl(); }
  void SetMg(const Matrix& m);
  void SetRelPos(const Vector& position);
  // Heading, pitch and bank; the axes keep their lengths.
  void SetRelRot(const Vector& hpb);
  // In the world.
  void SetAbsPos(const Vector& position);

  // The bounding box along the object's own axes: its middle and half its size.
  Vector GetMp() const { return GetBox().middle; }
  Vector GetRad() const { return GetBox().radius; }

  // What the last build left, its siblings included; null when nothing was built.
  BaseObject* GetCache() const { return cache_.First(); }
  // The deformed shape; walks ask for it before the cache. No type of the host's own makes one.
  BaseObject* GetDeformCache() const { return deform_cache_.First(); }
  void SetDeformCache(Owned<BaseObject> tree);
  const EvaluationLog& GetEvaluationLog() const { return log_; }

  ObjectMode GetEditorMode() const { return state_.editor_mode; }
  void SetEditorMode(ObjectMode mode);
  ObjectMode GetRenderMode() const { return state_.render_mode; }
  void SetRenderMode(ObjectMode mode);
  // The enabled switch.
  bool GetDeformMode() const { return state_.enabled; }
  void SetDeformMode(bool on);

  // The flags that its type was registered with.
  std::int32_t GetInfo() const { return info_; }

  // The sum of change counts of this object and everything below it; caches do not count.
  std::uint32_t GetHDirty(std::int32_t mask) const { return hierarchical_.Sum(mask); }

  // State, children and tags, with ids of its own and without caches. May fail.
  Owned<BaseObject> GetClone() const;

 protected:
  struct Box {
    Vector middle;
    Vector radius;
  };

  BaseObject(std::int32_t type, std::unique_ptr<NodeData> plugin);

  virtual Box GetBox() const;
  void CountAbove(std::int32_t flags) override;
  Owned<BaseList2D> MakeAlike() const override;
  bool GetOwnParameter(std::int32_t id, GeData& value) const override;
  bool SetOwnParameter(std::int32_t id, const GeData& value) override;
  void CopyOwnState(const BaseList2D& source) override;
  bool WriteOwn(HyperFile& file) const override;
  bool ReadOwn(HyperFile& file) override;

 private:
  friend class NodeKeeper;
  friend class BaseDocument;

  struct State {
    Matrix local;
    ObjectMode editor_mode = MODE_UNDEF;
    ObjectMode render_mode = MODE_UNDEF;
    bool enabled = true;
    std::int32_t use_colour = 0;
    Vector colour = Vector(0.8);
  };

  BaseObject* PlaceChild(Owned<BaseObject> child, BaseObject* pred);
  void EnterDocument(BaseDocument* document);
  // Counts at this object, at those above it and at the document.
  void CountUpwards(std::int32_t hierarchical);
  void CountMove();
  void FillCache(NodeList<BaseObject>& cache, NodeList<BaseObject>& built);

  BaseObject* up_ = nullptr;
  BaseObject* generator_ = nullptr;  // of the cache whose root level this object stands on
  NodeList<BaseObject> children_;
  NodeList<BaseObject> cache_;
  NodeList<BaseObject> deform_cache_;
  NodeList<BaseTag> tags_;
  State state_;
  std::int32_t info_ = 0;
  bool built_ = false;
  ChangeCounts hierarchical_;
  EvaluationLog log_;
  LiveCount live_{"BaseObject"};
};

// The object after `object` in a walk over `root` and everything below it, parents first; null
// after the last. Without a root the walk goes on to the end of the document.
BaseObject* NextInWalk(const BaseObject* object, const BaseObject* root = nullptr);

}  // namespace host
