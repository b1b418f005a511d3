// Decides which parts of a projector use catalogue meshes and which are procedural, and where the
// lens sits. Lengths are in metres, in the frame of lens_placement.h. Pure functions; thread-safe.
#pragma once

#include <optional>

#include "engine/geometry/lens_placement.h"
#include "engine/geometry/model_mesh.h"

namespace kavel {

struct ProceduralCasing {
  ProceduralBody body;
  ProceduralLensGeometry lens = {.l1 = 0.05};
  LensFrame frame;
  bool build_body = false;
  bool build_lens = false;
  Vector3D mount;  // where the procedural parts attach to the model
  Vector3D body_center;
  Vector3D body_base;        // centre of the bottom face
  Vector3D body_box_origin;  // centre of the lens face
  bool has_mesh_shift = false;
  Vector3D mesh_shift;  // moves the lens exit to the origin
  bool has_proj_dir = false;
  Vector3D proj_dir;
  double lens_diameter = 0;
  double lens_protrusion = 0;
};

// The inputs for a model with a procedural body or lens.
struct CasingInputs {
  std::optional<ProceduralBody> body_preset;
  std::optional<ProceduralLensGeometry> lens_preset;
  Vector3D fallback_body_size;
  std::optional<Vector3D> body_center;
  std::optional<ModelExtents> lens_mesh_bounds;
  bool has_lens_mesh = false;
};

ProceduralCasing ResolveProceduralDbCasing(const CasingInputs& inputs);

struct ProceduralModelPlacement {
  Vector3D body_size = {0.8, 0.4, 1.1};
  bool has_body_mesh = false;
  bool has_body_center = false;
  bool has_body_base = false;
  Vector3D body_center;
  Vector3D body_base;
  bool fallback_body = false;  // no body mesh to draw
  Vector3D body_box_origin;    // centre of the lens face
  Vector3D base_pivot;         // centre of the bottom face
  bool has_lens_mesh = false;
  bool has_lens_geometry = false;
  double lens_diameter = 0;
  double lens_protrusion = 0;
  bool has_box_origin = false;
  Vector3D box_origin;  // the anchor defined by the lens mesh
  bool has_mesh_shift = false;
  Vector3D mesh_shift;
  bool has_proj_dir = false;
  Vector3D proj_dir;
  bool has_procedural_body = false;
  bool has_procedural_lens = false;
  ProceduralCasing procedural;
  bool fallback_lens = false;  // a plain straight lens is substituted
  ProceduralLensGeometry fallback_lens_params = {.l1 = 0.05};
  LensFrame fallback_lens_frame;
};

// Either mesh may be null.
ProceduralModelPlacement ResolveProceduralModel(const ModelMesh* body, const ModelMesh* lens);

}  // namespace kavel
