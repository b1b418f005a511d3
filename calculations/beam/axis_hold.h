// Keeps the optical axis of an aimed projector fixed when it is rebuilt. A different model, lens or
// mount moves the base relative to the lens or changes the projection direction, but the picture
// should stay in place. Only calculations use this: in the product, the lens search in
// plugin/projector/optics decides where the body goes. Body space has its origin at the lens; world
// space is right-handed, Z up. Pure functions; thread-safe.
#pragma once

#include <optional>

#include "engine/beam/aim.h"
#include "engine/beam/beam_frame.h"

namespace kavel {

// The body-space values that are compared to decide whether a rebuild must hold the axis.
struct AxisHoldBuildKey {
  Vector3D base_pivot = {};        // includes the mesh shift
  Vector3D proj_dir = {0, -1, 0};  // unit vector

  friend bool operator==(const AxisHoldBuildKey&, const AxisHoldBuildKey&) = default;
};

// A missing or zero direction becomes (0, -1, 0).
AxisHoldBuildKey MakeAxisHoldBuildKey(const Vector3D& base_pivot,
                                      const std::optional<Vector3D>& mesh_shift,
                                      const std::optional<Vector3D>& projection_direction);

// Squared differences above which two keys describe different builds.
struct BuildKeyTolerance {
  double position = 1e-6;
  double direction = 1e-10;
};
bool BuildKeyChanged(const AxisHoldBuildKey& before, const AxisHoldBuildKey& after,
                     const BuildKeyTolerance& tolerance = {});

// The conditions from which ChooseAxisHold decides.
struct AxisHoldGuards {
  bool automatic_switch = false;      // the caller wants the axis held for this change
  bool build_changed = false;         // see BuildKeyChanged
  bool previous_build = false;        // there is an earlier build key
  bool previous_base_placed = false;  // the earlier base position is known
  bool proj_base_mode = false;        // the projector is placed by its base
  bool from_database = false;
  bool target_handle_armed = false;  // a lens anchor is being held
  bool free_from_target = false;     // the projector ignores its target
  bool base_pivot_valid = false;
};

enum class AxisHoldPath { NoHold = 0, MoveBody = 1, SlideLensAnchor = 2 };

// Returns the enumerator's name.
const char* AxisHoldPathName(AxisHoldPath path);

AxisHoldPath ChooseAxisHold(const AxisHoldGuards& guards);

// An aimed projector whose build changes from `before` to `after`.
struct AxisHoldChange {
  BeamFrame aim = {};
  AxisHoldBuildKey before = {};
  AxisHoldBuildKey after = {};
  Vector3D base_world = {};             // base position before the change
  double bank = 0;                      // radians
  std::optional<Vector3D> target = {};  // world space
  AimState aim_state = {};
};

struct HoldAxisPose {
  Vector3D lens_world = {};
  Vector3D base_world = {};
  Matrix4x4 body_rotation = {};
  Vector3D axis_dir = {};  // the old axis, as a unit vector
  bool converged = true;   // the beam hits the target
};

// Moves the body so that its lens stays on the old axis. With a target, re-aims from the new lens
// position; since aiming moves the lens, this repeats up to `iteration_limit` times.
HoldAxisPose SolveHoldAxisPose(const AxisHoldChange& change, int iteration_limit = 8);

struct LensAnchorSlide {
  Vector3D lens_world = {};
  Vector3D axis_dir = {};
  double along = 0;                // how far the anchor slid
  double across_left_to_body = 0;  // remaining base displacement, perpendicular to the axis
  bool slid = false;
};

// Slides the lens anchor along the new axis by the base's displacement along that axis.
LensAnchorSlide ProjectOntoOpticalAxis(const BeamFrame& aim, const AxisHoldBuildKey& before,
                                       const AxisHoldBuildKey& after, const Vector3D& lens_anchor);

}  // namespace kavel
