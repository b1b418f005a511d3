/*
 * Derives lens windows, light loss, illuminance and pixel size from a state snapshot. Lengths come
 * in and go out in scene units, while formulas and areas need metres, so the conversions go
 * through SceneLength, which holds the rule for a missing unit scale. Matrix sizes are raised to
 * at least 1 where they are read, which keeps the divisions by them defined.
 */
#include "engine/optics/optics_state.h"

#include <algorithm>
#include <cmath>

#include "engine/optics/illuminance.h"
#include "engine/optics/lens_choice.h"

namespace kavel {
namespace {

double Metres(const OpticsState& state, double length) {
  // At 100 units per metre, 250 units become 2.5 m.
  return length / SceneLength(1, state.unit_scale);
}

double MillimetresPerUnit(const OpticsState& state) {
  return 1000 / SceneLength(1, state.unit_scale);
}

// Returns the number of pixel columns, including quad-pixel drive.
double PictureColumns(const OpticsState& state) {
  // Converting to double before multiplying avoids integer overflow.
  return static_cast<double>(std::max(state.pixel_scale, 1)) * std::max(state.matrix_h, 1);
}

}  // namespace

std::vector<RelationRow> CopyRelationsOfProjector(const ProjectorDatabase& database,
                                                  std::int32_t id_projector) {
  std::vector<RelationRow> copies;
  if (id_projector <= 0) return copies;
  for (const RelationRow* relation : database.RelationsOfProjector(id_projector)) {
    // The reference is valid only until the next row is added, so the polygon and points are
    // cleared at once.
    RelationRow& copy = copies.emplace_back(*relation);
    copy.ImageCirclePolygon.clear();
    copy.ImageCirclePoints.clear();
  }
  return copies;
}

double SceneLength(double metres, double unit_scale) {
  return unit_scale > 0 ? metres * unit_scale : metres;
}

double ShortestLength(double unit_scale) {
  // This is 0.01 mm at any scale, or 0.001 units at 100 units per metre.
  return SceneLength(1e-5, unit_scale);
}

const RelationRow* BuiltLensRelation(const OpticsState& state) {
  const bool from_catalogue = state.db_mode && state.has_db_data && state.id_projector > 0;
  if (!from_catalogue || state.built_lens_id <= 0) return nullptr;
  const auto found = std::find_if(
      state.relations.begin(), state.relations.end(), [&](const RelationRow& relation) {
        return relation.IdProjector == state.id_projector && relation.IdLens == state.built_lens_id;
      });
  // Points into the state's own relations, so the state must outlive it and keep that vector
  // unchanged.
  return found == state.relations.end() ? nullptr : &*found;
}

std::vector<LensThrowWindow> LensWindowsAt(const OpticsState& state, const OpticsPoint& point) {
  if (state.id_projector <= 0) return {};
  return CollectLensThrowWindows(state.relations, state.id_projector,
                                 {.mode = point.mode,
                                  .matrix_h = std::max(state.matrix_h, 1),
                                  .matrix_v = std::max(state.matrix_v, 1),
                                  .sw_m = Metres(state, point.width),
                                  .l_m = Metres(state, point.distance)});
}

double LensLossAt(const OpticsState& state, double throw_ratio) {
  const RelationRow* relation = state.lens_loss_preference ? BuiltLensRelation(state) : nullptr;
  if (!relation) return 0;
  // The loss figures belong to the ends of the commercial range, so that range is passed even
  // where a formula range is in use.
  const LensLossFigures figures{relation->LuminosityLossW, relation->LuminosityLossT,
                                relation->CommercialRatioMin, relation->CommercialRatioMax};
  // The unknown flag is dropped, so callers are not told that a figure was missing.
  return LensLightLossPercent(figures, throw_ratio).percent;
}

double PictureAspect(const OpticsState& state) {
  return static_cast<double>(std::max(state.matrix_v, 1)) / std::max(state.matrix_h, 1);
}

double LuxAtWidth(const OpticsState& state, double lumens, double width) {
  const double metres = Metres(state, width);
  // A picture 4 m wide on a 1920 by 1080 matrix has an area of 16 * 0.5625 = 9 square metres.
  return LuxOnArea(lumens, metres * metres * PictureAspect(state));
}

double WidthForLux(const OpticsState& state, double lumens, double lux) {
  // Solves lux = lumens / (width² * aspect) for the width: 9000 lumens at 1000 lux and an aspect
  // of 0.5625 give 4 m. `lux` must be positive, since 0 would divide by zero.
  return SceneLength(std::sqrt(lumens / (lux * PictureAspect(state))), state.unit_scale);
}

double PixelSizeAtWidth(const OpticsState& state, double width) {
  // At 100 units per metre a unit is 10 mm, so 384 units over 1920 columns give 2 mm, or 1 mm with
  // a pixel scale of 2.
  return width * MillimetresPerUnit(state) / PictureColumns(state);
}

double WidthForPixelSize(const OpticsState& state, double pixel_mm) {
  // The inverse of PixelSizeAtWidth; both must use the same column count for a width to survive
  // the round trip.
  return PictureColumns(state) * pixel_mm / MillimetresPerUnit(state);
}

}  // namespace kavel
