#include "host/pictures/gradient.h"

#include <algorithm>
#include <cmath>

#include "host/system/faults.h"

namespace host {
namespace {

Vector ColourOf(const GradientKnot& knot) {
  return knot.colour * knot.brightness;
}

// Remaps 0..1 so that `bias` maps to 0.5.
double Bend(double x, double bias) {
  return std::pow(x, std::log(0.5) / std::log(std::clamp(bias, 0.01, 0.99)));
}

}  // namespace

std::unique_ptr<Gradient> Gradient::Alloc() {
  if (FailsNow(Fault::kGradient)) return nullptr;
  return std::unique_ptr<Gradient>(new Gradient);
}

bool Gradient::InitRender(const BaseDocument*) {
  if (FailsNow(Fault::kGradientRender)) return false;
  by_position_ = knots;
  std::stable_sort(
      by_position_.begin(), by_position_.end(),
      [](const GradientKnot& a, const GradientKnot& b) { return a.position < b.position; });
  return true;
}

Vector Gradient::ColourAt(double position) const {
  if (by_position_.empty()) return {};
  const auto next =
      std::find_if(by_position_.begin(), by_position_.end(),
                   [position](const GradientKnot& knot) { return knot.position > position; });
  if (next == by_position_.begin()) return ColourOf(*next);
  const GradientKnot& left = *std::prev(next);
  if (next == by_position_.end()) return ColourOf(left);
  const double share =
      Bend((position - left.position) / (next->position - left.position), left.bias);
  return ColourOf(left) + (ColourOf(*next) - ColourOf(left)) * share;
}

}  // namespace host
