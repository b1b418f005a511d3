/*
 * Keeps measured tiles in a cache keyed by hash, so that a new build measures just the tiles it
 * has not seen. BuildCells lays out the tiles, finds or creates their entries, measures the new
 * ones and sums up the result. ColourCells then picks the range from that summary and recolours
 * the entries whose scale has changed. tiles_ points into cache_, whose elements keep their
 * addresses when it grows.
 */
#include "engine/luma/luma_cells.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/base/change_hash.h"

namespace kavel {
namespace {

// Hands the items to the loop in chunks, since one tile is too little work for a task.
template <class Item, class Body>
void ForEachInChunks(IndexLoop loop, const std::vector<Item>& items, const Body& body) {
  const auto count = static_cast<int>(items.size());
  // For 2000 items the chunk is 3, which makes 667 calls, the last with two items.
  const int chunk = std::clamp(count / 512, 1, 16);
  loop((count + chunk - 1) / chunk, [&](int index) {
    for (int i = index * chunk; i < std::min(count, (index + 1) * chunk); ++i) body(items[i]);
  });
}

std::uint64_t HashScale(const LumaMapSettings& settings, const LumaDisplayLimits& range,
                        bool linear) {
  ChangeHash hash;
  for (const Rgb& colour : settings.colour_table) hash.Mix(colour.r).Mix(colour.g).Mix(colour.b);
  return hash.Mix(range.lo).Mix(range.hi).Mix(linear).Value();
}

}  // namespace

void LumaCells::BuildCells(std::span<const QuadMesh> meshes, const LumaLighting& lighting,
                           const LumaMapSettings& settings) {
  if (lighting.set.beams.empty()) return Clear();
  const TileLayout layout = LayOutTiles(meshes, lighting, settings, loop_);

  ++build_;
  tiles_.clear();
  LumaCost spent;
  std::vector<std::pair<const LumaTile*, MeasuredTile*>> to_measure;
  for (const LumaTile& tile : layout.runs | std::views::join) {
    // A tile that occurs twice in one build finds its entry the second time, so it is measured
    // once but counted and listed twice.
    const auto [place, is_new] = cache_.try_emplace(tile.hash);
    Entry& entry = place->second;
    if (is_new) {
      // The cost of the plain grid stands in until the tile is measured, so that the budget below
      // starts from what all tiles need before refinement.
      entry.tile.cost = {.samples = tile.GridSamples(), .cells = tile.GridCells()};
      to_measure.emplace_back(&tile, &entry.tile);
    }
    spent += entry.tile.cost;
    entry.build = build_;
    tiles_.push_back(&entry);
  }
  // Runs after the loop has stamped every tile in use, so no pointer in tiles_ loses its entry.
  std::erase_if(cache_, [this](const auto& each) { return each.second.build != build_; });

  RefinementBudget budget(spent);
  // Each job writes to an entry of its own, because only the tile that created an entry was queued
  // for it. The budget is shared by all jobs.
  ForEachInChunks(loop_, to_measure, [&](const auto& job) {
    *job.second = MeasureTile(*job.first, lighting.set, settings, budget);
  });
  Summarise(layout.coarsened, std::ssize(to_measure));
}

void LumaCells::Summarise(bool coarsened, std::int64_t measured) {
  summary_ = {.tiles = std::ssize(tiles_), .measured = measured, .partial = coarsened};
  for (const Entry* entry : tiles_) {
    summary_.samples += entry->tile.cost.samples;
    summary_.cells += std::ssize(entry->tile.cells);
    summary_.peak_lux = std::max(summary_.peak_lux, entry->tile.peak_lux);
    summary_.partial = summary_.partial || entry->tile.budget_hit;
  }
}

void LumaCells::ColourCells(const LumaMapSettings& settings, bool linear) {
  // With an automatic range a new peak can move the limits, which changes the scale's hash and
  // makes cached tiles stale as well.
  range_ =
      LumaDisplayRange(settings.auto_range, summary_.peak_lux, settings.min_lux, settings.max_lux);
  const std::uint64_t scale = HashScale(settings, range_, linear);
  std::vector<MeasuredTile*> stale;
  for (auto& [hash, entry] : cache_) {
    if (std::exchange(entry.colouring, scale) != scale) stale.push_back(&entry.tile);
  }
  ForEachInChunks(loop_, stale, [&](MeasuredTile* tile) {
    for (LumaCell& cell : tile->cells) {
      for (std::size_t i = 0; i < cell.corners.size(); ++i) {
        // On a range of 0 to 500 lux, 125 lux gives t = 0.25.
        const double t = (cell.corners[i].lux - range_.lo) / (range_.hi - range_.lo);
        const Rgb colour = LumaScaleColour(settings, t);
        cell.colours[i] = linear ? GammaToLinear(colour) : colour;
      }
    }
  });
}

void LumaCells::Clear() {
  // Assigning new containers gives their memory back, where clear() may keep it.
  tiles_ = decltype(tiles_)();
  cache_ = decltype(cache_)();
  summary_ = {};
  range_ = {};
}

}  // namespace kavel
