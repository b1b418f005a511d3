// Holding the optical axis of an aimed projector when its build changes: another model, lens or
// mount moves the base against the lens or turns the direction in which the body projects, and the
// picture should stay where it was. Body space has its origin at the lens; the world is
// right-handed, Z up. Pure functions; safe on any thread.
#pragma once

#include <optional>

#include "engine/beam/aim.h"
#include "engine/beam/beam_frame.h"

namespace kavel {

// What decides whether a rebuild has to hold the axis, in body space.
struct AxisHoldBuildKey {
  Vector3D base_pivot = {};        // with the mesh shift
  Vector3D proj_dir = {0, -1, 0};  // unit

  friend bool operator==(const AxisHoldBuildKey&, const AxisHoldBuildKey&) = default;
};

// A direction that is missing or has no length becomes (0, -1, 0).
AxisHoldBuildKey MakeAxisHoldBuildKey(const Vector3D& base_pivot,
                                      const std::optional<Vector3D>& mesh_shift,
                                      const std::optional<Vector3D>& projection_direction);

// Squared differences above which two keys count as different builds.
struct BuildKeyTolerance {
  double position = 1e-6;
  double direction = 1e-10;
};
bool BuildKeyChanged(const AxisHoldBuildKey& before, const AxisHoldBuildKey& after,
                     const BuildKeyTolerance& tolerance = {});

struct AxisHoldGuards {
  bool automatic_switch = false;
  bool build_changed = false;
  bool previous_build = false;
  bool previous_base_placed = false;
  bool proj_base_mode = false;
  bool from_database = false;
  bool target_handle_armed = false;
  bool free_from_target = false;
  bool base_pivot_valid = false;
};

enum class AxisHoldPath { NoHold = 0, MoveBody = 1, SlideLensAnchor = 2 };

// The path's name as it stands above.
const char* AxisHoldPathName(AxisHoldPath path);

AxisHoldPath ChooseAxisHold(const AxisHoldGuards& guards);

// An aimed projector whose build goes from `before` to `after`.
struct AxisHoldChange {
  BeamFrame aim = {};
  AxisHoldBuildKey before = {};
  AxisHoldBuildKey after = {};
  Vector3D base_world = {};             // where the base stood before
  double bank = 0;                      // radians
  std::optional<Vector3D> target = {};  // in the world
  AimState aim_state = {};
};

struct HoldAxisPose {
  Vector3D lens_world = {};
  Vector3D base_world = {};
  Matrix4x4 body_rotation = {};
  Vector3D axis_dir = {};  // the old axis, unit
  bool converged = true;   // the beam meets the target
};

// Moves the body so that its lens stays on the old axis. With a target it aims there again from
// where the lens comes to lie, which moves the lens: at most `iteration_limit` times.
HoldAxisPose SolveHoldAxisPose(const AxisHoldChange& change, int iteration_limit = 8);

struct LensAnchorSlide {
  Vector3D lens_world = {};
  Vector3D axis_dir = {};
  double along = 0;                // how far the anchor slid
  double across_left_to_body = 0;  // the rest of the base's displacement, square to the axis
  bool slid = false;
};

// Slides the lens anchor along the new axis by what the base moved along it.
LensAnchorSlide ProjectOntoOpticalAxis(const BeamFrame& aim, const AxisHoldBuildKey& before,
                                       const AxisHoldBuildKey& after, const Vector3D& lens_anchor);

}  // namespace kavel
