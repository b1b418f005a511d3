// Camera projection from world points to view pixels and back. Plain values; any thread.
#pragma once

#include "host/scene/camera.h"
#include "host/values/matrix.h"
#include "host/values/ray.h"

namespace host {

// The rectangle in which a view shows its image, in view pixels, y down.
struct ViewFrame {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  friend bool operator==(const ViewFrame&, const ViewFrame&) = default;
};

// A screen position is x, y and depth. Depth is in centimetres in front of the camera, so it is 0
// or less behind it.
class Projection {
 public:
  Projection(const Matrix& camera, const CameraLens& lens, const ViewFrame& frame, bool parallel);

  bool IsParallel() const { return parallel_; }
  // With unit axes.
  const Matrix& Camera() const { return camera_; }

  // Camera space: x right, y up, z forward.
  Vector WorldToCamera(const Vector& point) const { return to_camera_ * point; }
  // A point in the camera's own plane cannot be projected and maps to the centre of the image.
  Vector CameraToScreen(const Vector& point) const;
  Vector WorldToScreen(const Vector& point) const { return CameraToScreen(WorldToCamera(point)); }
  Vector ScreenToWorld(const Vector& place) const;
  // The world points that show at (x, y). Distances along the ray are depths.
  Ray RayThrough(double x, double y) const;

  // The world size of one pixel at that depth.
  double PixelSize(double depth) const;

 private:
  Matrix camera_;  // axes normalised, so that depths are world centimetres
  Matrix to_camera_;
  bool parallel_;
  double middle_x_;
  double middle_y_;
  double scale_;  // pixels per unit at depth 1
};

}  // namespace host
