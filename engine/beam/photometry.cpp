/*
 * Builds light sources from projector settings and evaluates their light at single points. The
 * beam test and the lux formula are in the header's inline BeamLuxAtPoint. BeamLuxAndDistance
 * supplies it with the inverted source frame and adds the distance, and SumIlluminanceAtPoint runs
 * that for each source in turn.
 */
#include "engine/beam/photometry.h"

#include <algorithm>
#include <compare>
#include <utility>

namespace kavel {
namespace {

double DistanceFrom(const ProjectorLightSource& source, const Vector3D& point) {
  return Length(point - source.cone_world.Translation());
}

}  // namespace

ProjectorLightSource FillProjectorLightSource(std::string name, const Vector3D& origin,
                                              const BeamFrame& directions,
                                              const ProjectorLightSettings& settings) {
  // Local x points to the picture's left, so BeamLuxAtPoint negates the horizontal shift but not
  // the vertical one. The shift base and matrix width keep their defaults, so both shifts count in
  // picture widths.
  return {.name = std::move(name),
          .cone_world =
              Matrix4x4::FromBasis(origin, -directions.right, directions.up, -directions.forward),
          .screen_width = settings.screen_width,
          .aspect = settings.aspect,
          .nominal_distance = settings.screen_width * settings.throw_ratio,
          .screen_distance = settings.screen_distance,
          .lens_shift_h = settings.lens_shift_h,
          .lens_shift_v = settings.lens_shift_v,
          .lumens = settings.lumens,
          .aperture_width = settings.aperture_width};
}

std::optional<BeamLux> BeamLuxAndDistance(const ProjectorLightSource& source,
                                          const Vector3D& point) {
  // Tested before the inversion, so that a source without a picture is skipped even if its frame
  // is singular and would throw.
  if (!source.HasPicture()) return std::nullopt;
  const auto lux = BeamLuxAtPoint(source, source.cone_world.Inverse(), point);
  if (!lux) return std::nullopt;
  return BeamLux{*lux, DistanceFrom(source, point)};
}

IlluminanceSum SumIlluminanceAtPoint(std::span<const ProjectorLightSource> sources,
                                     const Vector3D& point, const LightSourceFilter& filter) {
  IlluminanceSum sum;
  std::int64_t index = -1;
  for (const ProjectorLightSource& source : sources) {
    // Advances before any source is skipped, so that the index stays the position in `sources`.
    ++index;
    const auto beam = BeamLuxAndDistance(source, point);
    if (!beam || (filter && filter(index, source, point))) continue;
    sum.contributions.push_back({index, source.name, beam->lux, beam->distance});
    sum.total += beam->lux;
  }
  // Use a total order, so that NaN cannot break the sort.
  std::sort(sum.contributions.begin(), sum.contributions.end(), [](const auto& a, const auto& b) {
    return std::is_gt(std::strong_order(a.lux, b.lux));
  });
  return sum;
}

double PixelSizeMmAtPoint(const ProjectorLightSource& source, const Vector3D& point,
                          int pixel_columns) {
  if (pixel_columns <= 0 || !(source.screen_distance > 0)) return 0;
  const Vector3D local = source.cone_world.Inverse().TransformPoint(point);
  const double aperture = std::max(0.0, source.aperture_width);
  // Local z is negative in front of the lens, so the width grows with depth. With an aperture of
  // 0.1, a width of 4 and a screen distance of 10, z = -5 gives 0.1 + 3.9 * 0.5 = 2.05 m.
  const double width =
      aperture - (source.screen_width - aperture) * local.z / source.screen_distance;
  return width > 0 ? width * 1000 / pixel_columns : 0;
}

double LensApertureWidth(const LensDiameters& diameters) {
  constexpr double kUnknown = 0.1;
  if (diameters.is_custom) {
    // A custom projector without a positive diameter gets the default and never the catalogue's
    // value.
    return diameters.custom_diameter > 0 ? diameters.custom_diameter : kUnknown;
  }
  return diameters.has_db_lens_geometry ? diameters.db_lens_diameter : kUnknown;
}

}  // namespace kavel
