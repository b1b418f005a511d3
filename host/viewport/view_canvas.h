// A canvas behind a camera: polygons and lines of the world are cut off, projected and sorted by
// depth; those of the screen lie over them. One thread.
#pragma once

#include <memory>
#include <span>

#include "host/values/string.h"
#include "host/viewport/canvas.h"
#include "host/viewport/projection.h"

namespace host {

struct PaintedCorner {
  Vector point;  // in camera space, or in pixels
  Vector colour = Vector(1);
  double u = 0;
  double v = 0;
};

struct PaintedLook {
  CanvasTexture* texture = nullptr;
  double opacity = 1;
  bool depth_test = true;
  double lift = 0;  // towards the camera, as a share of the depth
};

class ViewCanvas {
 public:
  // Shows nothing that is nearer than `nearest`.
  ViewCanvas(const Projection& projection, const ViewFrame& frame, double nearest);

  const Projection& GetProjection() const { return projection_; }

  // Three or four corners.
  void FillPolygon(std::span<const PaintedCorner> corners, const PaintedLook& look);
  void DrawLine(const Vector& from, const Vector& to, const Vector& colour,
                const PaintedLook& look);

  void FillScreenPolygon(std::span<const PaintedCorner> corners, const PaintedLook& look);
  // From pixel to pixel, both included.
  void DrawScreenLine(const Vector& from, const Vector& to, const Vector& colour, double opacity);
  void DrawScreenText(int x, int y, const String& text, const Vector& colour, double opacity);

  // With the view's pixel (0, 0) at its top left. Null when it cannot be made.
  std::unique_ptr<BaseBitmap> Picture() const { return canvas_.Picture(); }

 private:
  CanvasCorner Project(const PaintedCorner& corner, double lift) const;
  void FillFan(std::span<const CanvasCorner> corners, const CanvasPaint& paint);
  void FillStroke(const CanvasCorner& from, const CanvasCorner& to, const CanvasPaint& paint);

  Projection projection_;
  double nearest_;
  Canvas canvas_;
};

}  // namespace host
