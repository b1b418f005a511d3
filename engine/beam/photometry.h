// Photometry: the illuminance that projectors produce at a point, in lux. A projector is a point
// source whose flux spreads evenly over a picture that grows from the lens aperture to the screen.
// Lengths are in metres, Z up. Stateless; thread-safe.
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
#include "engine/optics/illuminance.h"

namespace kavel {

// The lens is at the origin of `cone_world`.
struct ProjectorLightSource {
  std::string name = {};
  Matrix4x4 cone_world = {};    // mirrored: beam along -Z, picture's right along -X
  double screen_width = 0;      // picture width at the screen distance
  double aspect = 1;            // picture height / width
  double nominal_distance = 0;  // distance at which the shifts locate the picture's centre
  double screen_distance = 0;
  double lens_shift_h = 0;  // in picture widths
  double lens_shift_v = 0;  // in picture widths, or heights with shift_base_is_height
  double matrix_width = 1;  // divides both shifts
  double lumens = 0;
  double aperture_width = 0;  // the beam's width and height at the lens
  bool shift_base_is_height = false;

  // A source without a picture emits no light.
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

// Builds a source with its lens at `origin`. `directions` is used without normalising.
ProjectorLightSource FillProjectorLightSource(std::string name, const Vector3D& origin,
                                              const BeamFrame& directions,
                                              const ProjectorLightSettings& settings);

// Returns the illuminance of one beam at `point`, or nullopt outside the beam. `world_to_beam` is
// the inverse of the source's frame; compute it once for many points.
std::optional<double> BeamLuxAtPoint(const ProjectorLightSource& source,
                                     const Matrix4x4& world_to_beam, const Vector3D& point);

// The functions below invert the source's frame themselves and throw std::runtime_error if it is
// singular.

struct BeamLux {
  double lux = 0;
  double distance = 0;  // from the source's origin
};
std::optional<BeamLux> BeamLuxAndDistance(const ProjectorLightSource& source,
                                          const Vector3D& point);

struct LightContribution {
  std::int64_t index = 0;  // index into the list of sources
  std::string name = {};
  double lux = 0;
  double distance = 0;
};

struct IlluminanceSum {
  double total = 0;
  std::vector<LightContribution> contributions;  // brightest first
};

// Returns true to exclude a source at the point. Called only if the source's beam contains it.
using LightSourceFilter =
    std::function<bool(std::int64_t index, const ProjectorLightSource&, const Vector3D& point)>;

IlluminanceSum SumIlluminanceAtPoint(std::span<const ProjectorLightSource> sources,
                                     const Vector3D& point, const LightSourceFilter& filter = {});

// Returns the size in millimetres of a projected pixel at the point's depth, whether or not the
// point is inside the beam; 0 if the size is undefined.
double PixelSizeMmAtPoint(const ProjectorLightSource& source, const Vector3D& point,
                          int pixel_columns);

// In metres. A custom projector's diameter is used if positive, the catalogue's if it is known.
struct LensDiameters {
  bool is_custom = false;
  bool has_db_lens_geometry = false;
  double custom_diameter = 0;
  double db_lens_diameter = 0;
};
double LensApertureWidth(const LensDiameters& diameters);

// Inline because it runs once per shaded point. The comparisons are written so that NaN falls
// outside the beam.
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
  return source.lumens > 0 ? LuxOnArea(source.lumens, lit_width * lit_height) : 0;
}

}  // namespace kavel
