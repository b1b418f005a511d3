// What the optics calculations know of one projector object: a snapshot of its settings, and what
// the user asked for. Plain values; safe on any thread.
//
// Lengths are in scene units; `unit_scale` is the number of scene units in a metre. A scale of 0 or
// less counts as 1.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

struct OpticsState {
  std::vector<RelationRow> relations;  // as CopyRelationsOfProjector makes them
  std::int32_t id_projector = 0;
  bool db_mode = false;               // a projector of the catalogue, not a custom one
  bool has_db_data = false;           // and the catalogue holds it
  std::int32_t built_lens_id = 0;     // the lens that the object was built with
  std::int32_t selected_lens_id = 0;  // the lens that its parameter names
  bool lens_locked = false;
  bool use_formula_range = false;
  double custom_tr_min = 0;
  double custom_tr_max = 0;
  std::int32_t matrix_h = 1920;  // less than 1 counts as 1, as for the two below
  std::int32_t matrix_v = 1080;
  std::int32_t pixel_scale = 1;       // 2 with quad-pixel drive
  double lumens = 0;                  // of all stacked units
  bool lens_loss_preference = false;  // the lens takes its part of the light
  double unit_scale = 100;
};

struct OpticsInputs {
  CalcModeIndex mode = kModeWidth;
  bool target_drag = false;  // the image or the distance handle is being dragged
  double width = 0;
  double requested_width = 0;  // the width that the user asked for, before any lens bounded it
  double distance = 0;
  double pixel_mm = 0;
  double lux = 0;
  double throw_ratio = 0;
  double scene_distance = 0;  // measured to the surface; 0 when it is not
  std::int32_t previous_lens_count = -1;
};

// The projector's relations in table order, without their image circles.
std::vector<RelationRow> CopyRelationsOfProjector(const ProjectorDatabase& database,
                                                  std::int32_t id_projector);

// A length given in metres, in scene units.
double SceneLength(double metres, double unit_scale);

// Shorter lengths count as none.
double ShortestLength(double unit_scale);

// The relation of the lens that the object was built with; null for a custom projector and when
// the catalogue lacks one.
const RelationRow* BuiltLensRelation(const OpticsState& state);

// A mode, an image width, and the throw distance that the object holds, which the formulas of the
// distance mode read.
struct OpticsPoint {
  CalcModeIndex mode = kModeWidth;
  double width = 0;
  double distance = 0;
};

// The projector's lens windows there; empty without a projector.
std::vector<LensThrowWindow> LensWindowsAt(const OpticsState& state, const OpticsPoint& point);

// The part of the light that the built lens takes at a throw ratio, in percent; 0 unless the
// preference asks for it.
double LensLossAt(const OpticsState& state, double throw_ratio);

// Height over width of the pixel matrix.
double PictureAspect(const OpticsState& state);

// The illuminance of a picture that wide, and the size of one of its pixels in millimetres, those
// of quad-pixel drive included.
double LuxAtWidth(const OpticsState& state, double lumens, double width);
double PixelSizeAtWidth(const OpticsState& state, double width);
double WidthForPixelSize(const OpticsState& state, double pixel_mm);

}  // namespace kavel
