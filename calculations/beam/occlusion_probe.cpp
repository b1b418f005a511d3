/*
 * Opens a scene and sends shadow rays from each top-level projector's lens to a grid of points in
 * and around its beam. A projector that yields no cone is reported with a null cone and skipped.
 * One LuxMeasure serves the whole run; it is declared after the OpenedScene and so is destroyed
 * before the document closes.
 */
#include "calculations/beam/occlusion_probe.h"

#include <optional>
#include <string>

#include "calculations/beam/scene_file.h"
#include "calculations/calculation.h"
#include "calculations/vector_json.h"
#include "plugin/base/host_values.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// As fractions of the screen distance, the picture's width and its height.
constexpr double kDepths[] = {-0.3, -0.05, 0.004, 0.01, 0.03, 0.1, 0.3, 1.0, 1.5};
// 0.5 is the picture's edge, so the entries at 0.7 lie outside the beam on purpose.
constexpr double kColumns[] = {-0.7, -0.5, -0.3, 0, 0.3, 0.5, 0.7};
constexpr double kRows[] = {-0.7, -0.4, 0, 0.4, 0.7};

Json ReadingToJson(const LuxReading& reading) {
  Json rows = Json::array();
  for (const LuxContribution& light : reading.contributions) {
    rows.push_back(Json::array({light.name, light.lux}));
  }
  return {{"total", reading.total_lux}, {"rows", rows}};
}

Json ProbeProjector(const host::BaseObject& projector, LuxMeasure& measure) {
  Json entry = {{"name", ToStdString(projector.GetName())}};
  const std::optional<ProjectorCone> cone = GatherLitProjectorSource(&projector);
  if (!cone) {
    entry["cone"] = nullptr;
    return entry;
  }
  const host::BaseDocument* document = projector.GetDocument();
  const host::Vector lens = cone->world.off;
  entry["lens_exit"] = VectorToJson(lens);
  // Depth is the outermost loop and row the innermost, which fixes the order of the flat result
  // lists: 9 depths, 7 columns and 5 rows give 315 entries each.
  for (const double d : kDepths) {
    for (const double u : kColumns) {
      for (const double v : kRows) {
        const host::Vector point = PointInBeam(*cone, d, u, v);
        // The same segment is tested with and without the projector as its emitter. Both lists
        // grow in step, so equal indexes mean the same point.
        entry["occluded_as_emitter"].push_back(
            measure.IsSegmentOccluded(document, lens, point, &projector));
        entry["occluded_no_emitter"].push_back(measure.IsSegmentOccluded(document, lens, point));
        // The exact comparisons hold because the values come straight from the literals in the
        // tables. Two depths and seven columns leave 14 meter readings.
        if (v != 0 || (d != 0.1 && d != 1.0)) continue;
        measure.MeasureAt(document, point, true);
        entry["meter"].push_back(ReadingToJson(measure.Reading()));
      }
    }
  }
  return entry;
}

}  // namespace

Json OcclusionSceneProbe(const Json& input) {
  const std::string path = JsonTextAt(input, "path");
  const OpenedScene scene(path);
  LuxMeasure measure;
  Json projectors = Json::array();
  for (const host::BaseObject* projector : scene.TopLevelProjectors()) {
    projectors.push_back(ProbeProjector(*projector, measure));
  }
  return {{"path", path}, {"projectors", projectors}};
}

}  // namespace kavel
