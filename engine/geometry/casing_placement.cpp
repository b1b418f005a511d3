/*
 * Works out where a projector's body and lens go, combining catalogue meshes, procedural presets
 * and built-in defaults. ResolveProceduralModel first measures the body and then any lens mesh,
 * recording what it finds as flags in one placement. If either part is a preset, those flags
 * become the inputs of ResolveProceduralDbCasing, whose results then overwrite the measured ones.
 * Whatever is still missing at the end gets a fallback, so the steps must keep this order.
 */
#include "engine/geometry/casing_placement.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/math/unit_vector.h"

namespace kavel {
namespace {

// Keeps the protrusion above zero for a flat lens mesh or a lens with no effective length.
constexpr double kLeastProtrusion = 1e-5;
// One centimetre. A body dimension at or below this counts as unknown, and a measured lens
// diameter is raised to it.
constexpr double kLeastSize = 0.01;

Vector3D ToVector(const ModelMesh::Point& p) {
  return {p[0], p[1], p[2]};
}

// A lens's reference points have x as forward; a quarter turn about y aligns them with the mesh.
Vector3D QuarterTurned(const ModelMesh::Point& p) {
  // The cosine is a tiny residue rather than an exact zero, so the turn is in effect (x, y, z) to
  // (-z, y, x): forward (1, 0, 0) becomes (0, 0, 1).
  const double c = std::cos(std::numbers::pi / 2);
  return {p[0] * c - p[2], p[1], p[0] + p[2] * c};
}

bool HasGeometry(const ModelMesh* mesh) {
  return mesh && !mesh->vertices.empty() && !mesh->faces.empty();
}

bool IsPreset(const ModelMesh* mesh, ProceduralPreset::Kind kind) {
  return mesh && mesh->isProcedural && mesh->procedural.kind == kind;
}

struct Bounds {
  explicit Bounds(const ModelExtents& extents)
      : min(ToVector(extents.min)),
        max(ToVector(extents.max)),
        size(max - min),
        center((min + max) * 0.5) {}

