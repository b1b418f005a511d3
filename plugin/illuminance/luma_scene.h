// An incremental snapshot of the geometry that receives and blocks projector light, with the shadow
// masks of the beams. Any thread that may read the scene, one at a time.
#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/luma/mask_cache.h"
#include "engine/luma/tile_layout.h"
#include "plugin/base/visible_meshes.h"

namespace kavel {

class LumaScene {
 public:
  // A render has its own visibility, and needs no copy of the receivers since it paints per pixel.
  enum class Use { kView, kRender };

  explicit LumaScene(Use use = Use::kView);

  // Walks the document, copying only meshes that changed. Returns a hash of all it found.
  std::uint64_t Refresh(const host::BaseDocument* document);

  // Gives the beams their masks, redrawing the stale ones, and returns how many those were.
  // `projectors` has one object per beam. The masks live until the next change of the masks.
  int UpdateShadowMasks(LumaBeamSet& set, std::span<const host::BaseObject* const> projectors);
  // Call instead while shadows are off.
  void DropShadowMasks() { masks_.Clear(); }
  // Changes whenever the projector's mask is redrawn; 0 without one.
  std::uint64_t MaskSerial(const host::BaseObject* projector) const {
    return masks_.SerialOf(projector);
  }

  // Meshes inside projectors block light but do not receive the map.
  std::int64_t ReceiverCount() const;
  // The receivers' polygons in document order, valid until the next Refresh or Reset. Unless
  // `unlit_too`, receivers that no beam can reach are left out.
  std::vector<QuadMesh> ReceivingPolygons(const LumaBeamSet& set, bool unlit_too) const;

  void Reset();

 private:
  struct Snapshot {
    std::uint64_t walk = 0;           // the last one that found the mesh
    std::uint64_t key_hash = 0;       // cheap; changes whenever the geometry may have
    std::uint64_t geometry_hash = 0;  // of all points and polygons
    bool receives = false;
    const host::BaseObject* owner = nullptr;  // the projector whose beam it does not block
    BoundingBox bounds;
    std::vector<ShadowTriangle> triangles;  // without the slide
    std::vector<SceneQuad> polygons;        // if it receives
  };
  class Changes;

  const Snapshot& Gather(const VisibleMesh& mesh, Changes& changes);
  static void CopyGeometry(const VisibleMesh& mesh, const host::SelectionTag* slide,
                           Snapshot& snapshot);

  Use use_;
  std::unordered_map<const host::BaseObject*, Snapshot> snapshots_;
  std::vector<const Snapshot*> in_walk_order_;
  std::uint64_t walk_ = 0;
  ShadowMaskCache masks_;
};

}  // namespace kavel
