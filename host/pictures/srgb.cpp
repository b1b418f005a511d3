/*
 * Builds the tables behind ColourCoding once for each of its two codings, and decodes picked
 * colours directly with the sRGB formula.
 */
#include "host/pictures/srgb.h"

#include <cmath>

namespace host {
namespace {

double ToLinear(double encoded) {
  return encoded <= 0.04045 ? encoded / 12.92 : std::pow((encoded + 0.055) / 1.055, 2.4);
}

}  // namespace

Vector DecodeSrgb(const Vector& encoded) {
  return {ToLinear(encoded.x), ToLinear(encoded.y), ToLinear(encoded.z)};
}

const ColourCoding& ColourCoding::Get(bool srgb) {
  static const ColourCoding curved(true);
  static const ColourCoding proportional(false);
  return srgb ? curved : proportional;
}

ColourCoding::ColourCoding(bool srgb) {
  const auto value_of = [srgb](double code) { return srgb ? ToLinear(code / 255) : code / 255; };
  for (int code = 0; code < 256; ++code) {
    values_[code] = value_of(code);
    // The value halfway to the next code. For code 255 it lies above 1, so the search below ends
    // within the table.
    upper_bounds_[code] = value_of(code + 0.5);
  }
  std::uint8_t code = 0;
  for (int step = 0; step < kSteps; ++step) {
    while (static_cast<double>(step) / kSteps >= upper_bounds_[code]) ++code;
    first_codes_[step] = code;
  }
}

}  // namespace host
