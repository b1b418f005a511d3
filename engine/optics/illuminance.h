// The one formula for illuminance. A projector's flux counts as spread evenly over its picture, on
// a surface that faces it. Thread-safe.
#pragma once

namespace kavel {

// In lux. WidthForLux is the inverse.
inline double LuxOnArea(double lumens, double square_metres) {
  return lumens / square_metres;
}

}  // namespace kavel
