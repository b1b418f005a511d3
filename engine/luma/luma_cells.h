// The coloured cells of the luma map in a view. A build measures and colours only the tiles that
// differ from the last one. Positions are the scene's. One thread at a time.
#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/display/colours.h"
#include "engine/luma/tile_measure.h"

namespace kavel {

class LumaCells {
 public:
  // Of the last build.
  struct Summary {
    std::int64_t tiles = 0;
    std::int64_t measured = 0;  // tiles that did not come from the cache
    std::int64_t samples = 0;   // behind all tiles
    std::int64_t cells = 0;
    double peak_lux = 0;
    bool partial = false;  // a budget made the map coarser than asked
  };

  explicit LumaCells(IndexLoop loop) : loop_(loop) {}
  LumaCells(const LumaCells&) = delete;
  LumaCells& operator=(const LumaCells&) = delete;

  // Call ColourCells afterwards.
  void BuildCells(std::span<const QuadMesh> meshes, const LumaLighting& lighting,
                  const LumaMapSettings& settings);
  // Chooses the range and colours every corner. `linear` converts the colours to linear ones.
  void ColourCells(const LumaMapSettings& settings, bool linear);
  // Frees the cells and the cache.
  void Clear();

  const Summary& GetSummary() const { return summary_; }
  // The illuminance at both ends of the colour scale.
  const LumaDisplayLimits& Range() const { return range_; }

  // Visits the tiles in the order of their polygons.
  template <class Visit>
  void ForEachTile(const Visit& visit) const {
    for (const Entry* entry : tiles_) visit(entry->tile);
  }

 private:
  struct Entry {
    MeasuredTile tile;
    std::uint64_t build = 0;      // the last one that used it
    std::uint64_t colouring = 0;  // the hash of the scale that it was coloured with
  };

  void Summarise(bool coarsened, std::int64_t measured);

  IndexLoop loop_;
  // By the tiles' hashes, so equal tiles share an entry.
  std::unordered_map<std::uint64_t, Entry> cache_;
  std::vector<const Entry*> tiles_;
  std::uint64_t build_ = 0;
  Summary summary_;
  LumaDisplayLimits range_;
};

}  // namespace kavel
