/*
 * Runs the engine's axis hold on host types: inputs are converted to the engine's axes, solved
 * there and converted back. The two entry points work in different units. The full rebuild uses
 * the point conversions and so works in metres, while the anchor slide puts positions through the
 * direction conversions and stays in centimetres. A position must go back through the counterpart
 * of the conversion that brought it in, or it is off by a factor of a hundred.
 */
#include "calculations/beam/axis_rebuild.h"

#include "plugin/base/frame_conversions.h"

namespace kavel {
namespace {

AxisHoldBuildKey ToBuildKey(const RebuildKey& key) {
  return {.base_pivot = ToDreulPoint(key.position), .proj_dir = ToDreulDir(key.direction)};
}

// In the engine's axes, still in centimetres.
AxisHoldBuildKey ToEngineAxes(const RebuildKey& key) {
  return {.base_pivot = ToDreulDir(key.position), .proj_dir = ToDreulDir(key.direction)};
}

}  // namespace

RebuildPose KeepAxisOnRebuild(const AxisRebuild& rebuild) {
  AxisHoldChange change = {.aim = HostMatrixToBeamFrame(rebuild.beam),
                           .before = ToBuildKey(rebuild.before),
                           .after = ToBuildKey(rebuild.after),
                           .base_world = ToDreulPoint(rebuild.base),
                           .bank = rebuild.roll,
                           .aim_state = rebuild.aim_state};
  // Stays unset without a target, which keeps that case apart from a target at the origin.
  if (rebuild.target) change.target = ToDreulPoint(*rebuild.target);

  const HoldAxisPose pose = SolveHoldAxisPose(change);
  return {.lens = FromDreulPoint(pose.lens_world),
          .base = FromDreulPoint(pose.base_world),
          .axis = FromDreulDir(pose.axis_dir),
          .body = DreulTurnToHost(pose.body_rotation),
          .converged = pose.converged};
}

std::optional<AnchorSlide> SlideLensAnchorOnBuildChange(const host::Matrix& world,
                                                        const host::Matrix& aim,
                                                        const RebuildKey& before,
                                                        const RebuildKey& after,
                                                        const host::Vector& anchor) {
  const LensAnchorSlide slide =
      ProjectOntoOpticalAxis(HostMatrixToBeamFrame(world * aim), ToEngineAxes(before),
                             ToEngineAxes(after), ToDreulDir(anchor));
  if (!slide.slid) return std::nullopt;
  // The distances need no scaling, since the positions went in as centimetres.
  return AnchorSlide{.anchor = FromDreulDir(slide.lens_world),
                     .axis = FromDreulDir(slide.axis_dir),
                     .along = slide.along,
                     .across = slide.across_left_to_body};
}

}  // namespace kavel