  // The order matters: members are initialized as declared, and size and center are computed from
  // min and max.
  Vector3D min, max, size, center;
};

// Needs the clamped body and the finished lens frame in `casing`. If no lens is built, the mount
// is set so that the frame's lens offset meets the centre of the lens mesh and the mount's z is
// the rear of that mesh: a lens centred at x = 0.3 with cx = 0.1 puts the mount at x = 0.2.
Vector3D MountOf(const CasingInputs& inputs, const ProceduralCasing& casing) {
  if (!casing.build_lens) {
    if (!inputs.lens_mesh_bounds) return {};
    const Bounds lens(*inputs.lens_mesh_bounds);
    return {lens.center.x - casing.frame.cx, lens.center.y - casing.frame.cy, lens.min.z};
  }
  // A built lens on a measured body mesh attaches to the middle of its front face. With a
  // procedural body, or no body at all, the origin is the mount.
  if (inputs.body_preset || !inputs.body_center) return {};
  return *inputs.body_center + Vector3D{0, 0, casing.body.depth / 2};
}

// Falls back to the mesh's extent if the preset gives no size.
double KnownSize(double preset, double extent) {
  // The preset is also kept if the extent is no better, so that SizeOr can still replace it:
  // preset 0 with extent 0.5 gives 0.5, but preset 0 with extent 0.005 stays 0.
  return preset > kLeastSize || !(extent > kLeastSize) ? preset : extent;
}

double SizeOr(double size, double otherwise) {
  return size > kLeastSize ? size : otherwise;
}

void PlaceBody(const ModelMesh* body, ProceduralModelPlacement& placement) {
  Vector3D size;
  if (IsPreset(body, ProceduralPreset::kProjector)) {
    placement.has_procedural_body = true;
    size = {body->procedural.width, body->procedural.height, body->procedural.depth};
  }
  // This also runs for a preset that carries geometry; PlaceProceduralParts later clears
  // has_body_mesh for it.
  if (HasGeometry(body)) {
    const Bounds bounds(ComputeModelExtents(*body));
    size = {KnownSize(size.x, bounds.size.x), KnownSize(size.y, bounds.size.y),
            KnownSize(size.z, bounds.size.z)};
    placement.has_body_mesh = placement.has_body_center = placement.has_body_base = true;
    placement.body_center = bounds.center;
    placement.body_base = {bounds.center.x, bounds.min.y, bounds.center.z};
  }
  // `body_size` still holds the defaults here, and each axis falls back alone: a mesh of 0.6 by
  // 0.005 by 1.0 gives 0.6 by 0.4 by 1.0.
  const Vector3D standard = placement.body_size;
  placement.body_size = {SizeOr(size.x, standard.x), SizeOr(size.y, standard.y),
                         SizeOr(size.z, standard.z)};
}

void PlaceLensMesh(const ModelMesh& lens, ProceduralModelPlacement& placement) {
  if (HasGeometry(&lens)) {
    const Vector3D size = Bounds(ComputeModelExtents(lens)).size;
    placement.has_lens_mesh = placement.has_lens_geometry = true;
    // The smaller side counts, so a lens of 0.12 by 0.15 has a diameter of 0.12.
    placement.lens_diameter = std::max(std::min(size.x, size.y), kLeastSize);
    placement.lens_protrusion = std::max(size.z, kLeastProtrusion);
  }
  // The anchor is read even if the mesh has no geometry, so has_mesh_shift can be set without
  // has_lens_mesh.
  if (!lens.hasBoxOrigin) return;
  placement.has_box_origin = placement.has_mesh_shift = true;
  placement.box_origin = QuarterTurned(lens.boxOrigin);
  placement.mesh_shift = -placement.box_origin;
  if (!lens.hasProjectionDirection) return;
  // The projection direction is stored as a point, so the anchor is subtracted after both have had
  // the same turn. If the two nearly coincide, there is no direction and has_proj_dir stays false.
  const Vector3D way = QuarterTurned(lens.projectionDirection) - placement.box_origin;
  if (const auto direction = UnitVector(way, 1e-6)) {
    placement.has_proj_dir = true;
    placement.proj_dir = *direction;
  }
}

void PlaceProceduralParts(const ModelMesh* body, const ModelMesh* lens,
                          ProceduralModelPlacement& placement) {
  CasingInputs inputs;
  // The flags stand in for null checks: each one is set only after its mesh was found to be
  // non-null.
  if (placement.has_procedural_body) inputs.body_preset = BodyOfPreset(body->procedural);
  if (placement.has_procedural_lens) inputs.lens_preset = lens->procedural.lens;
  inputs.fallback_body_size = placement.body_size;
  if (placement.has_body_center) inputs.body_center = placement.body_center;
  if (placement.has_lens_mesh) inputs.lens_mesh_bounds = ComputeModelExtents(*lens);
  inputs.has_lens_mesh = placement.has_lens_mesh;

  // The result is stored in the placement, and the reference reads that stored copy.
  const ProceduralCasing& casing = placement.procedural = ResolveProceduralDbCasing(inputs);
  if (casing.build_body) {
    placement.has_body_mesh = false;
    placement.has_body_center = placement.has_body_base = true;
    placement.body_center = casing.body_center;
    placement.body_base = casing.body_base;
  }
  if (casing.build_lens) {
    placement.has_lens_mesh = false;
    placement.has_mesh_shift = placement.has_proj_dir = placement.has_lens_geometry = true;
    // Replaces any shift that PlaceLensMesh took from the anchor of a lens without geometry.
    placement.mesh_shift = casing.mesh_shift;
    placement.proj_dir = casing.proj_dir;
    placement.lens_diameter = casing.lens_diameter;
    placement.lens_protrusion = casing.lens_protrusion;
  }
}

void PlaceFallbackLens(ProceduralModelPlacement& placement) {
  placement.fallback_lens = true;
  ProceduralLensGeometry& lens = placement.fallback_lens_params;
  lens.l2 = lens.l3 = lens.l1;
  // The exit lies l1 in front of the origin, 0.05 m by default. The lens axes are right-handed,
  // with z pointing against the projection direction.
  placement.fallback_lens_frame = {.l1_eff = lens.l1,
                                   .lens_exit = {0, 0, lens.l1},
                                   .proj_dir = {0, 0, 1},
                                   .lens_origin = {},
                                   .lens_axis_x = {1, 0, 0},
                                   .lens_axis_y = {0, -1, 0},
                                   .lens_axis_z = {0, 0, -1}};
}

}  // namespace

ProceduralCasing ResolveProceduralDbCasing(const CasingInputs& inputs) {
  ProceduralCasing casing;
  const Vector3D& size = inputs.fallback_body_size;
  // Without a body preset, the fallback size still serves as the body against which the lens is
  // clamped and placed.
  casing.body = inputs.body_preset.value_or(ProceduralBody{size.x, size.y, size.z});
  if (inputs.lens_preset) casing.lens = *inputs.lens_preset;
  casing.build_body = inputs.body_preset.has_value();
  // A procedural body without a lens mesh gets a lens too, using the default parameters if there
  // is no lens preset.
  casing.build_lens = inputs.lens_preset || (!inputs.has_lens_mesh && inputs.body_preset);
  // The order is fixed: the frame is computed from the clamped values, and the mount from the
  // frame.
  ClampBodyAndLens(casing.body, casing.lens);
  casing.frame = ComputeLensExit(casing.body, casing.lens);
  casing.mount = MountOf(inputs, casing);
  if (casing.build_body) {
    // The mount is the centre of the front face, so the body extends towards negative z: with a
    // depth of 1.1 its centre is 0.55 behind the mount.
    const double back = -casing.body.depth / 2;
    casing.body_center = casing.mount + Vector3D{0, 0, back};
    casing.body_base = casing.mount + Vector3D{0, -casing.body.height / 2, back};
    casing.body_box_origin = casing.mount;
  }
  if (casing.build_lens) {
    casing.has_mesh_shift = casing.has_proj_dir = true;
    // With the mount at z = 0.5 and the exit 0.05 further on, the shift is -0.55 in z.
    casing.mesh_shift = -(casing.mount + casing.frame.lens_exit);
    casing.proj_dir = casing.frame.proj_dir;
    casing.lens_diameter = casing.lens.diameter;
    casing.lens_protrusion = std::max(casing.frame.l1_eff, kLeastProtrusion);
  }
  return casing;
}

ProceduralModelPlacement ResolveProceduralModel(const ModelMesh* body, const ModelMesh* lens) {
  ProceduralModelPlacement placement;
  PlaceBody(body, placement);
  placement.has_procedural_lens = IsPreset(lens, ProceduralPreset::kLens);
  if (lens && !placement.has_procedural_lens) PlaceLensMesh(*lens, placement);
  const bool lens_mesh_found = placement.has_lens_mesh;
  if (placement.has_procedural_body || placement.has_procedural_lens) {
    PlaceProceduralParts(body, lens, placement);
  }
  // Also true for a procedural body, since has_body_mesh has been cleared by then.
  placement.fallback_body = !placement.has_body_mesh;
  const Vector3D half = placement.body_size * 0.5;
  // Without a known centre, the lens face is taken to be at the origin; the default size gives a
  // pivot of (0, -0.2, -0.55).
  placement.base_pivot = {0, -half.y, -half.z};
  if (placement.has_body_center) {
    placement.body_box_origin = placement.body_center + Vector3D{0, 0, half.z};
    placement.base_pivot = placement.body_base;
  }
  // Reached only if neither part is a preset and the lens is null or has no geometry.
  if (!lens_mesh_found && !placement.procedural.build_lens) PlaceFallbackLens(placement);
  return placement;
}

}  // namespace kavel
