// Objects that hold a mesh: points and polygons.
#pragma once

#include <vector>

#include "host/scene/object.h"

namespace host {

// A polygon's point indices; a triangle has c == d.
struct CPolygon {
  std::int32_t a = 0;
  std::int32_t b = 0;
  std::int32_t c = 0;
  std::int32_t d = 0;

  friend bool operator==(const CPolygon&, const CPolygon&) = default;
};

class PolygonObject : public BaseObject {
 public:
  // Points and indices start out as zero. Returns null if allocation fails.
  static Owned<PolygonObject> Alloc(std::int32_t points, std::int32_t polygons);

  std::int32_t GetPointCount() const { return static_cast<std::int32_t>(points_.size()); }
  std::int32_t GetPolygonCount() const { return static_cast<std::int32_t>(polygons_.size()); }
  // Call Message(MSG_UPDATE) after a change to update the bounding box. Either array may be null.
  Vector* GetPointW() { return HasArrays() ? points_.data() : nullptr; }
  const Vector* GetPointR() const { return HasArrays() ? points_.data() : nullptr; }
  CPolygon* GetPolygonW() { return HasArrays() ? polygons_.data() : nullptr; }
  const CPolygon* GetPolygonR() const { return HasArrays() ? polygons_.data() : nullptr; }

 private:
  friend class NodeKeeper;
  using BaseObject::BaseObject;
  Box GetBox() const override { return box_; }
  void Refresh() override;
  void CopyContent(const BaseList2D& source) override;
  bool WriteOwn(HyperFile& file) const override;
  bool ReadOwn(HyperFile& file) override;

  static bool HasArrays();

  std::vector<Vector> points_;
  std::vector<CPolygon> polygons_;
  Box box_;
};

}  // namespace host
