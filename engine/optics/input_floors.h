// Lower limits and small conversions for optics values that the user types or drags, to prevent
// later divisions by zero. `unit_scale` is the number of scene units per metre; 0 or less is
// treated as 1. Pure functions; thread-safe.
#pragma once

#include <cstdint>

#include "engine/optics/lens_windows.h"
#include "engine/optics/optics_state.h"

namespace kavel {

struct FlooredValue {
  double value = 0;
  double floor = 0;
};

// Clamps a mode's input to its minimum: 0.1 mm width, 1 cm distance, 0.001 mm pixel size or 0.1
// lux.
FlooredValue FloorByKind(CalcModeIndex kind, double value, double unit_scale);

struct PositiveValue {
  double value = 0;
  bool was_positive = false;
};

// Replaces a throw ratio of 0 or less with 0.001.
PositiveValue PositiveOrMilli(double x);

// Clamps the lower bound to at least 0.01 and the upper bound to at least the lower.
RatioSpan NormaliseRatioRange(double min, double max);

// Clamps `value` to the bounds. Returns `lo` if `value` is 0 or less or the bounds are reversed.
double ClampWithDefault(double value, double lo, double hi);

struct CustomOptics {
  std::int32_t matrix_h = 0;
  std::int32_t matrix_v = 0;
  double lumens = 0;
  double tr_min = 0;  // 0 or less means 0.01
  double tr_max = 0;  // 0 or less means 1.5
};

// Copies a custom projector's values into `state`.
void SetCustomOptics(OpticsState& state, const CustomOptics& optics);

// Returns the pixel size to store after quad-pixel drive is toggled. It changes only in pixel mode
// and if the model has the drive.
double ScaleForModeTwo(bool quad_on, bool has_drive, CalcModeIndex mode, double pixel_mm);

// Returns the measured distance if it exceeds `floor`, else width * tr.
double ScreenDistance(double measured, double width, double tr, double floor);
double NominalThrowDistance(double width, double tr, double unit_scale);

// Returns 2 for a catalogue projector with quad-pixel drive enabled, else 1.
std::int32_t QuadPixelFactor(bool from_catalogue, bool has_drive, bool quad_on);

// The four values that the user can fix, one per calculation mode.
struct ModeValues {
  double width = 0;
  double distance = 0;
  double pixel_mm = 0;
  double lux = 0;
};

struct ModeTarget {
  bool applies = false;
  double requested_width = 0;
  double distance = 0;
  double pixel_mm = 0;
  double lux = 0;
};

// Returns the width that satisfies the mode's requested value, and the other values at that width
// and the same throw ratio. Applies in every mode except distance mode. A negative current
// illuminance gives NaN in lux mode.
ModeTarget ComputeModeTarget(CalcModeIndex mode, const ModeValues& current,
                             const ModeValues& requested, double unit_scale);

struct WidthOrRatio {
  double width = 0;
  double throw_ratio = 0;
  double distance = 0;
  bool set_distance = false;  // the caller should store width and distance
  bool set_ratio = false;     // the caller should store throw_ratio
  bool valid = false;
};

// Applies a new target distance: it changes the width in distance mode, else the throw ratio.
WidthOrRatio SolveWidthOrRatio(CalcModeIndex mode, double distance, double width, double tr,
                               double unit_scale);

struct RangeChange {
  bool changed = false;
  double value = 0;     // at least 1 cm
  double relative = 0;  // forward movement as a fraction of the previous distance
};

// Checks whether an edited distance has changed enough to act on.
RangeChange CheckRangeChange(bool relative, double value, double previous, double unit_scale);

}  // namespace kavel
