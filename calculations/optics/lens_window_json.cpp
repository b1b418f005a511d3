/*
 * Translates mode names and lens throw windows between JSON and the engine's types. Windows are
 * written with every member but read leniently, so a request may give just the members that its
 * calculation needs.
 */
#include "calculations/optics/lens_window_json.h"

#include <stdexcept>
#include <string>

#include "calculations/calculation.h"

namespace kavel {

CalcMode ParseCalcMode(const Json& value) {
  // A value that is not text throws here. The match is exact, so "sw" is as unknown as any other
  // word.
  const auto text = value.get<std::string>();
  if (text == "SW") return CalcMode::kWidth;
  if (text == "L") return CalcMode::kDistance;
  if (text == "Pixel") return CalcMode::kPixel;
  if (text == "Lux") return CalcMode::kLux;
  throw std::runtime_error("unknown mode: " + text);
}

Json LensThrowWindowToJson(const LensThrowWindow& window) {
  return {{"lens_id", window.lens_id},
          {"tr_min", window.tr_min},
          {"tr_max", window.tr_max},
          {"fit", window.fit},
          {"is_default", window.is_default},
          {"commercial_min", window.commercial_min},
          {"commercial_max", window.commercial_max},
          {"formula_min", window.formula_min},
          {"formula_max", window.formula_max},
          {"has_formulas", window.has_formulas}};
}

LensThrowWindow LensWindowFromJson(const Json& value) {
  // The type of each default decides the type that value() returns: 0.0 keeps a ratio of 1.5,
  // while a plain 0 would cut it to 1.
  return {.lens_id = JsonIntegerOr(value, "lens_id", 0),
          .tr_min = value.value("tr_min", 0.0),
          .tr_max = value.value("tr_max", 0.0),
          .fit = JsonIntegerOr(value, "fit", 0),
          .is_default = value.value("is_default", false),
          .commercial_min = value.value("commercial_min", 0.0),
          .commercial_max = value.value("commercial_max", 0.0),
          .formula_min = value.value("formula_min", 0.0),
          .formula_max = value.value("formula_max", 0.0),
          .has_formulas = value.value("has_formulas", false)};
}

std::vector<LensThrowWindow> LensWindowsFromJson(const Json& value) {
  std::vector<LensThrowWindow> windows;
  // The order of the list is kept, and ChooseLensForThrowRatio depends on it.
  for (const Json& window : value) windows.push_back(LensWindowFromJson(window));
  return windows;
}

}  // namespace kavel
