// The test card as a texture: its colour at a UV point of a surface. Any thread; no allocation.
#pragma once

#include <optional>

#include "engine/card/built_card.h"
#include "engine/math/vector3d.h"

namespace kavel {

// The card repeats outside 0..1.
struct CardUv {
  Point2 point;
  Point2 derivative;  // the size of one output sample; 0 when the renderer does not know it
};

// Where a ray hit a quad whose u runs from 0 at `a` to 1 at `b`, and whose v runs from 1 at `a` to
// 0 at `d`, as a projector's slide is mapped. All in one frame.
struct CardSurfaceHit {
  Vector3D ray_start;
  Vector3D point;
  Vector3D a;
  Vector3D b;
  Vector3D d;
  double pixel_size = 0;  // of one output pixel at the hit
};

// The size of one output pixel in card pixels, for renderers that give no UV derivatives. Returns
// nullopt when the hit is degenerate, or when the quad is not mapped as described above.
std::optional<double> EstimateCardFootprint(const CardLayout& layout, const Point2& uv,
                                            const CardSurfaceHit& hit);

// A sample of a render. `estimate` is that of EstimateCardFootprint, if one was made.
Rgb ShadeCardInRender(const BuiltTestCard& card, const CardUv& uv, std::optional<double> estimate);
// A sample of a view or a material preview.
Rgb ShadeCardInViewport(const BuiltTestCard& card, const CardUv& uv);

}  // namespace kavel
