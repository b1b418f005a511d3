// The pyramid in which a spot or a mapping camera throws a rectangular picture along its +Z axis.
#pragma once

#include <optional>

#include "host/values/matrix.h"

namespace host {

struct PictureCone {
  // A frame that is scaled to 0 contains no point.
  PictureCone(const Matrix& frame, double tangent_x, double tangent_y)
      : to_local(Inverse(WithUnitAxes(frame))), u_scale(0.5 / tangent_x), v_scale(0.5 / tangent_y) {
    if (Dot(frame.v1, Cross(frame.v2, frame.v3)) == 0) to_local = {{}, {}, {}, {}};
  }

  // Where a world point lies in the picture, v downwards, or nullopt outside it.
  std::optional<Vector> Find(const Vector& point) const {
    const Vector local = to_local * point;
    if (!(local.z > 0)) return std::nullopt;
    const Vector uv = Project(local);
    if (!(uv.x >= 0 && uv.x <= 1 && uv.y >= 0 && uv.y <= 1)) return std::nullopt;
    return uv;
  }
  // The same without limits.
  Vector UvAt(const Vector& point) const { return Project(to_local * point); }

  Matrix to_local;
  double u_scale;
  double v_scale;
  Vector axis_uv = {0.5, 0.5, 0};  // where the Z axis meets the picture

 private:
  Vector Project(const Vector& local) const {
    return axis_uv + Vector(u_scale * local.x, -v_scale * local.y, 0) * (1 / local.z);
  }
};

}  // namespace host
