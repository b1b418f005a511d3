/*
 * Samples both sRGB curves into tables on first use, and answers with the nearest entry, without
 * interpolation. The tables are function-local statics, so concurrent first calls still build each
 * one once.
 */
#include "engine/card/srgb_tables.h"

#include <array>
#include <cmath>

#include "engine/math/unit_range.h"
#include "engine/pictures/colour_ramp.h"

namespace kavel {
namespace {

// `size` evenly spaced values of a function on 0..1.
template <class Value, int size>
class CurveTable {
 public:
  explicit CurveTable(Value (*curve)(double)) {
    for (int i = 0; i < size; ++i) values_[i] = curve(i / kLast);
  }

  // Clamping first keeps the index within the table. With 1024 entries, 0.5 gives 511.5 + 0.5,
  // entry 512.
  Value Nearest(double x) const { return values_[static_cast<int>(ClampToUnit(x) * kLast + 0.5)]; }

 private:
  // A double, so that i / kLast is not an integer division.
  static constexpr double kLast = size - 1;
  std::array<Value, size> values_;
};

std::uint8_t EncodeSrgb(double linear) {
  return UnitToByte(linear <= 0.0031308 ? 12.92 * linear
                                        : 1.055 * std::pow(linear, 1 / 2.4) - 0.055);
}

}  // namespace

double SRGBToLinear(double x) {
  static const CurveTable<double, 1024> table(SrgbToLinear);
  return table.Nearest(x);
}

std::uint8_t LinearToSrgb8(double x) {
  static const CurveTable<std::uint8_t, 4096> table(EncodeSrgb);
  return table.Nearest(x);
}

}  // namespace kavel
