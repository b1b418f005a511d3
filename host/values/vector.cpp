/*
 * Tiny vectors whose squared length underflows to 0 also become zero.
 */
#include "host/values/vector.h"

namespace host {

Vector Normalized(const Vector& v) {
  const double length = Length(v);
  return length == 0 ? Vector() : v * (1 / length);
}

}  // namespace host
