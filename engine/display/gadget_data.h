// What the three gadgets of the attribute manager show and edit. A projector keeps one record of
// each in its parameters. Plain values; safe on any thread.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "engine/optics/calc_mode.h"
#include "engine/pictures/colour_ramp.h"

namespace kavel {

struct InfoSheetData {
  static constexpr std::int32_t kCustomFrame = -1;

  std::int32_t id_projector = 0;
  std::int32_t id_lens = 0;
  std::int32_t frame_ref = 0;  // the frame's accessory id, kCustomFrame, or 0 for none

  friend bool operator==(const InfoSheetData&, const InfoSheetData&) = default;
};

// The fields with "_in" are what the user asked for; the others are what the scene gives.
struct CalcBlockData {
  CalcMode mode = CalcMode::kWidth;
  double sw_cm = 0;
  double l_aux_cm = 0;  // the distance that the wanted width needs
  double pixel_mm = 0;
  double lux = 0;
  double sw_in_cm = 0;
  double pixel_in_mm = 0;
  double lux_in = 0;
  double l_cm = 0;  // also the input of the distance mode
  double sh_cm = 0;

  friend bool operator==(const CalcBlockData&, const CalcBlockData&) = default;
};

// The throw ratios that one lens covers.
struct TrScaleWindow {
  double tr_min = 0;
  double tr_max = 0;
  Rgb rgb = {1, 1, 1};
  bool active = false;  // the lens in use

  friend bool operator==(const TrScaleWindow&, const TrScaleWindow&) = default;
};

struct TrScaleData {
  static constexpr std::int32_t kMaxBands = 24;
  static constexpr std::size_t kMaxLensNameBytes = 63;

  double tr = 1;
  double axis_min = 0.5;  // the axis is logarithmic
  double axis_max = 2;
  bool editable = false;
  std::int32_t count = 0;  // bands in use
  std::array<TrScaleWindow, kMaxBands> bands = {};
  std::string lens_name;

  std::span<const TrScaleWindow> UsedBands() const {
    return {bands.data(), static_cast<std::size_t>(std::clamp(count, 0, kMaxBands))};
  }

  friend bool operator==(const TrScaleData&, const TrScaleData&) = default;
};

}  // namespace kavel
