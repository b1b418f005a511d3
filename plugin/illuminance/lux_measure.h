// Point readings of illuminance: which projectors light a point, what lies under the pointer, and
// what blocks a beam. World space, centimetres. Main thread; queries fill a cache.
#pragma once

#include <optional>

#include "engine/luma/lux_reading.h"
#include "host/viewport/view.h"
#include "plugin/base/scene_rays.h"
#include "plugin/illuminance/lit_projectors.h"

namespace kavel {

class LuxMeasure {
 public:
  // Replaces the reading, unless the document is null. With `occlusion`, projectors whose beam is
  // blocked do not count.
  void MeasureAt(const host::BaseDocument* document, const host::Vector& point, bool occlusion);
  const LuxReading& Reading() const { return reading_; }

  // The nearest visible surface at that pixel of the view.
  std::optional<SurfaceHit> PickSurfacePoint(const host::BaseDraw& view, Point2 pixel) {
    return rays_.FindSeen(view, pixel);
  }

  // Whether something casts a shadow between the two points. Slides do not, nor does the body of
  // the projector `emitter`. False for a null document.
  bool IsSegmentOccluded(const host::BaseDocument* document, const host::Vector& from,
                         const host::Vector& to, const host::BaseObject* emitter = nullptr);

  // The same test between the projectors' lenses and points in the engine's frame. It refers to
  // this object and to its arguments.
  LightSourceFilter OcclusionFilter(const host::BaseDocument* document,
                                    const LitProjectors& projectors);

  // Forgets the reading and frees the cache.
  void Clear();

 private:
  SceneRays rays_;
  LuxReading reading_;
};

}  // namespace kavel
