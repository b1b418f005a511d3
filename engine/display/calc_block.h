// The content of the attribute manager's calculation block: its four inputs and its table. Pure
// functions; thread-safe.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/gadget_data.h"

namespace kavel {

// How a stored value is shown and typed.
struct CalcUnit {
  std::string_view suffix;
  double stored_per_shown;
  int shown_decimals;
  int typed_decimals;
};

// A quantity that the user can fix. Steps are in stored units.
struct CalcInput {
  CalcMode mode;
  std::string_view tab;
  std::string_view label;
  CalcUnit unit;
  double CalcBlockData::* wanted;
  double arrow_step;
  double drag_step;  // per pixel
};

inline constexpr CalcUnit kCalcMetres = {" m", 100, 2, 2};
inline constexpr CalcUnit kCalcMillimetres = {" mm", 1, 2, 3};
inline constexpr CalcUnit kCalcLux = {" lux", 1, 0, 0};

// By CalcModeIndex.
inline constexpr std::array<CalcInput, 4> kCalcInputs = {{
    {CalcMode::kWidth, "SW", "Screen width", kCalcMetres, &CalcBlockData::sw_in_cm, 10, 1},
    {CalcMode::kDistance, "L", "Distance from target", kCalcMetres, &CalcBlockData::l_cm, 10, 1},
    {CalcMode::kPixel, "Pixel", "Pixel size", kCalcMillimetres, &CalcBlockData::pixel_in_mm, 0.05,
     0.005},
    {CalcMode::kLux, "Lux", "Illuminance", kCalcLux, &CalcBlockData::lux_in, 10, 5},
}};

inline const CalcInput& CalcInputOf(const CalcBlockData& block) {
  return kCalcInputs[ModeIndex(block.mode)];
}

std::string FormatCalcValue(const CalcUnit& unit, double stored);

// Sets the input of the block's mode, raised to its floor.
void SetCalcInput(CalcBlockData& block, double stored);

struct CalcRow {
  std::string_view label;
  std::string from_scene;
  std::string to_honour;  // what the wanted value takes at this throw ratio; may be empty
};

// The row of the block's mode comes first; the screen height follows the width.
std::vector<CalcRow> CalcBlockRows(const CalcBlockData& block);

}  // namespace kavel
