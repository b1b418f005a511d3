// Floors and one-line conversions for the optics values that the user types or drags, so that no
// later division meets a zero. `unit_scale` is the scene units in a metre; 0 or less counts as 1.
// Pure functions; safe on any thread.
#pragma once

#include <cstdint>

#include "engine/optics/lens_windows.h"
#include "engine/optics/optics_state.h"

namespace kavel {

struct FlooredValue {
  double value = 0;
  double floor = 0;
};

// The value of a calculation mode, at least 0.1 mm of width, 1 cm of distance, 0.001 mm of pixel
// size or 0.1 lux.
FlooredValue FloorByKind(CalcModeIndex kind, double value, double unit_scale);

struct PositiveValue {
  double value = 0;
  bool was_positive = false;
};

// 0.001 in place of a throw ratio of 0 or less.
PositiveValue PositiveOrMilli(double x);

// Raises the lower bound to 0.01 and the upper one to the lower.
RatioSpan NormaliseRatioRange(double min, double max);

// The value within the bounds; `lo` in place of 0 or less, and where the bounds are reversed.
double ClampWithDefault(double value, double lo, double hi);

struct CustomOptics {
  std::int32_t matrix_h = 0;
  std::int32_t matrix_v = 0;
  double lumens = 0;
  double tr_min = 0;  // 0 or less: 0.01
  double tr_max = 0;  // 0 or less: 1.5
};

// Gives the state the figures of a custom projector.
void SetCustomOptics(OpticsState& state, const CustomOptics& optics);

// The stored pixel size after quad-pixel drive was switched; it changes where it is what the user
// gave and the model has the drive.
double ScaleForModeTwo(bool quad_on, bool has_drive, CalcModeIndex mode, double pixel_mm);

// The measured distance, or without one the distance that the width and throw ratio make.
double ScreenDistance(double measured, double width, double tr, double floor);
double NominalThrowDistance(double width, double tr, double unit_scale);

// 2 for a catalogue projector whose quad-pixel drive is on, else 1.
std::int32_t QuadPixelFactor(bool from_catalogue, bool has_drive, bool quad_on);

// The values of which a calculation mode gives one.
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

// The width that makes the request of the mode come true, and what the other values are then at the
// same throw ratio. It applies wherever the distance is not what the user gave.
ModeTarget ComputeModeTarget(CalcModeIndex mode, const ModeValues& current,
                             const ModeValues& requested, double unit_scale);

struct WidthOrRatio {
  double width = 0;
  double throw_ratio = 0;
  double distance = 0;
  bool set_distance = false;  // the width and the distance are to be stored
  bool set_ratio = false;     // the throw ratio is
  bool valid = false;
};

// What a new target distance changes: the width where the user gave the distance, else the ratio.
WidthOrRatio SolveWidthOrRatio(CalcModeIndex mode, double distance, double width, double tr,
                               double unit_scale);

struct RangeChange {
  bool changed = false;
  double value = 0;     // at least 1 cm
  double relative = 0;  // the part of the previous distance by which the object moves forward
};

// Whether an edited distance changed enough to act on.
RangeChange CheckRangeChange(bool relative, double value, double previous, double unit_scale);

}  // namespace kavel
