// What a camera sees of a scene at a place in its picture, and in which colour. Renders and views
// share it. Any number of threads.
#pragma once

#include <optional>

#include "host/render/render_scene.h"
#include "host/viewport/projection.h"

namespace host {

struct Sighting {
  Ray ray;  // its distances are camera depths
  TriangleHit hit;

  Vector Position() const { return ray.At(hit.distance); }
};

class Tracer {
 public:
  // Sees nothing below the depth `nearest`. `scene` must outlive the tracer.
  Tracer(const RenderScene& scene, const Projection& projection, double nearest, Audience audience);

  // (x, y) in pixels; the centre of the first pixel is (0.5, 0.5).
  std::optional<Sighting> Look(double x, double y) const;
  // Linear under the linear workflow, and not clamped.
  Vector Shade(const Sighting& sighting) const;

 private:
  double CameraLightOn(const Vector& normal, const Ray& ray) const;

  const RenderScene& scene_;
  Projection projection_;
  double nearest_;
  Ray step_x_;  // how the ray changes from one pixel to the next
  Ray step_y_;
  double camera_light_;
  std::optional<Vector> to_modelling_light_;  // in views only
};

}  // namespace host
