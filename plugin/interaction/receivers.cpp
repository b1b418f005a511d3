/*
 * Walks a document for its receivers and keeps eight corners for each from one update to the next.
 * Update hashes every receiver, measures again only where the hash differs, and stamps each entry
 * with the update's number. Drop then removes the entries with an older stamp. After a change that
 * leaves the shape alone, Rehash must run before the next Update, or the object is reported as
 * changed.
 */
#include "plugin/interaction/receivers.h"

#include <algorithm>

#include "engine/base/change_hash.h"
#include "host/plugins/object_data.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/projector_links.h"
#include "plugin/base/scene_walk.h"

namespace kavel {
namespace {

// Among the flags that an object's type is registered with.
constexpr std::int32_t kMakesSplines = 0x80;

using WorldCorners = std::array<host::Vector, 8>;

// The three low bits of the index choose low or high for x, y and z: corner 5, binary 101, is high
// x, low y, high z.
WorldCorners CornersBetween(const host::Vector& low, const host::Vector& high) {
  WorldCorners corners;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    corners[i] = {i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
  }
  return corners;
}

host::BaseObject* ShownCache(const host::BaseObject& object) {
  return object.GetDeformCache() != nullptr ? object.GetDeformCache() : object.GetCache();
}

class BoxUnion {
 public:
  void AccumulateCacheCorners(host::BaseObject* first) {
    for (const host::BaseObject& object : SceneWalk(first)) {
      // A cache stands in for its object, so the object's own box is not added as well. Caches can
      // nest, hence the recursion.
      if (host::BaseObject* cache = ShownCache(object)) {
        AccumulateCacheCorners(cache);
      } else if (!object.GetBit(host::BIT_CONTROLOBJECT)) {
        AccumulateObjectCorners(object);
      }
    }
  }

  void AccumulateObjectCorners(const host::BaseObject& object) {
    const host::Vector radius = object.GetRad();
    // Only a box without extent on all three axes is skipped. A flat one with radius (100, 0, 100)
    // still counts.
    if (radius.x <= 0 && radius.y <= 0 && radius.z <= 0) return;
    const host::Vector middle = object.GetMp();
    const host::Matrix world = object.GetMg();
    last_ = CornersBetween(middle - radius, middle + radius);
    for (host::Vector& corner : last_) {
      corner = world * corner;
      low_ = Min(low_, corner);
      high_ = Max(high_, corner);
    }
    ++count_;
  }

  bool IsEmpty() const { return count_ == 0; }
  // `last_` holds the turned corners of the latest box, so it is the whole answer only while there
  // is just one.
  WorldCorners Corners() const { return count_ == 1 ? last_ : CornersBetween(low_, high_); }

 private:
  int count_ = 0;
  WorldCorners last_;
  // The limits start inside out, so the first corner replaces both.
  host::Vector low_{1e300};
  host::Vector high_{-1e300};
};

// The next object of a walk that does not descend from `object`.
host::BaseObject* NextOutside(const host::BaseObject* object) {
  while (object != nullptr && object->GetNext() == nullptr) object = object->GetUp();
  return object == nullptr ? nullptr : object->GetNext();
}

template <class Visit>
void ForEachReceiver(const host::BaseDocument& document, const Visit& visit) {
  for (host::BaseObject* object = document.GetFirstObject(); object != nullptr;) {
    const bool projector = object->GetType() == kProjectorObject;
    // Both bits are masked but only one may be set. A generator that makes splines has both, fails
    // the comparison, and the walk goes on into its children.
    const bool generator =
        (object->GetInfo() & (host::OBJECT_GENERATOR | kMakesSplines)) == host::OBJECT_GENERATOR;
    if (!projector && (generator || object->IsInstanceOf(host::Opolygon))) visit(*object);
    // The next object is read after the visit, so `visit` must not take the object out of the
    // document.
    object = projector || generator ? NextOutside(object) : host::NextInWalk(object);
  }
}

}  // namespace

std::uint64_t ObjectStateHash(const host::BaseObject& object) {
  ChangeHash hash;
  // The world matrix, not the local one, so that moving a parent counts as well.
  const host::Matrix world = object.GetMg();
  for (const host::Vector& v : {world.off, world.v1, world.v2, world.v3}) {
    hash.Mix(v.x).Mix(v.y).Mix(v.z);
  }
  hash.Mix(object.GetGUID())
      .Mix(object.GetDirty(kAnyOwnChange))
      .Mix(object.GetHDirty(kAnyChangeBelow));
  if (const host::BaseObject* deformed = object.GetDeformCache()) {
    hash.Mix(deformed->GetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE));
  }
  return hash.Value();
}

BoxCorners ObjectCorners(const host::BaseObject& object) {
  BoxUnion boxes;
  boxes.AccumulateCacheCorners(ShownCache(object));
  // Reached without a cache, as with a plain polygon object, or when the cache holds no box with
  // an extent.
  if (boxes.IsEmpty()) boxes.AccumulateObjectCorners(object);

  BoxCorners corners;
  if (boxes.IsEmpty()) {
    corners.fill(ToDreulPoint(object.GetMg().off));
  } else {
    std::ranges::transform(boxes.Corners(), corners.begin(), ToDreulPoint);
  }
  return corners;
}

ReceiverCache::Changes ReceiverCache::Update(const host::BaseDocument& document) {
  Changes changes;
  std::size_t seen = 0;
  ++updates_;
  ForEachReceiver(document, [&](host::BaseObject& object) {
    const std::uint64_t hash = ObjectStateHash(object);
    const auto [entry, added] = bounds_.try_emplace(&object);
    ReceiverBounds& bounds = entry->second;
    // Stamped before the early return, or Drop would discard every unchanged receiver.
    bounds.last_seen = updates_;
    ++seen;
    if (!added && bounds.state_hash == hash) return;
    bounds.object.SetLink(&object);
    bounds.state_hash = hash;
    bounds.corners = ObjectCorners(object);
    changes.changed.push_back(&object);
  });
  // The map already includes the new entries. With 5 cached, one deleted and one added, 5 are seen
  // but 6 are stored, so Drop runs.
  if (seen != bounds_.size()) Drop(document, changes);
  return changes;
}

// Drops the entries that this update has not seen.
void ReceiverCache::Drop(const host::BaseDocument& document, Changes& changes) {
  for (const auto& [address, bounds] : bounds_) {
    if (bounds.last_seen == updates_) continue;
    changes.gone.push_back(address);
    // The address may be stale, so it serves only as a key. The link tells whether the object is
    // still in the document.
    if (bounds.object.GetLink(&document) != nullptr) changes.demoted.push_back(address);
  }
  // Erased in a second loop, because erasing inside the first would invalidate its iterator.
  for (host::BaseObject* address : changes.gone) bounds_.erase(address);
}

void ReceiverCache::Rehash(host::BaseObject& object) {
  const auto entry = bounds_.find(&object);
  if (entry != bounds_.end()) entry->second.state_hash = ObjectStateHash(object);
}

}  // namespace kavel
