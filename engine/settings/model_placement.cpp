/*
 * Translates the placement of a model's parts from metres and model axes into projector settings.
 * One placement is resolved for the body and lens together, and three helpers copy it; the meshes
 * follow, supplied by `share`. Optional values are written only if their flag is set, so the
 * settings must be fresh: otherwise values from an earlier model would remain beside a cleared
 * flag.
 */
#include "engine/settings/model_placement.h"

#include "engine/geometry/casing_placement.h"
#include "engine/math/units.h"
#include "engine/settings/casing_sizes.h"

namespace kavel {
namespace {

void CopyBody(const ProceduralModelPlacement& placement, ProjectorSettings& settings) {
  // A size is an extent and not a point, so it is scaled without negating z. A depth of 0.5 m
  // becomes 50 cm, not -50.
  settings.BodySize = placement.body_size * kCentimetresPerMetre;
  settings.HasBodyCenter = placement.has_body_center;
  if (placement.has_body_center) settings.BodyCenter = ModelPointToHost(placement.body_center);
  settings.HasBodyBase = placement.has_body_base;
  if (placement.has_body_base) settings.BodyBase = ModelPointToHost(placement.body_base);
  settings.BodyBoxOrigin = ModelPointToHost(placement.body_box_origin);
  settings.BasePivot = ModelPointToHost(placement.base_pivot);
}

void CopyLens(const ProceduralModelPlacement& placement, ProjectorSettings& settings) {
  settings.HasLensGeometry = placement.has_lens_geometry;
  if (placement.has_lens_geometry) {
    settings.LensDiameter = placement.lens_diameter * kCentimetresPerMetre;
    settings.LensProtrusion = placement.lens_protrusion * kCentimetresPerMetre;
  }
  settings.HasMeshShift = placement.has_mesh_shift;
  if (placement.has_mesh_shift) settings.MeshShift = ModelPointToHost(placement.mesh_shift);
  settings.HasProjDir = placement.has_proj_dir;
  // A direction has no unit, so only z changes sign and its length is kept: (0, 0, 1) becomes (0,
  // 0, -1).
  if (placement.has_proj_dir) settings.ProjDir = ModelDirectionToHost(placement.proj_dir);
  settings.FallbackLens = placement.fallback_lens;
  if (placement.fallback_lens) {
    // The placement supplies only lens sizes here, so the body sizes come from a default
    // ProceduralBody.
    const CasingParametersCm fallback = CasingInCentimetres({}, placement.fallback_lens_params);
    settings.FallbackBody = fallback.Body;
    settings.FallbackLensParams = fallback.Lens;
  }
}

void CopyCasing(const ProceduralModelPlacement& placement, ProjectorSettings& settings) {
  settings.HasProceduralBody = placement.has_procedural_body;
  settings.HasProceduralLens = placement.has_procedural_lens;
  // One procedural part is enough to copy the sizes of both; the two flags tell which part is
  // procedural.
  if (!placement.has_procedural_body && !placement.has_procedural_lens) return;
  const ProceduralCasing& casing = placement.procedural;
  const CasingParametersCm sizes = CasingInCentimetres(casing.body, casing.lens);
  settings.CasingBody = sizes.Body;
  settings.CasingLens = sizes.Lens;
  // The placement already holds the lens frame, so it is converted and not computed again.
  settings.CasingExit = ScaledLensExitCm(casing.frame);
  settings.BuildLens = casing.build_lens;
  settings.Mount = ModelPointToHost(casing.mount);
}

}  // namespace

SharedMesh MakeSharedMesh(const ModelMesh& mesh) {
  return std::make_shared<const MeshArrays>(MeshToHostArrays(mesh, kCentimetresPerMetre));
}

void ApplyDbModelPlacement(ProjectorSettings& settings, const ModelMesh* body,
                           const ModelMesh* lens,
                           const std::function<SharedMesh(const ModelMesh&)>& share) {
  const ProceduralModelPlacement placement = ResolveProceduralModel(body, lens);
  CopyBody(placement, settings);
  CopyLens(placement, settings);
  CopyCasing(placement, settings);
  settings.HasBodyMesh = placement.has_body_mesh;
  // `body` may be null, so the flag must be tested before the pointer is used. The same holds for
  // the lens below.
  if (placement.has_body_mesh) settings.BodyMesh = share(*body);
  settings.HasLensMesh = placement.has_lens_mesh;
  if (placement.has_lens_mesh) settings.LensMesh = share(*lens);
}

}  // namespace kavel
