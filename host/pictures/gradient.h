// Gradients that the user edits by knots.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "host/values/vector.h"

namespace host {

class BaseDocument;

struct GradientKnot {
  Vector colour = Vector(1);
  double brightness = 1;
  double position = 0;
  double bias = 0.5;               // where between this knot and the next half of the change lies
  std::int32_t interpolation = 0;  // kept with the knot; every kind mixes evenly

  friend bool operator==(const GradientKnot&, const GradientKnot&) = default;
};

enum class GradientMode : std::int32_t { kColour = 0, kAlpha = 1 };

class Gradient {
 public:
  // Null when it cannot be made.
  static std::unique_ptr<Gradient> Alloc();

  GradientMode mode = GradientMode::kColour;
  std::vector<GradientKnot> knots;  // in any order

  // Makes it ready to be sampled in a render of `document`. False when it cannot be.
  bool InitRender(const BaseDocument* document);
  void FreeRender() { by_position_.clear(); }
  // Black without knots; beyond the outermost knots their colours hold. After InitRender, on any
  // thread.
  Vector ColourAt(double position) const;

 private:
  Gradient() = default;
  std::vector<GradientKnot> by_position_;
};

}  // namespace host
