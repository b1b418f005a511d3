/*
 * Lays out a grid of panels that starts in one corner box and grows towards the roomier side.
 * HudDockLayout works in a fixed order: the full-size box gives the anchor, the anchor gives the
 * directions of growth, and these give the room into which FitGrid shrinks the panels.
 * HudPanelPlacement and HudDockBounds only read the finished dock.
 */
#include "engine/display/hud_dock.h"

#include <algorithm>

namespace kavel {
namespace {

constexpr double kFullSize = 76;
constexpr double kLeastSize = 34;
constexpr double kPanelToSize = 1.7;
constexpr double kLabelBesideText = 35;
constexpr double kColumnGap = 6;
constexpr double kRowGap = 12;
constexpr double kMostColumns = 10;
constexpr std::int32_t kMostRows = 3;

// Clear of the host's own texts along the top and the bottom.
ScreenBox UsableArea(const ScreenFrame& frame) {
  return {frame.left + 12.0, frame.top + 40.0, frame.right - 12.0, frame.bottom - 42.0};
}

// For a count and a divisor of at least 1: 7 by 3 gives 6 / 3 + 1 = 3.
std::int32_t DivideRoundingUp(std::int32_t count, std::int32_t by) {
  return (count - 1) / by + 1;
}

// Needs the base size. If the box is larger than the usable area, the range shrinks to the area's
// left or top edge instead of turning negative.
void PlaceAnchor(HudDock& dock, const ScreenFrame& frame, Point2 position) {
  const ScreenBox area = UsableArea(frame);
  const ScreenBox range = {area.x0, area.y0, std::max(area.x1 - dock.base_width, area.x0),
                           std::max(area.y1 - dock.base_height, area.y0)};
  dock.anchor_range = range;
  dock.anchor = {range.x0 + (range.x1 - range.x0) * position.x,
                 range.y0 + (range.y1 - range.y0) * position.y};
  dock.right = dock.anchor.x + dock.base_width / 2 > frame.Centre().x;
  dock.bottom = dock.anchor.y + dock.base_height / 2 > frame.Centre().y;
}

// The room on the side to which the dock grows.
Point2 RoomOf(const HudDock& dock, const ScreenBox& area) {
  return {dock.right ? dock.anchor.x + dock.base_width - area.x0 : area.x1 - dock.anchor.x,
          dock.bottom ? dock.anchor.y + dock.base_height - area.y0 : area.y1 - dock.anchor.y};
}

// Takes as many columns as fit at the least size, then the largest size that this grid allows. At
// full size 76, a room 400 wide fits 406 / 63.8, so 6 columns; 20 panels would need 4 rows, so
// they get 3 rows of 7 columns. The width then allows a size of only 30.6, and the least size of
// 34 wins, even though the grid overflows the room.
void FitGrid(HudDock& dock, Point2 room, double full_size) {
  // At a small scale the full size is itself the minimum, so panels never grow beyond it.
  const double least = std::min(kLeastSize, full_size);
  const double fitting = (room.x + kColumnGap) / (kPanelToSize * least + kColumnGap);
  dock.columns =
      std::min(static_cast<std::int32_t>(std::clamp(fitting, 1.0, kMostColumns)), dock.count);
  std::int32_t rows = DivideRoundingUp(dock.count, dock.columns);
  if (rows > kMostRows) {
    rows = kMostRows;
    dock.columns = DivideRoundingUp(dock.count, kMostRows);
  }
  // One gap is added to the room because n panels have only n - 1 gaps between them.
  const double by_width = ((room.x + kColumnGap) / dock.columns - kColumnGap) / kPanelToSize;
  const double by_height = ((room.y + kRowGap) / rows - dock.label_height - kRowGap) / kPanelToSize;
  dock.size = std::max(std::min({by_width, by_height, full_size}), least);
}

}  // namespace

HudDock HudDockLayout(const ScreenFrame& frame, std::int32_t count, const HudDockStyle& style) {
  const double full_size = kFullSize * style.scale;
  HudDock dock;
  // At least one panel also means at least one column, by which the placement divides.
  dock.count = std::max(count, 1);
  dock.label_height = style.text_size + kLabelBesideText;
  dock.base_width = kPanelToSize * full_size;
  dock.base_height = dock.base_width + dock.label_height;
  PlaceAnchor(dock, frame, style.position);
  FitGrid(dock, RoomOf(dock, UsableArea(frame)), full_size);

  const double side = kPanelToSize * dock.size;
  dock.half = side / 2;
  dock.cell_width = side + kColumnGap;
  dock.cell_height = dock.label_height + side + kRowGap;
  return dock;
}

HudPanel HudPanelPlacement(const HudDock& dock, std::int32_t index) {
  const std::int32_t row = index / dock.columns;
  const double across = dock.half + index % dock.columns * dock.cell_width;
  const double down = dock.half + row * dock.cell_height;
  // Offsets are mirrored from the far edge when the dock grows left or up, so panel 0 stays in the
  // corner. Labels stay above their panels either way, hence the label height is added only when
  // growing downwards.
  return {.centre = {dock.anchor.x + (dock.right ? dock.base_width - across : across),
                     dock.anchor.y +
                         (dock.bottom ? dock.base_height - down : dock.label_height + down)},
          .size = dock.size,
          .count = dock.count,
          .index = index};
}

ScreenBox HudDockBounds(const HudDock& dock) {
  ScreenBox bounds = {dock.anchor.x, dock.anchor.y, dock.anchor.x, dock.anchor.y};
  for (std::int32_t index = 0; index < dock.count; ++index) {
    const ScreenBox cell = ScreenBox::Around(HudPanelPlacement(dock, index).centre, dock.half);
    bounds = {std::min(bounds.x0, cell.x0), std::min(bounds.y0, cell.y0 - dock.label_height),
              std::max(bounds.x1, cell.x1), std::max(bounds.y1, cell.y1)};
  }
  return bounds;
}

}  // namespace kavel
