// The surface that the benchmarks shine on.
#pragma once

#include "host/scene/polygon_object.h"

namespace kavel {

// One mesh of that many quads, centred in its XY plane and facing -Z. Lengths are in centimetres.
inline host::Owned<host::PolygonObject> MakeWall(int columns, int rows, double width,
                                                 double height) {
  const int stride = columns + 1;
  auto wall = host::PolygonObject::Alloc(stride * (rows + 1), columns * rows);
  host::Vector* point = wall->GetPointW();
  host::CPolygon* polygon = wall->GetPolygonW();
  for (int i = 0; i < wall->GetPointCount(); ++i) {
    const int column = i % stride;
    const int row = i / stride;
    point[i] = {width * column / columns - width / 2, height / 2 - height * row / rows, 0};
    if (column > 0 && row > 0) *polygon++ = {i - stride - 1, i - stride, i, i - 1};
  }
  wall->Message(host::MSG_UPDATE);
  return wall;
}

}  // namespace kavel
