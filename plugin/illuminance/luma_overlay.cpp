/*
 * Keeps the measured cells of the luma map between redraws and draws them into a view. Update
 * reads the settings, collects the projectors and walks the scene every time, but calls Rebuild
 * only if these inputs differ from those in built_. Rebuild works in a fixed order: shadow masks,
 * then the cells measured with them, then their colours. Drawing follows in any case, so a mere
 * camera move costs the walk and the drawing but no measuring.
 */
#include "plugin/illuminance/luma_overlay.h"

#include <array>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <string>
#include <utility>

#include "engine/base/number_text.h"
#include "host/loop/parallel.h"
#include "host/system/system.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/host_values.h"
#include "plugin/base/luma_map_switch.h"
#include "plugin/illuminance/luma_settings.h"

namespace kavel {
namespace {

constexpr std::int32_t kCellZOffset = 6;
constexpr char kBudgetWarning[] =
    "[LumaMap] overlay budget reached: the map is coarser than asked. Raise \"Detail (cell "
    "size)\", lower \"Edge Refinement\", or hide geometry. (The rendered map is per-pixel and "
    "unaffected.)";

template <class Work>
double MillisecondsFor(const Work& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
      .count();
}

// Empty unless a developer asks for statistics.
const std::string& StatisticsFile() {
  // Read once, so a later change of the environment has no effect.
  static const std::string path = [] {
    const char* value = std::getenv("KAVEL_LUMA_STATS_FILE");
    return value == nullptr ? "" : value;
  }();
  return path;
}

// A parallel view is seen from far away.
Vector3D EyeOf(const host::BaseDraw& view) {
  // The eye goes this far back along the camera's viewing axis, so that the directions to the
  // tiles become nearly equal, as a parallel projection needs.
  constexpr double kFar = 1e6;
  const host::Projection projection = view.GetProjection();
  const host::Matrix& camera = projection.Camera();
  return ToVector3D(projection.IsParallel() ? camera.off - camera.v3 * kFar : camera.off);
}

}  // namespace

LumaMapOverlay::LumaMapOverlay() : cells_(host::ForEachIndex) {}

void LumaMapOverlay::Update(const host::BaseDocument* document, host::BaseDraw* view) {
  if (document == nullptr || view == nullptr) return;
  std::optional<LumaMapSettings> settings;
  if (WantsLightMap(*view)) settings = ReadDocumentLumaMapSettings(document);
  // Empty both when the view has the map off and when the settings cannot be read.
  if (!settings) return Reset();
  // The snapshots are keyed by object addresses, which mean nothing in another document.
  if (document != document_) Reset();
  document_ = document;

  LitProjectors projectors = CollectLitProjectorSources(document);
  Inputs inputs = {.settings = std::move(*settings),
                   .linear_colour = document->IsLinearWorkflow(),
                   .beams_hash = HashBeams(projectors)};
  statistics_.walk_ms = MillisecondsFor([&] { inputs.scene_hash = scene_.Refresh(document); });
  // After a reset built_ is empty and equals no inputs, so the next update rebuilds. It is filled
  // before the call because Rebuild reads the settings from it.
  if (inputs != built_) {
    built_ = std::move(inputs);
    Rebuild(projectors);
  }

  statistics_.draw_ms = MillisecondsFor([&] {
    DrawCells(*view);
    legend_view_ = built_->settings.show_legend ? view : nullptr;
    if (legend_view_ != nullptr) DrawLegend(*view);
  });
  AppendStatisticsLine();
}

void LumaMapOverlay::Reset() {
  document_ = nullptr;
  legend_view_ = nullptr;
  built_.reset();
  scene_.Reset();
  cells_.Clear();
}

void LumaMapOverlay::Rebuild(LitProjectors& projectors) {
  LumaBeamSet& set = projectors.beam_set;
  const LumaMapSettings& settings = built_->settings;
  // The walk was timed before this, so its time is carried over. The fields not named here go back
  // to 0.
  statistics_ = {.rebuilds = statistics_.rebuilds + 1,
                 .beams = std::ssize(set.beams),
                 .receivers = scene_.ReceiverCount(),
                 .gather_ms = statistics_.walk_ms,
                 .walk_ms = statistics_.walk_ms};
  statistics_.maps_ms = MillisecondsFor([&] {
    if (!settings.shadows) return scene_.DropShadowMasks();
    statistics_.maps_rebuilt = scene_.UpdateShadowMasks(set, projectors.objects);
  });

  statistics_.sample_ms = MillisecondsFor([&] {
    std::vector<std::uint64_t> beam_keys;
    // A mask can be redrawn while its projector stays as it was, for instance because an occluder
    // moved. The serial makes the beam's key change then too, which is why the masks have to be
    // updated first.
    for (std::size_t i = 0; i < set.beams.size(); ++i) {
      const std::uint64_t mask_serial = scene_.MaskSerial(projectors.objects[i]);
      beam_keys.push_back(HashBeam(projectors, i).Mix(mask_serial).Value());
    }
    cells_.BuildCells(scene_.ReceivingPolygons(set, settings.show_unlit), {set, beam_keys},
                      settings);
  });
  cells_.ColourCells(settings, built_->linear_colour);

  // The flag is set only once the map is partial, so the warning appears a single time in the
  // overlay's life.
  if (cells_.GetSummary().partial && !std::exchange(budget_warned_, true)) {
    host::ConsoleWarn(kBudgetWarning);
  }
}

void LumaMapOverlay::DrawCells(host::BaseDraw& view) const {
  // The count is tested first: Reset empties built_ along with the cells, so built_ may be read
  // only where cells exist.
  if (cells_.GetSummary().cells == 0 || built_->settings.opacity <= 0) return;
  view.SetMatrix_Matrix(nullptr, host::Matrix(), kCellZOffset);
  view.SetLightList(-1);
  // An opacity of 0.5 gives -127, since 127.5 is cut off, and full opacity gives 0.
  view.SetTransparency(-static_cast<std::int32_t>((1 - built_->settings.opacity) * 255));
  const Vector3D eye = EyeOf(view);
  cells_.ForEachTile([&](const MeasuredTile& tile) {
    // The lift depends on the eye and is worked out while drawing, so the stored cells stay valid
    // when the camera moves.
    const Vector3D lift = tile.LiftFor(eye);
    for (const LumaCell& cell : tile.cells) {
      std::array<host::Vector, 4> points;
      std::array<host::Vector, 4> colours;
      for (std::size_t i = 0; i < points.size(); ++i) {
        points[i] = ToHostVector(cell.corners[i].position + lift);
        colours[i] = ToHostColour(cell.colours[i]);
      }
      view.DrawPolygon(points, colours);
    }
  });
  view.SetTransparency(0);
  view.SetLightList(0);
  view.SetMatrix_Matrix(nullptr, host::Matrix());
}

void LumaMapOverlay::AppendStatisticsLine() const {
  if (StatisticsFile().empty()) return;
  const Statistics& s = statistics_;
  const LumaCells::Summary& built = cells_.GetSummary();
  const std::pair<const char*, std::int64_t> counts[] = {
      {"rebuilds", s.rebuilds},   {"beams", s.beams},     {"maps_rebuilt", s.maps_rebuilt},
      {"receivers", s.receivers}, {"tasks", built.tiles}, {"measured", built.measured},
      {"samples", built.samples}, {"cells", built.cells}};
  const std::pair<const char*, double> times[] = {{"gather_ms", s.gather_ms},
                                                  {"walk_ms", s.walk_ms},
                                                  {"maps_ms", s.maps_ms},
                                                  {"sample_ms", s.sample_ms},
                                                  {"draw_ms", s.draw_ms}};
  std::string line;
  // The brackets build a string first, as key + "=" alone would add two pointers. A line starts
  // like rebuilds=3 beams=2, and its last space becomes the line break.
  for (const auto& [key, count] : counts) line += key + ("=" + std::to_string(count) + " ");
  for (const auto& [key, time] : times) line += key + ("=" + FixedNumberText(time, 3) + " ");
  line.back() = '\n';
  std::ofstream(StatisticsFile(), std::ios::app) << line;
}

}  // namespace kavel
