/*
 * Copies the visible meshes into snapshots and feeds them to the shadow masks and the cell
 * measurement. Refresh has to run first: it walks the document, lets Gather copy again only what
 * has a new key hash, and tells the mask cache where occluders changed. UpdateShadowMasks and
 * ReceivingPolygons then read the snapshots in the order of that walk. A snapshot holds its
 * receiving polygons in scene coordinates, but its triangles and bounds in the luma frame.
 */
#include "plugin/illuminance/luma_scene.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/change_hash.h"
#include "host/loop/parallel.h"
#include "plugin/base/host_values.h"

namespace kavel {
namespace {

constexpr std::int32_t kMaskResolution = 512;
constexpr std::size_t kSampledPoints = 16;

void MixVector(ChangeHash& hash, const host::Vector& v) {
  hash.Mix(v.x).Mix(v.y).Mix(v.z);
}

// What both hashes of a mesh start from.
ChangeHash HashPlacement(const VisibleMesh& mesh, bool has_slide) {
  ChangeHash hash;
  // The projector and the presence of a slide decide whether a mesh receives light and whose beam
  // it blocks, so a change of either has to change both hashes even if no point moved.
  hash.Mix(mesh.polygons.size()).Mix(mesh.points.size()).MixAddress(mesh.projector).Mix(has_slide);
  for (const host::Vector& v : {mesh.world.off, mesh.world.v1, mesh.world.v2, mesh.world.v3}) {
    MixVector(hash, v);
  }
  return hash;
}

// The GUID tells a rebuilt cache from an earlier one at the same address.
std::uint64_t HashKey(ChangeHash hash, const VisibleMesh& mesh) {
  constexpr std::int32_t kChanges =
      host::DIRTYFLAGS_MATRIX | host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE;
  hash.MixAddress(mesh.object).Mix(mesh.object->GetGUID()).Mix(mesh.object->GetDirty(kChanges));
  // At least 1, since a stride of 0 would never end. 1000 points give a stride of 62 and thus 17
  // samples.
  const std::size_t stride = std::max<std::size_t>(1, mesh.points.size() / kSampledPoints);
  for (std::size_t i = 0; i < mesh.points.size(); i += stride) MixVector(hash, mesh.points[i]);
  return hash.Value();
}

std::uint64_t HashGeometry(ChangeHash hash, const VisibleMesh& mesh) {
  // Neither the mesh's own address nor its change count goes in, so a rebuilt cache with the same
  // points and polygons keeps this hash.
  for (const host::Vector& point : mesh.points) MixVector(hash, point);
  for (const auto& [a, b, c, d] : mesh.polygons) hash.Mix(a).Mix(b).Mix(c).Mix(d);
  return hash.Value();
}

// Nullopt if an index is out of range or a corner is not finite.
std::optional<SceneQuad> WorldCorners(const VisibleMesh& mesh, const host::CPolygon& polygon) {
  SceneQuad corners;
  auto corner = corners.begin();
  for (const std::int32_t index : {polygon.a, polygon.b, polygon.c, polygon.d}) {
    if (index < 0 || index >= std::ssize(mesh.points)) return std::nullopt;
    *corner = ToVector3D(mesh.world * mesh.points[index]);
    // One infinite or NaN coordinate makes the squared length non-finite, so a single test covers
    // all three. The iterator moves on here.
    if (!std::isfinite(SquaredLength(*corner++))) return std::nullopt;
  }
  return corners;
}

}  // namespace

// The occluders that came and went in one walk. One that went and came back with the same geometry,
// as a rebuilt cache does, changes no shadow.
class LumaScene::Changes {
 public:
  void Add(const Snapshot& snapshot) { Count(snapshot, 1); }
  void Remove(const Snapshot& snapshot) { Count(snapshot, -1); }

  void ReportTo(ShadowMaskCache& masks) const {
    for (const auto& [hash, change] : by_geometry_) {
      // A mesh that moved has two entries, -1 for the old geometry and +1 for the new, so both
      // places are marked. Unchanged geometry ends at -1 + 1 = 0.
      if (change.balance != 0) masks.MarkChanged(change.bounds);
    }
  }

 private:
  struct Change {
    int balance = 0;
    BoundingBox bounds;
  };

  void Count(const Snapshot& snapshot, int step) {
    // Without triangles there is no shadow to change. This also skips the empty snapshot that
    // Gather has just created for a new mesh.
    if (snapshot.triangles.empty()) return;
    Change& change = by_geometry_[snapshot.geometry_hash];
    change = {change.balance + step, snapshot.bounds};
  }

