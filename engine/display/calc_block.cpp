/*
 * Formats the calculation block's quantities and stores the one that the user fixes. The block's
 * mode decides which field is written, which row leads the table and whether the column of needed
 * values is filled.
 */
#include "engine/display/calc_block.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/math/units.h"
#include "engine/optics/input_floors.h"

namespace kavel {

std::string FormatCalcValue(const CalcUnit& unit, double stored) {
  // 250 stored centimetres divided by 100 per metre show as "2.50 m".
  return FixedNumberText(stored / unit.stored_per_shown, unit.shown_decimals).append(unit.suffix);
}

void SetCalcInput(CalcBlockData& block, double stored) {
  block.*CalcInputOf(block).wanted =
      FloorByKind(ModeIndex(block.mode), stored, kCentimetresPerMetre).value;
}

std::vector<CalcRow> CalcBlockRows(const CalcBlockData& block) {
  const CalcModeIndex mode = ModeIndex(block.mode);
  const ModeTarget target = ComputeModeTarget(
      mode, {block.sw_cm, block.l_cm, block.pixel_mm, block.lux},
      {block.sw_in_cm, block.l_cm, block.pixel_in_mm, block.lux_in}, kCentimetresPerMetre);
  // Both arrays must follow the order of CalcModeIndex, as kCalcInputs does, because one index
  // reads all three.
  const std::array scene = {block.sw_cm, block.l_cm, block.pixel_mm, block.lux};
  const std::array needed = {target.requested_width, target.distance, target.pixel_mm, target.lux};

  std::array order = {kModeDistance, kModeWidth, kModePixel, kModeLux};
  const auto current = std::ranges::find(order, mode);
  // Moves the mode's row to the front and keeps the order of the others: in pixel mode the result
  // is pixel, distance, width, lux.
  std::rotate(order.begin(), current, current + 1);

  std::vector<CalcRow> rows;
  for (const CalcModeIndex index : order) {
    const CalcInput& input = kCalcInputs[index];
    rows.push_back({input.label, FormatCalcValue(input.unit, scene[index]),
                    mode == kModeDistance ? "" : FormatCalcValue(input.unit, needed[index])});
    if (index == kModeWidth) {
      rows.push_back({"Screen height", FormatCalcValue(kCalcMetres, block.sh_cm), ""});
    }
  }
  return rows;
}

}  // namespace kavel
