// What a dialog says about the gadgets that it adds.
#pragma once

#include <cstdint>

#include "host/dialogs/rect.h"
#include "host/values/string.h"

namespace host {

// Where a gadget stands in its cell. Without a flag for a direction it has its minimum size there
// and is centred. FIT fills the cell; SCALEFIT also makes the column or row take spare room.
inline constexpr std::int32_t BFV_TOP = 1;
inline constexpr std::int32_t BFV_BOTTOM = 2;
inline constexpr std::int32_t BFV_FIT = 3;
inline constexpr std::int32_t BFV_SCALEFIT = 7;
inline constexpr std::int32_t BFH_LEFT = 8;
inline constexpr std::int32_t BFH_RIGHT = 16;
inline constexpr std::int32_t BFH_FIT = 24;
inline constexpr std::int32_t BFH_SCALEFIT = 56;

struct BorderSpace {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;
};

struct GroupOptions {
  int columns = 1;  // gadgets fill them row by row
  String title;     // a group with a title has a frame
  BorderSpace border;
  Size spacing = {4, 4};  // between columns and between rows
};

// How a number field shows a float. The value is a fraction, radians or centimetres.
enum class NumberFormat { kPlain, kPercent, kDegrees, kLength };

// Values are clamped to it, whether they come from the user or from code.
struct NumberRange {
  double minimum = -1e18;
  double maximum = 1e18;
  double step = 1;  // of the arrows
  NumberFormat format = NumberFormat::kPlain;
};

}  // namespace host
