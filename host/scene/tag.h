// Tags: what an object carries besides its geometry: texture coordinates, selections, materials.
#pragma once

#include <vector>

#include "host/scene/node.h"

namespace host {

class BaseMaterial;
class BaseObject;

enum TagTypes : std::int32_t {
  Tphong = 5612,
  Tdisplay = 5613,
  Ttexture = 5616,
  Tprotection = 5629,
  Tcompositing = 5637,
  Tuvw = 5671,
  Tpolygonselection = 5673,
};

class BaseTag : public BaseList2D {
 public:
  // Null for an unknown type.
  static Owned<BaseTag> Alloc(std::int32_t type);

  BaseObject* GetObject() const { return object_; }
  BaseTag* GetNext() const { return next_; }
  // State and ids of its own.
  Owned<BaseTag> GetClone() const;

 protected:
  explicit BaseTag(std::int32_t type);
  void CountAbove(std::int32_t hierarchical) override;

 private:
  friend class NodeKeeper;
  friend class TagList;

  BaseObject* object_ = nullptr;
  BaseTag* next_ = nullptr;
  BaseTag* pred_ = nullptr;
};

// The texture coordinates of one polygon, a corner each.
struct UVWStruct {
  Vector a, b, c, d;

  friend bool operator==(const UVWStruct&, const UVWStruct&) = default;
};

class UVWTag : public BaseTag {
 public:
  static Owned<UVWTag> Alloc(std::int32_t polygons);

  std::vector<UVWStruct>& Coordinates() { return coordinates_; }
  const std::vector<UVWStruct>& Coordinates() const { return coordinates_; }

 private:
  friend class NodeKeeper;
  UVWTag() : BaseTag(Tuvw) {}
  std::vector<UVWStruct> coordinates_;
};

class SelectionTag : public BaseTag {
 public:
  static Owned<SelectionTag> Alloc();

  void Select(std::int32_t polygon);
  bool IsSelected(std::int32_t polygon) const;
  std::int32_t GetCount() const;

 private:
  friend class NodeKeeper;
  SelectionTag() : BaseTag(Tpolygonselection) {}
  std::vector<bool> selected_;
};

// The tags of one object, which it owns, in their order.
class TagList {
 public:
  TagList() = default;
  ~TagList();
  TagList(const TagList&) = delete;
  TagList& operator=(const TagList&) = delete;

  BaseTag* first() const { return first_; }
  BaseTag* Insert(BaseObject* object, Owned<BaseTag> tag, BaseTag* after);
  Owned<BaseTag> Remove(BaseTag* tag);

 private:
  BaseTag* first_ = nullptr;
};

}  // namespace host
