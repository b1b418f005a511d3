/*
 * Keeps one shadow mask per projector and redraws those that are out of date. Update drops the
 * records of projectors that are gone, points the set at the masks, collects the stale ones and
 * draws them through the loop. Geometry changes are noticed only through MarkChanged, so a moved
 * object needs both its old and its new box reported before the next Update.
 */
#include "engine/luma/mask_cache.h"

#include <algorithm>
#include <cassert>

namespace kavel {
namespace {

// Neighbours in a mesh's list are mostly neighbours in space, so a run of them has a small box.
constexpr std::size_t kTrianglesPerRun = 128;

// An occluder in runs, so that a beam draws only its own part of a large mesh.
struct SplitOccluder {
  // Points at the caller's occluder, which must outlive the split.
  const Occluder* whole = nullptr;
  std::vector<BoundingBox> run_bounds = {};

  std::span<const ShadowTriangle> Run(std::size_t index) const {
    const auto rest = whole->triangles.subspan(index * kTrianglesPerRun);
    return rest.first(std::min(rest.size(), kTrianglesPerRun));
  }
};

SplitOccluder Split(const Occluder& occluder) {
  SplitOccluder split = {&occluder};
  // Rounds up: 300 triangles make 3 runs, the last with 44.
  split.run_bounds.resize((occluder.triangles.size() + kTrianglesPerRun - 1) / kTrianglesPerRun);
  for (std::size_t i = 0; i < split.run_bounds.size(); ++i) {
    BoundingBox bounds;
    for (const ShadowTriangle& triangle : split.Run(i)) {
      for (const Vector3D& vertex : triangle.vertices) bounds.Add(vertex);
    }
    split.run_bounds[i] = bounds;
  }
  return split;
}

// A lit point at the picture's edge reads a texel whose centre may lie just outside the picture.
LumaBeam WidenedByATexel(LumaBeam beam, std::int32_t resolution) {
  const double factor = 1 + 4.0 / resolution;
  beam.width_per_depth *= factor;
  beam.height_per_depth *= factor;
  return beam;
}

void DrawOccluders(ShadowMask& mask, const LumaBeam& beam, ProjectorKey projector,
                   std::span<const SplitOccluder> occluders) {
  const LumaBeam reach = WidenedByATexel(beam, mask.resolution);
  for (const SplitOccluder& occluder : occluders) {
    // The null check keeps a null key from matching occluders without an owner, which block every
    // beam.
    const bool own = projector != nullptr && occluder.whole->owner == projector;
    if (own || !beam.MayTouchBox(occluder.whole->bounds)) continue;
    for (std::size_t i = 0; i < occluder.run_bounds.size(); ++i) {
      if (reach.MayTouchBox(occluder.run_bounds[i])) {
        RasteriseShadowTriangles(mask, beam, occluder.Run(i));
      }
    }
  }
}

}  // namespace

int ShadowMaskCache::Update(LumaBeamSet& set, std::span<const ProjectorKey> projectors,
                            std::span<const Occluder> occluders, std::int32_t resolution) {
  // The keys must also be distinct: two beams with one key would share a record, and the loop
  // could draw both into the same mask at once.
  assert(projectors.size() == set.beams.size());
  // A projector that comes back later gets a fresh record with serial 0, so its mask is drawn
  // again.
  std::erase_if(records_, [&](const auto& entry) {
    return std::ranges::find(projectors, entry.first) == projectors.end();
  });

  struct Redraw {
    std::size_t beam;
    ShadowMask* mask;
  };
  std::vector<Redraw> redraws;
  set.masks.clear();
  for (std::size_t i = 0; i < set.beams.size(); ++i) {
    Record& record = records_[projectors[i]];
    // Later insertions into the unordered_map do not move its elements, so this pointer and those
    // in redraws stay good.
    set.masks.push_back(&record.mask);
    if (IsCurrent(record, set.beams[i], resolution)) continue;
    // Stored after IsCurrent, which compares the beam with the hash of the last drawing.
    record.beam_hash = HashLumaBeam(set.beams[i]);
    record.serial = next_serial_++;
    redraws.push_back({i, &record.mask});
  }
  // Cleared once every beam has been tested against the boxes. Doing it earlier would leave later
  // beams with outdated shadows.
  changed_boxes_.clear();

  std::vector<SplitOccluder> in_reach;
  for (const Occluder& occluder : occluders) {
    const auto touches = [&](const Redraw& redraw) {
      return set.beams[redraw.beam].MayTouchBox(occluder.bounds);
    };
    // An occluder is split once, however many redraws it touches, and not at all if it touches
    // none.
    if (std::ranges::any_of(redraws, touches)) in_reach.push_back(Split(occluder));
  }

  const auto count = static_cast<int>(redraws.size());
  // The calls may run at the same time: each changes its own mask and just reads the set, the keys
  // and the split occluders.
  loop_(count, [&](int i) {
    const auto [beam, mask] = redraws[i];
    mask->Reset(resolution);
    DrawOccluders(*mask, set.beams[beam], projectors[beam], in_reach);
  });
  return count;
}

bool ShadowMaskCache::IsCurrent(const Record& record, const LumaBeam& beam,
                                std::int32_t resolution) const {
  // Serial 0 marks a record that has just been created. The hash covers the lumens too, so a
  // change of brightness also causes a redraw.
  return record.serial != 0 && record.beam_hash == HashLumaBeam(beam) &&
         record.mask.resolution == resolution &&
         std::ranges::none_of(changed_boxes_,
                              [&](const BoundingBox& box) { return beam.MayTouchBox(box); });
}

std::uint64_t ShadowMaskCache::SerialOf(ProjectorKey projector) const {
  const auto found = records_.find(projector);
  return found == records_.end() ? 0 : found->second.serial;
}

void ShadowMaskCache::Clear() {
  records_.clear();
  // The pending boxes can go too, since without records the next Update draws every mask anyway.
  changed_boxes_.clear();
}

}  // namespace kavel
