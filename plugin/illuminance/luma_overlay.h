// The luma map in a view: coloured cells that float just above the lit surfaces, and their legend.
// It is a preview with a bounded cost; renders are painted per pixel by the video post. The thread
// that draws the view.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/luma/luma_cells.h"
#include "host/viewport/view.h"
#include "plugin/base/overlay_box.h"
#include "plugin/illuminance/lit_projectors.h"
#include "plugin/illuminance/luma_scene.h"

namespace kavel {

// One per document.
class LumaMapOverlay {
 public:
  struct Statistics {
    std::int64_t rebuilds = 0;
    // Of the last rebuild.
    std::int64_t beams = 0;
    std::int64_t maps_rebuilt = 0;
    std::int64_t receivers = 0;
    double gather_ms = 0;
    double maps_ms = 0;
    double sample_ms = 0;
    // Of the last update.
    double walk_ms = 0;
    double draw_ms = 0;
  };

  LumaMapOverlay();

  // Draws the map, after rebuilding what has changed. Frees it instead if the view or the render
  // settings have it switched off. Does nothing if either argument is null.
  void Update(const host::BaseDocument* document, host::BaseDraw* view);
  void Reset();

  // Draws the cells of the last update again, without the legend.
  void DrawCells(host::BaseDraw& view) const;

  // Whether the last update drew the legend, and into this view.
  bool HasLegendIn(const host::BaseDraw& view) const { return legend_view_ == &view; }
  const LumaCells& Cells() const { return cells_; }
  const Statistics& GetStatistics() const { return statistics_; }

 private:
  // Everything that the cells depend on. The camera is not among it.
  struct Inputs {
    LumaMapSettings settings;
    bool linear_colour = false;
    std::uint64_t beams_hash = 0;
    std::uint64_t scene_hash = 0;

    friend bool operator==(const Inputs&, const Inputs&) = default;
  };

  void Rebuild(LitProjectors& projectors);
  void DrawLegend(host::BaseDraw& view) const;
  void AppendStatisticsLine() const;

  const host::BaseDocument* document_ = nullptr;  // compared only
  const host::BaseDraw* legend_view_ = nullptr;   // compared only
  std::optional<Inputs> built_;
  LumaScene scene_;
  LumaCells cells_;
  // These two outlast a reset.
  Statistics statistics_;
  bool budget_warned_ = false;
};

// Invalid while the view is not on screen.
LegendLayout LumaLegendLayout(const host::BaseDraw& view, const OverlayPlacement& placement);

// What is at that pixel, with the legend where the preferences place it. Nothing for a null view or
// one that does not show the legend.
OverlayHit LumaLegendHitTest(const LumaMapOverlay& overlay, const host::BaseDraw* view,
                             std::int32_t x, std::int32_t y);

}  // namespace kavel
