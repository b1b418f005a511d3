/*
 * Creates, measures, copies and stores mesh objects. The bounding box is cached: Refresh derives
 * it from the points, while copying and loading carry it over with the arrays instead of computing
 * it again. Writing through the array getters leaves it stale until the next Refresh.
 */
#include "host/scene/polygon_object.h"

#include <algorithm>
#include <limits>
#include <new>

#include "host/scene/node_keeper.h"
#include "host/system/faults.h"
#include "host/values/hyper_file.h"

namespace host {

Owned<PolygonObject> PolygonObject::Alloc(std::int32_t points, std::int32_t polygons) {
  // A negative count would turn into a huge size, for which resize throws std::length_error, not
  // the std::bad_alloc caught below.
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

// Asked anew by every array getter, so one of them can return null although an earlier call
// succeeded.
bool PolygonObject::HasArrays() {
  return !FailsNow(Fault::kArrays);
}

void PolygonObject::Refresh() {
  box_ = {};
  // Without points the infinities below would remain, and their sum is NaN.
  if (points_.empty()) return;
  Vector low(std::numeric_limits<double>::infinity());
  Vector high = -low;
  // Skips NaN like Min and Max, without their library call for each coordinate.
  for (const Vector& point : points_) {
    // The running bound has to be the first argument, since std::min and std::max return that one
    // when a comparison with NaN is false.
    low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
  }
  // With x from -1 to 3, the centre is 1 and the half-size 2.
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

// Reads in exactly the order that WriteOwn uses; a failure part way leaves the earlier members
// already replaced.
bool PolygonObject::ReadOwn(HyperFile& file) {
  return BaseObject::ReadOwn(file) && file.ReadArray(points_) && file.ReadArray(polygons_) &&
         file.ReadVector(box_.middle) && file.ReadVector(box_.radius);
}

}  // namespace host
