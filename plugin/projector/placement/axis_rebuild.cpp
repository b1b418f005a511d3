/*
 * Hands an axis hold to the engine's solver and brings the solved pose back into host types,
 * without keeping any state. Positions go through the point conversions and directions through the
 * direction conversions; the two must not be swapped, as a direction has no unit to convert.
 */
#include "plugin/projector/placement/axis_rebuild.h"

#include "plugin/base/frame_conversions.h"

namespace kavel {
namespace {

AxisHoldBuildKey ToBuildKey(const RebuildKey& key) {
  return {.base_pivot = ToDreulPoint(key.position), .proj_dir = ToDreulDir(key.direction)};
}

}  // namespace

RebuildPose KeepAxisOnRebuild(const AxisRebuild& rebuild) {
  AxisHoldChange change = {.aim = HostMatrixToBeamFrame(rebuild.beam),
                           .before = ToBuildKey(rebuild.before),
                           .after = ToBuildKey(rebuild.after),
                           .base_world = ToDreulPoint(rebuild.base),
                           .bank = rebuild.roll,
                           .aim_state = rebuild.aim_state};
  // Left unset without a target, so the solver can tell that there is none.
  if (rebuild.target) change.target = ToDreulPoint(*rebuild.target);

  const HoldAxisPose pose = SolveHoldAxisPose(change);
  return {.lens = FromDreulPoint(pose.lens_world),
          .base = FromDreulPoint(pose.base_world),
          .axis = FromDreulDir(pose.axis_dir),
          .body = DreulTurnToHost(pose.body_rotation),
          .converged = pose.converged};
}

}  // namespace kavel
