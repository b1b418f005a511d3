/*
 * Opens a scene and collects, for each top-level projector, its handle, its draw model and, if it
 * has a cone, illuminance probes and meter readings. The probes evaluate the cone directly, while
 * the readings go through a LuxMeasure that is shared by all projectors. The lit area of the whole
 * document is computed last, with a LuxMeasure of its own. The scene is declared first and so
 * outlives both meters.
 */
#include "calculations/beam/scene_dump.h"

#include "calculations/beam/draw_model_json.h"
#include "calculations/beam/scene_file.h"
#include "calculations/beam/scene_lit_area.h"
#include "calculations/vector_json.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/projector/projector.h"
#include "plugin/projector/view/handles.h"

namespace kavel {
namespace {

// Shares of the screen distance, and of the picture's width and height from its centre.
constexpr double kProbeDepths[] = {0.02, 0.3, 1.0, 1.6};
// The edge is at 0.5, so 0.45 tests just inside the picture and 0.6 just outside.
constexpr double kProbeColumns[] = {-0.6, -0.45, -0.25, 0.0, 0.25, 0.45, 0.6};
constexpr double kProbeRows[] = {-0.6, -0.4, 0.0, 0.4, 0.6};
// The meter is read in the picture's middle row only, at the screen distance.
constexpr double kMeterColumns[] = {-0.25, 0.0, 0.25};

// The throw ratio is passed in separately because it is the object's stored parameter and not
// derived from the cone.
Json ConeToJson(const ProjectorCone& cone, double stored_throw_ratio) {
  return {{"world", MatrixToJson(cone.world)},
          {"sw", cone.sw},
          {"aspect", cone.aspect},
          {"d_scr", cone.d_scr},
          {"h", cone.h},
          {"v", cone.v},
          {"lumens", cone.lumens},
          {"aperture", cone.aperture},
          {"tr", stored_throw_ratio}};
}

// Each point is measured twice: from the cone, and from the beam that the luma map makes of it.
Json Probes(const ProjectorCone& cone) {
  const LumaBeamSource luma = LumaBeamFromCone(cone);
  Json probes = Json::array();
  for (const double depth : kProbeDepths) {
    for (const double u : kProbeColumns) {
      for (const double v : kProbeRows) {
        const host::Vector point = PointInBeam(cone, depth, u, v);
        const std::optional<BeamLux> hit = IlluminanceAtPoint(cone, point);
        // The beam works in the engine's frame, so the point is converted; IlluminanceAtPoint
        // takes the host point as it is.
        const std::optional<double> beam_lux =
            BeamLuxAtPoint(luma.source, luma.beam.world_to_beam, ToDreulPoint(point));
        const BeamLux light = hit.value_or(BeamLux());
        // A row is hit, lux, distance and beam lux, by position. The flag tells a miss of the cone
        // from a zero, whereas a miss of the beam is written as 0 lux. There are 4 * 7 * 5 = 140
        // rows, with the picture's row varying fastest.
        probes.push_back({hit.has_value(), light.lux, light.distance, beam_lux.value_or(0)});
      }
    }
  }
  return probes;
}

Json ReadingToJson(const LuxReading& reading, bool occlusion) {
  Json rows = Json::array();
  for (const LuxContribution& row : reading.contributions) {
    rows.push_back({row.name, row.lux, row.distance_cm, row.mm_per_px});
  }
  return {{"occlusion", occlusion}, {"total", reading.total_lux}, {"rows", rows}};
}

Json MeterReadings(LuxMeasure& meter, const host::BaseDocument* document,
                   const ProjectorCone& cone) {
  Json readings = Json::array();
  for (const double u : kMeterColumns) {
    // Each point is read without and then with occlusion, so the readings come in pairs: 3 columns
    // give 6. Reading() must be taken before the next MeasureAt, as both use the same meter.
    for (const bool occlusion : {false, true}) {
      meter.MeasureAt(document, PointInBeam(cone, 1, u, 0), occlusion);
      readings.push_back(ReadingToJson(meter.Reading(), occlusion));
    }
  }
  return readings;
}

Json DumpProjector(host::BaseObject& object, LuxMeasure& meter) {
  Json dump = {{"name", ToStdString(object.GetName())}};
  ProjectorRecords* records = RecordsOf(&object);
  // Without records there is nothing to place or draw, and the entry holds the name alone.
  if (records == nullptr) return dump;

  const Placement placement = PlacementOf(object, *records);
  const ProjectorSettings* record = records->cache.Current();
  const host::HandleInfo handle = GetProjectorHandle(placement, record, Handle::kWidthDrag);
  dump["handle"] = {{"position", VectorToJson(handle.position)},
                    {"direction", VectorToJson(handle.direction)}};
  dump["draw"] = DrawModelJson(placement, record);
  // Set before the cone is looked up, so a projector that is not lit has an explicit null here and
  // no "probes" or "meter" key.
  dump["cone"] = nullptr;
  if (const std::optional<ProjectorCone> cone = GatherLitProjectorSource(&object)) {
    dump["cone"] = ConeToJson(*cone, Get(placement.data, PROJECTOR_THROW_RATIO));
    dump["probes"] = Probes(*cone);
    dump["meter"] = MeterReadings(meter, object.GetDocument(), *cone);
  }
  return dump;
}

}  // namespace

Json SceneProbeDump(const std::string& path) {
  const OpenedScene scene(path);
  LuxMeasure meter;
  Json projectors = Json::array();
  for (host::BaseObject* projector : scene.TopLevelProjectors()) {
    projectors.push_back(DumpProjector(*projector, meter));
  }
  // A fresh LuxMeasure keeps the area independent of any state left by the point readings above.
  LuxMeasure area_meter;
  const LitArea lit = ComputeLitArea(area_meter, scene.Document());
  return {{"path", path},
          {"projectors", projectors},
          {"lit_area", {{"area", lit.litArea}, {"approximate", lit.approximate}}}};
}

}  // namespace kavel
