/*
 * Gathers a document's lit projectors and visible meshes, converts the meshes to world-space
 * triangles in the engine's frame, and has ClipLitPolygons compute the lit area with shadows from
 * the given LuxMeasure.
 */
#include "calculations/beam/scene_lit_area.h"

#include <vector>

#include "plugin/base/frame_conversions.h"

namespace kavel {
namespace {

ReceiverMesh ToReceiverMesh(const VisibleMesh& mesh) {
  ReceiverMesh receiver;
  for (const host::Vector& point : mesh.points) {
    // The mesh's world matrix is in host space, so it is applied before the conversion to the
    // engine's frame.
    receiver.points.push_back(ToDreulPoint(mesh.world * point));
  }
  for (const auto& [a, b, c, d] : mesh.polygons) {
    receiver.triangles.push_back({a, b, c});
    // A triangle is stored with its last index repeated. (0, 1, 2, 2) gives one triangle, while
    // (0, 1, 2, 3) also gives (0, 2, 3).
    if (c != d) receiver.triangles.push_back({a, c, d});
  }
  return receiver;
}

std::vector<ReceiverMesh> CollectLitObjects(const host::BaseDocument* document) {
  std::vector<ReceiverMesh> receivers;
  ForEachVisibleMesh(document, {.skip_projectors = true}, [&](const VisibleMesh& mesh) {
    // Meshes with a slide selection are left out here, in addition to the projectors that the
    // options skip.
    if (FindSlideSelection(*mesh.object) == nullptr) receivers.push_back(ToReceiverMesh(mesh));
  });
  return receivers;
}

}  // namespace

LitArea ComputeLitArea(LuxMeasure& context, const host::BaseDocument* document) {
  const LitProjectors projectors = CollectLitProjectorSources(document);
  // Returns before the meshes are collected, since nothing can be lit without a source.
  if (projectors.sources.empty()) return {};
  return ClipLitPolygons(projectors.sources, CollectLitObjects(document),
                         context.OcclusionFilter(document, projectors));
}

}  // namespace kavel
