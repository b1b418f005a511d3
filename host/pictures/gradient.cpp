/*
 * Stores gradients as custom parameter data and samples them by position. The editable state is
 * the mode and the knots; ToData and FromData copy just these two, and the data type reads and
 * writes them in files. Sampling works on a separate sorted copy that InitRender makes, so later
 * edits to the knots show only after another InitRender.
 */
#include "host/pictures/gradient.h"

#include <algorithm>
#include <cmath>

#include "host/system/faults.h"
#include "host/values/custom_data.h"

namespace host {
namespace {

Vector ColourOf(const GradientKnot& knot) {
  return knot.colour * knot.brightness;
}

// Remaps 0..1 so that `bias` maps to 0.5.
double Bend(double x, double bias) {
  // A bias of 0.25 gives the exponent 0.5, so 0.25 maps to 0.5; a bias of 0.5 gives 1 and changes
  // nothing. The clamp keeps the logarithm finite and away from zero.
  return std::pow(x, std::log(0.5) / std::log(std::clamp(bias, 0.01, 0.99)));
}

struct StoredGradient {
  GradientMode mode = GradientMode::kColour;
  std::vector<GradientKnot> knots;

  friend bool operator==(const StoredGradient&, const StoredGradient&) = default;
};

constexpr CustomType<StoredGradient> kStoredGradient{kGradientDataType};

class GradientDataType final : public RecordDataType<StoredGradient> {
 public:
  GradientDataType() : RecordDataType(kStoredGradient, "GRADIENT") {}

 private:
  // Gradients have no order.
  int CompareRecords(const StoredGradient& a, const StoredGradient& b) const override {
    // Tells equal from different only; the sign means nothing, so it cannot be used for sorting.
    return a == b ? 0 : 1;
  }

  // The knots follow the mode without a count. The field order must match ReadRecord.
  bool WriteRecord(const StoredGradient& gradient, HyperFile& file) const override {
    return file.WriteBool(gradient.mode == GradientMode::kAlpha) &&
           std::ranges::all_of(gradient.knots, [&file](const GradientKnot& knot) {
             return file.WriteVector(knot.colour) && file.WriteFloat64(knot.brightness) &&
                    file.WriteFloat64(knot.position) && file.WriteFloat64(knot.bias) &&
                    file.WriteInt32(knot.interpolation);
           });
  }

  bool ReadRecord(StoredGradient& gradient, HyperFile& file, std::int32_t) const override {
    bool alpha = false;
    if (!file.ReadBool(alpha)) return false;
    gradient.mode = alpha ? GradientMode::kAlpha : GradientMode::kColour;
    // The end of the data ends the list, so nothing can be stored after the knots. Data that stops
    // inside a knot makes the read fail.
    while (!file.AtEnd()) {
      GradientKnot knot;
      if (!file.ReadVector(knot.colour) || !file.ReadFloat64(knot.brightness) ||
          !file.ReadFloat64(knot.position) || !file.ReadFloat64(knot.bias) ||
          !file.ReadInt32(knot.interpolation)) {
        return false;
      }
      gradient.knots.push_back(knot);
    }
    return true;
  }
};

}  // namespace

std::unique_ptr<CustomDataTypeClass> MakeGradientDataType() {
  return std::make_unique<GradientDataType>();
}

std::unique_ptr<Gradient> Gradient::Alloc() {
  if (FailsNow(Fault::kGradient)) return nullptr;
  return std::unique_ptr<Gradient>(new Gradient);
}

std::unique_ptr<Gradient> Gradient::FromData(const GeData& value) {
  const StoredGradient* stored = GetCustomData(value, kStoredGradient);
  // Null covers both a value of another type and a failed Alloc.
  std::unique_ptr<Gradient> gradient = stored == nullptr ? nullptr : Alloc();
  if (gradient == nullptr) return nullptr;
  gradient->mode = stored->mode;
  gradient->knots = stored->knots;
  return gradient;
}

GeData Gradient::ToData() const {
  return MakeCustomData(kStoredGradient, StoredGradient{mode, knots});
}

bool Gradient::InitRender(const BaseDocument*) {
  if (FailsNow(Fault::kGradientRender)) return false;
  by_position_ = knots;
  // Stable, so knots at the same position keep their order in `knots`, which decides the colours
  // on either side of a hard step.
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
  // Here left.position <= position < next->position, so the divisor is positive and the ratio is
  // at least 0 and below 1. Between knots at 0.2 and 0.6, position 0.3 gives 0.25, which a left
  // bias of 0.25 bends to 0.5.
  const double share =
      Bend((position - left.position) / (next->position - left.position), left.bias);
  return ColourOf(left) + (ColourOf(*next) - ColourOf(left)) * share;
}

}  // namespace host
