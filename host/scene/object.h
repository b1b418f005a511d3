// Scene objects: a tree of transforms that carry geometry, tags and generator caches.
#pragma once

#include "host/scene/node.h"
#include "host/scene/tag.h"
#include "host/values/matrix.h"

namespace host {

// The built-in types. Every object is an Obase, every material an Mbase.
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
  Oredshiftlight = 1036751,
};

// An object's visibility; MODE_UNDEF inherits the parent's.
enum ObjectMode : std::int32_t { MODE_ON = 0, MODE_OFF = 1, MODE_UNDEF = 2 };

// Parameters that every object keeps outside its container.
enum ObjectParameters : std::int32_t {
  ID_BASEOBJECT_REL_POSITION = 903,
  ID_BASEOBJECT_USECOLOR = 907,  // kColourAlways or 0
  ID_BASEOBJECT_COLOR = 908,
  // Aliases of the colour switch (as a bool) and of the colour.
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

// Evaluation statistics of one object.
struct EvaluationLog {
  int builds = 0;  // not counting calls that kept the old cache
  int executions = 0;
};

class BaseObject : public BaseList2D, public ListMember<BaseObject> {
 public:
  // Returns null if the type is unknown or creation is refused. A plug-in object gets its
  // registered name and the defaults that its Init sets.
  static Owned<BaseObject> Alloc(std::int32_t type);
  ~BaseObject() override;

  bool IsInstanceOf(std::int32_t type) const override;

  // Tree navigation. Inside a cache, the parent chain ends at the cache's root.
  BaseObject* GetUp() const { return up_; }
  // The parent or, for the root of a cache, its generator.
  BaseObject* GetUpOrGenerator() const { return up_ != nullptr ? up_ : generator_; }
  BaseObject* GetDown() const { return children_.First(); }
  BaseObject* GetDownLast() const { return children_.Last(); }

  // Insert `child` as the last or first child and return it. Every insertion accepts null: it then
  // does nothing and returns null.
  BaseObject* InsertLast(Owned<BaseObject> child);
  BaseObject* InsertFirst(Owned<BaseObject> child);
  // Inserts `sibling` right after this object, which must have a parent or be in a document or a
  // cache. Otherwise frees `sibling` and returns null.
  BaseObject* InsertAfter(Owned<BaseObject> sibling);
  // Detaches the object and passes ownership to the caller; its address stays the same. Returns
  // null if it is not inserted anywhere, since the caller then owns it already.
  Owned<BaseObject> Remove();

  BaseTag* GetFirstTag() const { return tags_.First(); }
  BaseTag* GetLastTag() const { return tags_.Last(); }
  // Returns the first tag of that type.
  BaseTag* GetTag(std::int32_t type) const;
  // Creates a tag and inserts it after `after`, or first if that is null. Returns null on failure.
  BaseTag* MakeTag(std::int32_t type, BaseTag* after = nullptr);
  BaseTag* InsertTag(Owned<BaseTag> tag, BaseTag* after = nullptr);
  // Returns null if the tag does not belong to this object.
  Owned<BaseTag> RemoveTag(BaseTag* tag);

  const Matrix& GetMl() const { return state_.local; }
  void SetMl(const Matrix& m);
  // The parent's global matrix; for a cache's root, the generator's.
  Matrix GetUpMg() const;
  Matrix GetMg() const { return GetUpMg() * GetMl(); }
  void SetMg(const Matrix& m);
  void SetRelPos(const Vector& position);
  // Heading, pitch and bank; the axes keep their lengths.
  void SetRelRot(const Vector& hpb);
  // In world coordinates.
  void SetAbsPos(const Vector& position);

  // The bounding box in local coordinates: its centre and half-size.
  Vector GetMp() const { return GetBox().middle; }
  Vector GetRad() const { return GetBox().radius; }

  // The first object of the last build's result; null if nothing was built.
  BaseObject* GetCache() const { return cache_.First(); }
  // The deformed geometry, which walks check before the cache. No built-in type creates one.
  BaseObject* GetDeformCache() const { return deform_cache_.First(); }
  void SetDeformCache(Owned<BaseObject> tree);
  const EvaluationLog& GetEvaluationLog() const { return log_; }

  ObjectMode GetEditorMode() const { return state_.editor_mode; }
  void SetEditorMode(ObjectMode mode);
  ObjectMode GetRenderMode() const { return state_.render_mode; }
  void SetRenderMode(ObjectMode mode);
  // Whether the object is enabled.
  bool GetDeformMode() const { return state_.enabled; }
  void SetDeformMode(bool on);

  // The flags that its type was registered with.
  std::int32_t GetInfo() const { return info_; }

  // The sum of the change counters of this object and its descendants, excluding caches.
  std::uint32_t GetHDirty(std::int32_t mask) const { return hierarchical_.Sum(mask); }

  // Copies state, children and tags, with new GUIDs and without caches. Returns null on failure.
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
  // Counts a change on this object, its ancestors and the document.
  void CountUpwards(std::int32_t hierarchical);
  void CountMove();
  void FillCache(NodeList<BaseObject>& cache, NodeList<BaseObject>& built);

  BaseObject* up_ = nullptr;
  BaseObject* generator_ = nullptr;  // set on the top-level objects of a cache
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

// Returns the next object in a pre-order walk of the subtree at `root`, or null after the last. If
// `root` is null, the walk continues to the end of the document.
BaseObject* NextInWalk(const BaseObject* object, const BaseObject* root = nullptr);

}  // namespace host
