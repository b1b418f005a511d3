/*
 * Derives a projector's beam and its lens's ratio range from one placement, then writes out the
 * frame, the screen, the picture, the stack's frusta and the range markers. The same `record`,
 * null or not, goes to each step that takes one, so that all of them describe the same projector.
 */
#include "calculations/beam/draw_model_json.h"

#include "calculations/vector_json.h"
#include "plugin/projector/view/beam_model.h"

namespace kavel {
namespace {

Json QuadToJson(const HostCorners& corners) {
  Json quad = Json::array();
  for (const host::Vector& corner : corners) quad.push_back(VectorToJson(corner));
  return quad;
}

Json MarkersToJson(const std::array<HostCorners, 2>& frames) {
  return Json::array({QuadToJson(frames[0]), QuadToJson(frames[1])});
}

}  // namespace

Json DrawModelJson(const Placement& placement, const ProjectorSettings* record) {
  // Comes first because the stack's frusta and both sets of markers are built from it.
  const BeamModel beam = ReadBeamModel(placement, record);
  const RatioSpan ratios = ReadLensRange(placement.data, record).ratios;
  Json apexes = Json::array();
  for (const Frustum& unit : StackFrusta(placement.data, record, beam)) {
    apexes.push_back({{"apex", VectorToJson(unit.apex)}, {"c", QuadToJson(unit.corners)}});
  }
  return {{"draw_mat", MatrixToJson(beam.frame)},
          {"d_scr", beam.distance},
          {"tr_min", ratios.low},
          {"tr_max", ratios.high},
          {"screen", QuadToJson(beam.Screen())},
          {"far", QuadToJson(beam.Picture())},
          {"apexes", apexes},
          {"markers_width", MarkersToJson(RangeFrames(beam, ratios, false))},
          {"markers_l", MarkersToJson(RangeFrames(beam, ratios, true))}};
}

}  // namespace kavel
