#include "host/scene/polygon_object.h"

#include <new>

#include "host/scene/node_keeper.h"
#include "host/system/faults.h"
#include "host/values/hyper_file.h"

namespace host {

Owned<PolygonObject> PolygonObject::Alloc(std::int32_t points, std::int32_t polygons) {
  if (points < 0 || polygons < 0) return nullptr;
  auto object = NodeKeeper::Make<PolygonObject>(Opolygon);
  if (object == nullptr) return nullptr;
  try {
    object->points_.resize(points);
    object->polygons_.resize(polygons);
  } catch (const std::bad_alloc&) {
    return nullptr;
  }
  return object;
}

bool PolygonObject::HasArrays() {
  return !FailsNow(Fault::kArrays);
}

void PolygonObject::Refresh() {
  box_ = {};
  if (points_.empty()) return;
  Vector low = points_.front();
  Vector high = low;
  for (const Vector& point : points_) {
    low = Min(low, point);
    high = Max(high, point);
  }
  box_ = {(low + high) * 0.5, (high - low) * 0.5};
}

void PolygonObject::CopyContent(const BaseList2D& source) {
  const auto& from = static_cast<const PolygonObject&>(source);
  points_ = from.points_;
  polygons_ = from.polygons_;
  box_ = from.box_;
}

bool PolygonObject::WriteOwn(HyperFile& file) const {
  return BaseObject::WriteOwn(file) && file.WriteArray(points_) && file.WriteArray(polygons_) &&
         file.WriteVector(box_.middle) && file.WriteVector(box_.radius);
}

bool PolygonObject::ReadOwn(HyperFile& file) {
  return BaseObject::ReadOwn(file) && file.ReadArray(points_) && file.ReadArray(polygons_) &&
         file.ReadVector(box_.middle) && file.ReadVector(box_.radius);
}

}  // namespace host
