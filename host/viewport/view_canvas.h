// A canvas with a camera. World polygons and lines are clipped, projected and depth-tested;
// screen-space ones are drawn over them. Not thread-safe.
#pragma once

#include <functional>
#include <memory>
#include <optional>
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
  double lift = 0;      // depth bias, as a fraction of the depth
  bool linear = false;  // see CanvasPaint; ignored in screen space
};

class ViewCanvas {
 public:
  // `nearest` is the near clipping distance.
  ViewCanvas(const Projection& projection, const ViewFrame& frame, double nearest);

  const Projection& GetProjection() const { return projection_; }
  double GetNearest() const { return nearest_; }

  struct Seen {
    double depth = 0;
    Rgb8 colour;
  };
  // Asks `look`, on several threads, what shows at the pixel position of each sample.
  void FillSamples(const std::function<std::optional<Seen>(double x, double y)>& look);

  // Three or four corners.
  void FillPolygon(std::span<const PaintedCorner> corners, const PaintedLook& look);
  void DrawLine(const Vector& from, const Vector& to, const Vector& colour,
                const PaintedLook& look);

  void FillScreenPolygon(std::span<const PaintedCorner> corners, const PaintedLook& look);
  // Includes both end pixels.
  void DrawScreenLine(const Vector& from, const Vector& to, const Vector& colour, double opacity);
  void DrawScreenText(int x, int y, const String& text, const Vector& colour, double opacity);

  // The image's top left is the view's pixel (0, 0). Returns null if allocation fails.
  std::unique_ptr<BaseBitmap> Picture() const { return canvas_.Picture(); }

 private:
  double NearnessAt(double depth) const { return projection_.IsParallel() ? -depth : 1 / depth; }
  CanvasCorner Project(const PaintedCorner& corner, double lift) const;
  void FillFan(std::span<const CanvasCorner> corners, const CanvasPaint& paint);
  void FillStroke(const CanvasCorner& from, const CanvasCorner& to, const CanvasPaint& paint);

  Projection projection_;
  double nearest_;
  Canvas canvas_;
};

}  // namespace host
