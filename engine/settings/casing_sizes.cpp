/*
 * Converts casing sizes between metres and centimetres through one list of field pairs, which both
 * directions share. Clamping and the lens exit are calculated in metres, so the centimetre form is
 * converted first and the results are converted back. Points and directions also change the sign
 * of z on the way to the host, while sizes are only scaled.
 */
#include "engine/settings/casing_sizes.h"

#include "engine/math/units.h"

namespace kavel {
namespace {

struct CasingMetres {
  ProceduralBody body;
  ProceduralLensGeometry lens;
};

// Calls `visit(centimetres, metres)` for each length of the two forms.
template <class Visit>
void ForEachLength(CasingParametersCm& cm, CasingMetres& metres, const Visit& visit) {
  // A new length must be added here, or it would keep its default after a conversion. The lens
  // type and the rotation are not lengths, so the callers copy them.
  visit(cm.Body.Width, metres.body.width);
  visit(cm.Body.Height, metres.body.height);
  visit(cm.Body.Depth, metres.body.depth);
  visit(cm.Body.LensOffsetX, metres.body.offsetX);
  visit(cm.Body.LensOffsetY, metres.body.offsetY);
  visit(cm.Lens.Diameter, metres.lens.diameter);
  visit(cm.Lens.L1, metres.lens.l1);
  visit(cm.Lens.L2, metres.lens.l2);
  visit(cm.Lens.L3, metres.lens.l3);
}

CasingMetres ToMetres(CasingParametersCm casing) {
  CasingMetres metres;
  ForEachLength(casing, metres,
                [](double cm, double& metre) { metre = cm / kCentimetresPerMetre; });
  metres.lens.type = casing.Lens.Type;
  metres.lens.rotationDeg = casing.Lens.RotationDeg;
  return metres;
}

}  // namespace

Vector3D ModelPointToHost(const Vector3D& metres) {
  // The point (1, 2, 3) in metres becomes (100, 200, -300) in centimetres.
  return ModelDirectionToHost(metres * kCentimetresPerMetre);
}

Vector3D ModelDirectionToHost(const Vector3D& direction) {
  return {direction.x, direction.y, -direction.z};
}

CasingParametersCm CasingInCentimetres(const ProceduralBody& body,
                                       const ProceduralLensGeometry& lens) {
  CasingMetres metres = {body, lens};
  CasingParametersCm casing;
  ForEachLength(casing, metres,
                [](double& cm, double metre) { cm = metre * kCentimetresPerMetre; });
  casing.Lens.Type = lens.type;
  casing.Lens.RotationDeg = lens.rotationDeg;
  return casing;
}

void ClampBodyAndLensCm(CasingParametersCm& casing) {
  CasingMetres clamped = ToMetres(casing);
  ClampBodyAndLens(clamped.body, clamped.lens);
  ForEachLength(casing, clamped, [](double& cm, double metre) {
    // ToMetres did the same division, so a length that the clamp left alone compares equal and is
    // not written. Multiplying it back could change its last bit.
    if (metre != cm / kCentimetresPerMetre) cm = metre * kCentimetresPerMetre;
  });
  casing.Lens.Type = clamped.lens.type;
  casing.Lens.RotationDeg = clamped.lens.rotationDeg;
}

LensExitFrame ScaledLensExitCm(const CasingParametersCm& casing) {
  const CasingMetres metres = ToMetres(casing);
  return ScaledLensExitCm(ComputeLensExit(metres.body, metres.lens));
}

LensExitFrame ScaledLensExitCm(const LensFrame& metres) {
  return {.Cx = metres.cx * kCentimetresPerMetre,
          .Cy = metres.cy * kCentimetresPerMetre,
          .RollRad = metres.roll_rad,
          .L1Eff = metres.l1_eff * kCentimetresPerMetre,
          .LensExit = ModelPointToHost(metres.lens_exit),
          .ExitDir = ModelDirectionToHost(metres.proj_dir)};
}

}  // namespace kavel
