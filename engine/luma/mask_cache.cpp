#include "engine/luma/mask_cache.h"

#include <algorithm>
#include <cassert>

namespace kavel {
namespace {

void DrawOccluders(ShadowMask& mask, const LumaBeam& beam, ProjectorKey projector,
                   std::span<const Occluder> occluders) {
  for (const Occluder& occluder : occluders) {
    const bool own = projector != nullptr && occluder.owner == projector;
    if (!own && beam.MayTouchBox(occluder.bounds)) {
      RasteriseShadowTriangles(mask, beam, occluder.triangles);
    }
  }
}

}  // namespace

int ShadowMaskCache::Update(LumaBeamSet& set, std::span<const ProjectorKey> projectors,
                            std::span<const Occluder> occluders, std::int32_t resolution) {
  assert(projectors.size() == set.beams.size());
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
    set.masks.push_back(&record.mask);
    if (IsCurrent(record, set.beams[i], resolution)) continue;
    record.beam_hash = HashLumaBeam(set.beams[i]);
    record.serial = next_serial_++;
    redraws.push_back({i, &record.mask});
  }
  changed_boxes_.clear();

  const auto count = static_cast<int>(redraws.size());
  loop_(count, [&](int i) {
    const auto [beam, mask] = redraws[i];
    mask->Reset(resolution);
    DrawOccluders(*mask, set.beams[beam], projectors[beam], occluders);
  });
  return count;
}

bool ShadowMaskCache::IsCurrent(const Record& record, const LumaBeam& beam,
                                std::int32_t resolution) const {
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
  changed_boxes_.clear();
}

}  // namespace kavel
