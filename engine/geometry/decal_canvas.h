// Draws black line art on one face of a casing texture. Lengths are in centimetres from the face's
// upper left corner unless stated as pixels. Each pixel keeps its darkest value, so drawing order
// does not matter.
#pragma once

#include "engine/math/vector3d.h"
#include "engine/pictures/pixel_buffer.h"

namespace kavel {

struct DecalArea {
  double x0 = 0;
  double y0 = 0;
  double x1 = 0;
  double y1 = 0;

  double Width() const { return x1 - x0; }
  double Height() const { return y1 - y0; }
};

struct DecalScale {
  double pixels_per_cm = 1;
  double line = 1;  // minimum line width, in pixels
};

class DecalCanvas {
 public:
  // The face's pixel rectangle; x1 and y1 are exclusive.
  struct Clip {
    int x0 = 0;
    int y0 = 0;
    int x1 = 0;
    int y1 = 0;
  };

  // `origin` is the face's corner, in centimetres from the image's corner.
  DecalCanvas(GreyImage& image, const Clip& clip, const Point2& origin, const DecalScale& scale)
      : image_(image), clip_(clip), origin_(origin), scale_(scale) {}

  // Strokes lie inside the shape's edge, and their widths are multiples of the line width. Shapes
  // that are too small are skipped.
  void StrokeRoundedRect(const DecalArea& area, double width, double radius);
  void StrokeCircle(const Point2& centre, double radius, double width);
  // Draws with round caps, one line wide unless a width in pixels is given.
  void StrokeSegment(const Point2& a, const Point2& b) { StrokeSegment(a, b, scale_.line); }
  void StrokeSegment(const Point2& a, const Point2& b, double width_pixels);

  // A cross-head screw.
  void DrawScrew(const Point2& centre, double radius);
  // Fills the area with rows of ventilation slots; draws nothing if the area is too small.
  void DrawGrille(const DecalArea& area);

  double PixelsPerCm() const { return scale_.pixels_per_cm; }

 private:
  Point2 ToPixels(const Point2& p) const {
    return {(origin_.x + p.x) * scale_.pixels_per_cm, (origin_.y + p.y) * scale_.pixels_per_cm};
  }
  template <class Coverage>
  void InkSpan(int row, double left, double right, const Coverage& coverage);
  template <class Coverage>
  void InkBox(const Point2& low, const Point2& high, const Coverage& coverage);

  GreyImage& image_;
  Clip clip_;
  Point2 origin_;
  DecalScale scale_;
};

}  // namespace kavel