  std::unordered_map<std::uint64_t, Change> by_geometry_;
};

LumaScene::LumaScene(Use use) : use_(use), masks_(host::ForEachIndex) {}

std::uint64_t LumaScene::Refresh(const host::BaseDocument* document) {
  ++walk_;
  in_walk_order_.clear();
  Changes changes;
  ChangeHash hash;
  ForEachVisibleMesh(document, {.in_renders = use_ == Use::kRender}, [&](const VisibleMesh& mesh) {
    // References into an unordered_map survive later insertions, so these pointers stay good while
    // the walk adds more meshes.
    in_walk_order_.push_back(&Gather(mesh, changes));
    hash.Mix(in_walk_order_.back()->key_hash);
  });
  // Each mesh found has a snapshot, so a larger map holds stale ones: 10 snapshots for 9 meshes
  // leave one to erase. This counts on the walk reporting an object only once.
  if (snapshots_.size() != in_walk_order_.size()) {
    std::erase_if(snapshots_, [&](const auto& entry) {
      const bool gone = entry.second.walk != walk_;
      if (gone) changes.Remove(entry.second);
      return gone;
    });
  }
  // Reported after the sweep, so that an object replaced by another one with the same geometry
  // cancels out as well.
  changes.ReportTo(masks_);
  return hash.Value();
}

const LumaScene::Snapshot& LumaScene::Gather(const VisibleMesh& mesh, Changes& changes) {
  const host::SelectionTag* slide = FindSlideSelection(*mesh.object);
  const ChangeHash placement = HashPlacement(mesh, slide != nullptr);
  const std::uint64_t key_hash = HashKey(placement, mesh);
  Snapshot& snapshot = snapshots_[mesh.object];
  snapshot.walk = walk_;
  if (snapshot.key_hash == key_hash) return snapshot;

  // Reads the old geometry hash and bounds, so it must come before they are overwritten below.
  changes.Remove(snapshot);
  snapshot.key_hash = key_hash;
  snapshot.geometry_hash = HashGeometry(placement, mesh);
  snapshot.receives = use_ == Use::kView && mesh.projector == nullptr;
  // A gate box masks its own projector's beam too.
  snapshot.owner = slide == nullptr ? mesh.projector : nullptr;
  // Depends on snapshot.receives being set already.
  CopyGeometry(mesh, slide, snapshot);
  changes.Add(snapshot);
  return snapshot;
}

void LumaScene::CopyGeometry(const VisibleMesh& mesh, const host::SelectionTag* slide,
                             Snapshot& snapshot) {
  snapshot.bounds = {};
  snapshot.triangles.clear();
  snapshot.triangles.reserve(2 * mesh.polygons.size());
  snapshot.polygons.clear();
  if (snapshot.receives) snapshot.polygons.reserve(mesh.polygons.size());
  for (std::int32_t i = 0; i < std::ssize(mesh.polygons); ++i) {
    const host::CPolygon& polygon = mesh.polygons[i];
    std::optional<SceneQuad> corners = WorldCorners(mesh, polygon);
    if (!corners) continue;
    // Stored before the loop below converts the corners in place, because receivers keep scene
    // coordinates.
    if (snapshot.receives) snapshot.polygons.push_back(*corners);
    for (Vector3D& corner : *corners) {
      corner = SceneToLumaFrame(corner);
      snapshot.bounds.Add(corner);
    }
    // The slide's polygons make no triangles and so block nothing, but the bounds already include
    // them.
    if (slide != nullptr && slide->IsSelected(i)) continue;
    const auto& [a, b, c, d] = *corners;
    snapshot.triangles.push_back({{a, b, c}});
    // A triangle repeats its third index: (0, 1, 2, 3) gives 0-1-2 and 0-2-3, whereas (0, 1, 2, 2)
    // gives only 0-1-2.
    if (polygon.c != polygon.d) snapshot.triangles.push_back({{a, c, d}});
  }
}

int LumaScene::UpdateShadowMasks(LumaBeamSet& set,
                                 std::span<const host::BaseObject* const> projectors) {
  std::vector<Occluder> occluders;
  occluders.reserve(in_walk_order_.size());
  for (const Snapshot* snapshot : in_walk_order_) {
    if (snapshot->triangles.empty()) continue;
    occluders.push_back({snapshot->owner, snapshot->bounds, snapshot->triangles});
  }
  const std::vector<ProjectorKey> keys(projectors.begin(), projectors.end());
  return masks_.Update(set, keys, occluders, kMaskResolution);
}

// Counts a receiver even if none of its polygons was usable; ReceivingPolygons leaves such a mesh
// out.
std::int64_t LumaScene::ReceiverCount() const {
  return std::ranges::count_if(in_walk_order_, &Snapshot::receives);
}

std::vector<QuadMesh> LumaScene::ReceivingPolygons(const LumaBeamSet& set, bool unlit_too) const {
  std::vector<QuadMesh> meshes;
  for (const Snapshot* snapshot : in_walk_order_) {
    if (!snapshot->polygons.empty() && (unlit_too || MayLightPolygonsIn(set, snapshot->bounds))) {
      meshes.emplace_back(snapshot->polygons);
    }
  }
  return meshes;
}

void LumaScene::Reset() {
  // These pointers lead into snapshots_, so they go first.
  in_walk_order_.clear();
  snapshots_.clear();
  masks_.Clear();
}

}  // namespace kavel
