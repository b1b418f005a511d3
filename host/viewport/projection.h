// How a camera turns points of the world into pixels of a view, and back. Plain values; any thread.
#pragma once

#include "host/values/matrix.h"

namespace host {

// Where a view shows its picture, in pixels of the view, y down.
struct ViewFrame {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  friend bool operator==(const ViewFrame&, const ViewFrame&) = default;
};

struct CameraLens {
  double focus = 36;  // mm, as the aperture
  double aperture = 36;
  double offset_x = 0;  // image widths, to the right
  double offset_y = 0;  // image heights, down
};

// A place on the screen is x, y and the depth: centimetres in front of the camera, 0 or less
// behind it.
class Projection {
 public:
  Projection(const Matrix& camera, const CameraLens& lens, const ViewFrame& frame, bool parallel);

  bool IsParallel() const { return parallel_; }

  // Camera space: x right, y up, z forward.
  Vector WorldToCamera(const Vector& point) const { return to_camera_ * point; }
  // A point right beside the camera has no place; it is put into the middle of the picture.
  Vector CameraToScreen(const Vector& point) const;
  Vector WorldToScreen(const Vector& point) const { return CameraToScreen(WorldToCamera(point)); }
  Vector ScreenToWorld(const Vector& place) const;

  // The size that one pixel has in the world at that depth.
  double PixelSize(double depth) const;

 private:
  Matrix camera_;  // of normalised axes: depths are centimetres of the world
  Matrix to_camera_;
  bool parallel_;
  double middle_x_;
  double middle_y_;
  double scale_;  // pixels for each unit across at depth 1
};

}  // namespace host
