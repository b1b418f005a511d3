/*
 * Translates a cone in host units into the engine's light source in metres, and the measured
 * distance back. IlluminanceAtPoint builds the light source anew for each call.
 */
#include "plugin/projector/placement/projector_cone.h"

#include <utility>

#include "plugin/base/frame_conversions.h"

namespace kavel {

ProjectorLightSource ProjectorLightSourceFromCone(const ProjectorCone& cone, std::string name) {
  // Lengths are scaled, so a width of 200 becomes 2; aspect, throw ratio and lens shifts are
  // relative figures and pass unchanged.
  return FillProjectorLightSource(std::move(name), ToDreulPoint(cone.world.off),
                                  HostMatrixToBeamFrame(cone.world),
                                  {.screen_width = cone.sw * kMetresPerHostUnit,
                                   .aspect = cone.aspect,
                                   .throw_ratio = cone.tr,
                                   .screen_distance = cone.d_scr * kMetresPerHostUnit,
                                   .lens_shift_h = cone.h,
                                   .lens_shift_v = cone.v,
                                   .lumens = cone.lumens,
                                   .aperture_width = cone.aperture * kMetresPerHostUnit});
}

std::optional<BeamLux> IlluminanceAtPoint(const ProjectorCone& cone, const host::Vector& point) {
  std::optional<BeamLux> hit =
      BeamLuxAndDistance(ProjectorLightSourceFromCone(cone), ToDreulPoint(point));
  // The engine measures in metres, while callers expect centimetres.
  if (hit) hit->distance *= kHostUnitsPerMetre;
  return hit;
}

}  // namespace kavel
