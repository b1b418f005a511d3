// Gradients defined by user-editable knots.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "host/values/container.h"

namespace host {

class BaseDocument;
class CustomDataTypeClass;

struct GradientKnot {
  Vector colour = Vector(1);
  double brightness = 1;
  double position = 0;
  double bias = 0.5;               // position of the midpoint between this knot and the next
  std::int32_t interpolation = 0;  // stored only; every type interpolates the same way

  friend bool operator==(const GradientKnot&, const GradientKnot&) = default;
};

enum class GradientMode : std::int32_t { kColour = 0, kAlpha = 1 };

inline constexpr std::int32_t kGradientDataType = 1000481;

class Gradient {
 public:
  // Returns null if allocation fails.
  static std::unique_ptr<Gradient> Alloc();

  // As a parameter value of the data type kGradientDataType, "GRADIENT" in descriptions. FromData
  // returns null if the value holds anything else or allocation fails; ToData then returns nil.
  static std::unique_ptr<Gradient> FromData(const GeData& value);
  GeData ToData() const;

  GradientMode mode = GradientMode::kColour;
  std::vector<GradientKnot> knots;  // in any order

  // Prepares the gradient for sampling in a render of `document`. Returns false on failure.
  bool InitRender(const BaseDocument* document);
  void FreeRender() { by_position_.clear(); }
  // Returns black if there are no knots, and the end colours beyond the outermost knots. Call after
  // InitRender; any thread.
  Vector ColourAt(double position) const;

 private:
  Gradient() = default;
  std::vector<GradientKnot> by_position_;
};

// For the host's table of data types.
std::unique_ptr<CustomDataTypeClass> MakeGradientDataType();

}  // namespace host
