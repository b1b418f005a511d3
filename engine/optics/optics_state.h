// The inputs of the optics calculations for one projector object: a snapshot of its settings and
// the user's requested values. Plain values; thread-safe.
//
// Lengths are in scene units. `unit_scale` is the number of scene units per metre; 0 or less is
// treated as 1.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

struct OpticsState {
  std::vector<RelationRow> relations;  // from CopyRelationsOfProjector
  std::int32_t id_projector = 0;
  bool db_mode = false;               // a catalogue projector rather than a custom one
  bool has_db_data = false;           // the projector was found in the catalogue
  std::int32_t built_lens_id = 0;     // the lens that the object was built with
  std::int32_t selected_lens_id = 0;  // the value of the object's lens parameter
  bool lens_locked = false;
  bool use_formula_range = false;
  double custom_tr_min = 0;
  double custom_tr_max = 0;
  std::int32_t matrix_h = 1920;  // this and the next two are treated as at least 1
  std::int32_t matrix_v = 1080;
  std::int32_t pixel_scale = 1;       // 2 with quad-pixel drive
  double lumens = 0;                  // total of all stacked units
  bool lens_loss_preference = false;  // apply the lens's light loss
  double unit_scale = 100;
};

struct OpticsInputs {
  CalcModeIndex mode = kModeWidth;
  bool target_drag = false;  // the image or the distance handle is being dragged
  double width = 0;
  double requested_width = 0;  // the user's width, before clamping to the lens range
  double distance = 0;
  double pixel_mm = 0;
  double lux = 0;
  double throw_ratio = 0;
  double scene_distance = 0;  // measured distance to the surface; 0 if not measured
  std::int32_t previous_lens_count = -1;
};

// Returns the projector's relations in table order, without their image circles.
std::vector<RelationRow> CopyRelationsOfProjector(const ProjectorDatabase& database,
                                                  std::int32_t id_projector);

// Converts metres to scene units.
double SceneLength(double metres, double unit_scale);

// Lengths below this are treated as zero.
double ShortestLength(double unit_scale);

// Returns the relation of the lens that the object was built with; null for a custom projector or
// if the catalogue has no such relation.
const RelationRow* BuiltLensRelation(const OpticsState& state);

// The point at which lens windows are evaluated. `distance` is the object's stored throw distance,
// which the formulas use in distance mode.
struct OpticsPoint {
  CalcModeIndex mode = kModeWidth;
  double width = 0;
  double distance = 0;
};

// Returns the projector's lens windows at `point`; empty without a projector.
std::vector<LensThrowWindow> LensWindowsAt(const OpticsState& state, const OpticsPoint& point);

// Returns the built lens's light loss at a throw ratio, in percent; 0 unless the preference is on.
double LensLossAt(const OpticsState& state, double throw_ratio);

// Height over width of the pixel matrix.
double PictureAspect(const OpticsState& state);

// Convert an image width to and from illuminance, and to and from the pixel size in millimetres.
// Pixel sizes take quad-pixel drive into account.
double LuxAtWidth(const OpticsState& state, double lumens, double width);
double WidthForLux(const OpticsState& state, double lumens, double lux);
double PixelSizeAtWidth(const OpticsState& state, double width);
double WidthForPixelSize(const OpticsState& state, double pixel_mm);

}  // namespace kavel
