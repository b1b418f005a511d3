// Photometry: the light that projectors throw on a point, in lux. A projector is a point source
// whose flux spreads evenly over a picture that grows from the lens aperture to the screen.
// Metres, Z up. Keeps no state; safe on any thread.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/beam/beam_frame.h"

namespace kavel {

struct ProjectorLightSource {
  std::string name = {};
  Matrix4x4 cone_world = {};    // lens at its origin, beam along its -Z, picture's right to its -X
  double screen_width = 0;      // picture width at the screen distance
  double aspect = 1;            // picture height / width
  double nominal_distance = 0;  // where the shifts give the picture's centre
  double screen_distance = 0;
  double lens_shift_h = 0;  // in picture widths
  double lens_shift_v = 0;  // in picture widths, or heights with shift_base_is_height
  double matrix_width = 1;  // divides both shifts
  double lumens = 0;
  double aperture_width = 0;  // the beam's width and height at the lens
  bool shift_base_is_height = false;

  // A source without one lights nothing.
  bool HasPicture() const { return screen_width > 0 && aspect > 0 && screen_distance > 0; }
};

struct ProjectorLightSettings {
  double screen_width = 0;
  double aspect = 1;
  double throw_ratio = 0;
  double screen_distance = 0;
  double lens_shift_h = 0;
  double lens_shift_v = 0;
  double lumens = 0;
  double aperture_width = 0;
};

// A source with its lens at `origin`; `directions` are taken as they are.
ProjectorLightSource FillProjectorLightSource(std::string name, const Vector3D& origin,
                                              const BeamFrame& directions,
                                              const ProjectorLightSettings& settings);

// The illuminance of one beam at `point`; nothing outside the beam.
// `world_to_beam` is the inverse of the source's frame: compute it once for many points.
std::optional<double> BeamLuxAtPoint(const ProjectorLightSource& source,
                                     const Matrix4x4& world_to_beam, const Vector3D& point);

// The functions below invert the source's frame themselves and throw std::runtime_error when it
// has no inverse.

struct BeamLux {
  double lux = 0;
  double distance = 0;  // from the source's origin
};
std::optional<BeamLux> BeamLuxAndDistance(const ProjectorLightSource& source,
                                          const Vector3D& point);

struct LightContribution {
  std::int64_t index = 0;  // of the source in the list given
  std::string name = {};
  double lux = 0;
  double distance = 0;
};

struct IlluminanceSum {
  double total = 0;
  std::vector<LightContribution> contributions;  // brightest first
};

// True for a source to leave out at the point. Asked only for sources whose beam holds it.
using LightSourceFilter =
    std::function<bool(std::int64_t index, const ProjectorLightSource&, const Vector3D& point)>;

IlluminanceSum SumIlluminanceAtPoint(std::span<const ProjectorLightSource> sources,
                                     const Vector3D& point, const LightSourceFilter& filter = {});

// Millimetres of one projected pixel at the point's depth, inside the beam or not; 0 when there is
// no such size.
double PixelSizeMmAtPoint(const ProjectorLightSource& source, const Vector3D& point,
                          int pixel_columns);

// Metres. A custom projector's diameter counts when it is above 0, the database's when it is known.
struct LensDiameters {
  bool is_custom = false;
  bool has_db_lens_geometry = false;
  double custom_diameter = 0;
  double db_lens_diameter = 0;
};
double LensApertureWidth(const LensDiameters& diameters);

// Stands here because pictures are shaded with it point by point. The comparisons are put so that
// a number that is none falls outside the beam.
inline std::optional<double> BeamLuxAtPoint(const ProjectorLightSource& source,
                                            const Matrix4x4& world_to_beam, const Vector3D& point) {
  const Vector3D local = world_to_beam.TransformPoint(point);
  if (!source.HasPicture() || !(local.z < -1e-6)) return std::nullopt;

  const double depth = -local.z;
  const double part = depth / source.screen_distance;
  const double shift_part = source.nominal_distance > 1e-6 ? depth / source.nominal_distance : 0;
  const double width = source.screen_width;
  const double height = width * source.aspect;
  const double centre_x = -shift_part * width * source.lens_shift_h / source.matrix_width;
  if (!(std::fabs(local.x - centre_x) <= width * part * 0.5)) return std::nullopt;
  const double shift_base = source.shift_base_is_height ? height : width;
  const double centre_y = shift_part * shift_base * source.lens_shift_v / source.matrix_width;
  if (!(std::fabs(local.y - centre_y) <= height * part * 0.5)) return std::nullopt;

  const double aperture = std::max(0.0, source.aperture_width);
  const double lit_width = aperture + (width - aperture) * part;
  const double lit_height = aperture + (height - aperture) * part;
  if (!(lit_width > 0 && lit_height > 0)) return std::nullopt;
  return source.lumens > 0 ? source.lumens / (lit_width * lit_height) : 0;
}

}  // namespace kavel
