/*
 * Builds the rig's sentences out of fragments. RigLayoutText joins the grid, the stack limit and
 * the reach; the later fragments bring their own leading space, so an empty one leaves no gap.
 * Figures that are not published are replaced by a sentence that says so, and RigUnitLines adds a
 * padded line per machine, up to a limit.
 */
#include "engine/display/rig_texts.h"

#include <algorithm>
#include <cassert>

#include "engine/base/number_text.h"
#include "engine/display/numbers.h"

namespace kavel {
namespace {

// Labels are padded to this width so that the shifts line up below each other; "row 2, col 3"
// takes 12 of the 16 characters.
constexpr std::size_t kLabelColumns = 16;

const char* PitchSourceText(PitchSource source) {
  switch (source) {
    case kPitchFromDatasheet:
      return "datasheet";
    case kPitchTyped:
      return "typed below";
    case kPitchFromFrame:
      return "frame";
    case kPitchFromCustomFrame:
      return "custom frame height";
    default:
      return "body height";
  }
}

std::string Metres(double centimetres) {
  return FixedNumberText(centimetres / 100, 2) + " m";
}

std::string Lumens(double lumens) {
  return FixedNumberText(lumens, 0) + " lm";
}

// A limit of 0 or less counts as not published and is left out on its own: 3 and 0 give " The
// frame takes 3 on a table."
std::string FrameLimitText(std::int32_t table, std::int32_t hung) {
  if (table <= 0 && hung <= 0) return " The frame's stack limit is not published.";
  std::string text = " The frame takes ";
  if (table > 0) text += std::to_string(table) + " on a table";
  if (table > 0 && hung > 0) text += ", ";
  if (hung > 0) text += std::to_string(hung) + " hung";
  return text + ".";
}

// RigLayoutText calls this for stacked rigs only, so a single column is taken to be a pile. The
// vertical pitch is mentioned only for piled machines and the horizontal one only for machines
// side by side.
std::string GridText(const RigSettings& rig) {
  const std::string rows = std::to_string(rig.rows);
  const std::string columns = std::to_string(rig.columns);
  const std::string apart =
      Metres(rig.vertical_pitch) + " apart (" + PitchSourceText(rig.pitch_source) + ")";
  const std::string across = Metres(rig.horizontal_pitch) + " across.";
  if (rig.columns < 2) return rows + " machines piled up, " + apart + ".";
  if (rig.rows < 2) return columns + " machines side by side, " + across;
  return rows + " piled up x " + columns + " side by side, " + apart + " and " + across;
}

// Returns one remark at most, the gravest first: a frame that cannot be spanned hides the missing
// image circle, which in turn hides the held gap.
const char* ReachText(const RigReach& reach) {
  if (!reach.fits) {
    return " LENS SHIFT CANNOT SPAN THIS FRAME -- the machines stay parallel, so their images do "
           "not land on the same rectangle.";
  }
  if (!reach.has_image_circle) {
    return " No image circle is published for this model, so the shifts below are what each slot "
           "DEMANDS -- how much of it the lens can actually reach is unknown.";
  }
  return reach.gap_held ? " Horizontal gap held to what the lens shift can make up." : "";
}

std::string UnitLabel(const RigSettings& rig, const StackUnitShift& unit) {
  std::string label;
  // Units count from 0 and labels from 1. A direction with a single machine is left out of the
  // label.
  if (rig.rows >= 2) label = "row " + std::to_string(unit.row + 1);
  if (rig.rows >= 2 && rig.columns >= 2) label += ", ";
  if (rig.columns >= 2) label += "col " + std::to_string(unit.column + 1);
  // Only pads: the maximum keeps resize from cutting a label longer than the column.
  label.resize(std::max(label.size(), kLabelColumns), ' ');
  return label;
}

std::string ShiftText(ShiftAxis axis, const RigPicture& picture, double shift) {
  const std::string percent = FixedNumberText(
      ShiftToHalfHeightPercent(axis, picture.matrix_width, picture.matrix_height, shift), 2);
  // The sign is taken from the formatted text rather than from `shift`, so a text that already
  // starts with a minus never gets a plus as well. Zero without a minus shows as "+".
  return (percent.starts_with('-') ? "" : "+") + percent + " %";
}

std::string UnitLine(const RigSettings& rig, const StackUnitShift& unit,
                     const RigPicture& picture) {
  std::string line = UnitLabel(rig, unit) + " H " +
                     ShiftText(ShiftAxis::kHorizontal, picture, unit.shift_h) + "  V " +
                     ShiftText(ShiftAxis::kVertical, picture, unit.shift_v);
  // Without a picture width the miss cannot be expressed in centimetres, so the remark is dropped
  // even if the unit has a residual.
  if (picture.width > 1e-6 && UnitHasResidual(unit)) {
    line += "  lens runs out -- lands " +
            FixedNumberText(StackUnitMissDistance(unit, picture.width), 1) + " cm off";
  }
  return line;
}

}  // namespace

std::string StackLimitText(const RigSettings& rig) {
  // The order sets the precedence: a custom frame overrides the limits of a frame in use, and
  // those override the model's own limit.
  if (rig.custom_frame) return " A custom frame has no stack limit.";
  if (rig.frame_in_use) return FrameLimitText(rig.frame_table_limit, rig.frame_hung_limit);
  if (rig.model_stack_limit < 1) return " The datasheet gives no stack limit.";
  return " Model max " + std::to_string(rig.model_stack_limit) + " without frame.";
}

std::string RigLayoutText(const RigSettings& rig, const RigReach& reach) {
  if (rig.IsStacked()) return GridText(rig) + StackLimitText(rig) + ReachText(reach);
  // For one machine a limit is worth telling only if it allows a stack, so a model limit of 1 or
  // an unpublished one adds nothing unless a frame is in use.
  const bool has_limit = rig.frame_in_use || rig.model_stack_limit > 1;
  return "Stacking off -- one machine." + (has_limit ? StackLimitText(rig) : "");
}

std::string RigLightText(const RigLoadTotals& totals, double unit_lumens, double throw_ratio) {
  if (!totals.lumens_published) return "This model's output is not published.";
  std::string loss;
  // The loss is a middle fragment that both the rig and the single-machine sentence can take. Two
  // machines of 10000 lm at a 10 % loss read "2 x 10000 lm = 20000 lm, less 10.0 % in the lens at
  // TR 1.500 = 18000 lm on screen."
  if (totals.loss_percent > 0) {
    loss = ", less " + FixedNumberText(totals.loss_percent, 1) + " % in the lens at TR " +
           FormatNumber(kThreeDecimals, throw_ratio) + " = " + Lumens(totals.on_screen_lumens);
  }
  if (totals.machines > 1) {
    return std::to_string(totals.machines) + " x " + Lumens(unit_lumens) + " = " +
           Lumens(totals.rig_lumens) + loss + " on screen. Black level adds up too.";
  }
  if (loss.empty()) return Lumens(unit_lumens) + " on screen (rated output).";
  return Lumens(unit_lumens) + " rated" + loss + " on screen.";
}

std::string RigLoadText(const RigLoadTotals& totals) {
  if (!totals.load_published) return "Weight and power draw are not published for this model.";
  std::string text;
  // Weight and power are optional separately, and the comma appears only between two figures: "40
  // kg, 900 W at 220 V in the frame."
  if (totals.has_weight) text = FixedNumberText(totals.weight_kg, 0) + " kg";
  if (totals.has_weight && totals.has_power) text += ", ";
  if (totals.has_power) text += FixedNumberText(totals.power_w, 0) + " W at 220 V";
  return text + (totals.machines > 1 ? " in the frame." : " for this machine.");
}

std::vector<std::string> RigUnitLines(const RigSettings& rig, std::span<const StackUnitShift> units,
                                      const RigPicture& picture, std::size_t most_lines) {
  if (!rig.IsStacked()) return {"One machine: the shift on the Optics tab is the whole of it."};
  const auto machines = static_cast<std::size_t>(StackUnitCount(rig.Grid()));
  // One line is kept for the closing count: 12 machines with `most_lines` at 8 list 7 and end with
  // "... and 5 more machines". A `most_lines` of 0 would wrap around here, since the type is
  // unsigned.
  const std::size_t listed = machines > most_lines ? most_lines - 1 : machines;
  // The span is cut to this length below, and going past its end is undefined, so callers must
  // supply at least the listed units.
  assert(listed <= units.size());
  std::vector<std::string> lines;
  for (const StackUnitShift& unit : units.first(listed)) {
    lines.push_back(UnitLine(rig, unit, picture));
  }
  if (listed < machines) {
    lines.push_back("... and " + std::to_string(machines - listed) +
                    " more machines -- see the report for the whole rig.");
  }
  return lines;
}

}  // namespace kavel
