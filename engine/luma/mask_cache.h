// The shadow masks of a scene's beams, each redrawn only when its beam or something in its reach
// has changed. Lengths are in metres, Z up. One thread at a time.
#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/luma/beam_set.h"
#include "engine/luma/index_loop.h"

namespace kavel {

// Identifies a projector; compared, never dereferenced.
using ProjectorKey = const void*;

struct Occluder {
  ProjectorKey owner = nullptr;  // the projector whose own beam it does not block, if any
  BoundingBox bounds;
  std::span<const ShadowTriangle> triangles;
};

class ShadowMaskCache {
 public:
  explicit ShadowMaskCache(IndexLoop loop) : loop_(loop) {}

  // Reports that geometry appeared in the box or left it.
  void MarkChanged(const BoundingBox& box) { changed_boxes_.push_back(box); }

  // Points the set at this cache's masks, which stay valid until the next Update or Clear.
  // `projectors` has one distinct key per beam. Returns how many masks were redrawn.
  int Update(LumaBeamSet& set, std::span<const ProjectorKey> projectors,
             std::span<const Occluder> occluders, std::int32_t resolution);

  // Changes exactly when the projector's mask is redrawn; 0 while it has none.
  std::uint64_t SerialOf(ProjectorKey projector) const;

  // Frees all masks. Serials are never reused.
  void Clear();

 private:
  struct Record {
    std::uint64_t beam_hash = 0;
    std::uint64_t serial = 0;
    ShadowMask mask;
  };

  bool IsCurrent(const Record& record, const LumaBeam& beam, std::int32_t resolution) const;

  IndexLoop loop_;
  std::unordered_map<ProjectorKey, Record> records_;
  std::vector<BoundingBox> changed_boxes_;
  std::uint64_t next_serial_ = 1;
};

}  // namespace kavel
