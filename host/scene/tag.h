// Tags attach data to an object: texture coordinates, selections and materials.
#pragma once

#include <span>
#include <vector>

#include "host/scene/node.h"
#include "host/system/live.h"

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

enum PhongTagParameters : std::int32_t {
  PHONGTAG_LIMIT = 1001,  // whether the angle limit applies
  PHONGTAG_ANGLE = 1002,  // radians
};

enum TextureTagParameters : std::int32_t {
  TEXTURETAG_PROJECTION = 1004,
  TEXTURETAG_RESTRICTION = 1006,  // the name of a polygon selection
  TEXTURETAG_MATERIAL = 1010,
  TEXTURETAG_CAMERA = 1017,
  TEXTURETAG_CAMERA_ASPECT = 1018,  // width / height of that camera's picture
  // Stored only.
  TEXTURETAG_SIDE = 1005,
  TEXTURETAG_TILE = 1007,
  TEXTURETAG_ADD_MATERIAL = 1009,
  TEXTURETAG_PIXEL_ASPECT = 1020,
};

// With all three off the object casts no shadow.
enum CompositingTagParameters : std::int32_t {
  COMPOSITINGTAG_CAST_SHADOW = 1000,
  COMPOSITINGTAG_RECEIVE_SHADOW = 1001,
  COMPOSITINGTAG_SEEN_BY_RAYS = 1002,
};

enum TextureProjection : std::int32_t {
  PROJECTION_UVW = 6,
  PROJECTION_CAMERA = 8,  // projects the material from a camera, as light
};

class BaseTag : public BaseList2D, public ListMember<BaseTag> {
 public:
  // Null for an unknown type.
  static Owned<BaseTag> Alloc(std::int32_t type);
  ~BaseTag() override { LeaveLinks(); }

  BaseObject* GetObject() const;
  // The clone gets a new GUID. Returns null on failure.
  Owned<BaseTag> GetClone() const;

 protected:
  BaseTag(std::int32_t type, std::unique_ptr<NodeData> plugin);
  Owned<BaseList2D> MakeAlike() const override;

 private:
  friend class NodeKeeper;

  LiveCount live_{"BaseTag"};
};

class TextureTag : public BaseTag {
 public:
  static Owned<TextureTag> Alloc();

  BaseMaterial* GetMaterial() const;
  void SetMaterial(const BaseMaterial* material);

 private:
  friend class NodeKeeper;
  using BaseTag::BaseTag;
};

// The texture coordinates of one polygon, one per corner.
struct UVWStruct {
  Vector a, b, c, d;

  friend bool operator==(const UVWStruct&, const UVWStruct&) = default;
};

class UVWTag : public BaseTag {
 public:
  static Owned<UVWTag> Alloc(std::int32_t polygons);

  std::span<UVWStruct> Coordinates() { return coordinates_; }
  std::span<const UVWStruct> Coordinates() const { return coordinates_; }

 private:
  friend class NodeKeeper;
  using BaseTag::BaseTag;
  void CopyContent(const BaseList2D& source) override;
  bool WriteOwn(HyperFile& file) const override;
  bool ReadOwn(HyperFile& file) override;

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
  using BaseTag::BaseTag;
  void CopyContent(const BaseList2D& source) override;
  bool WriteOwn(HyperFile& file) const override;
  bool ReadOwn(HyperFile& file) override;

  std::vector<std::uint64_t> selected_;  // one bit per polygon
};

}  // namespace host
