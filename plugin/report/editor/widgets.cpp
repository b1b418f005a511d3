/*
 * Draws the editor's small controls in layout units and records a hit region for those that react
 * to the pointer. Nothing here carries out a command: a control only stores it in its region, for
 * whoever looks the region up later. Colours come from the current palette and all widths from the
 * paint's fonts, so measuring and drawing must use the same style. The scroll functions turn an
 * offset into a thumb, and the tooltip reads the regions recorded before it, so it has to be drawn
 * after the buttons.
 */
#include "plugin/report/editor/widgets.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "engine/display/text_measure.h"

namespace kavel {
namespace {

constexpr double kSmallLineHeight = kSmallTextSize * 1.45;

// The lines refer to parts of `text`, so it must be the same text that was wrapped. Returns the
// line count times the line height, which is 0 without lines.
double DrawLines(EditorPaint& paint, std::string_view text, std::span<const TextLine> lines,
                 const Rgb& colour, Point2 at, double line_height) {
  double y = at.y;
  for (const TextLine& line : lines) {
    paint.Text(line.Of(text), {.size = kSmallTextSize, .colour = colour}, at.x, y, line_height);
    y += line_height;
  }
  return y - at.y;
}

// Mixes with the paper's colour whichever palette the button uses.
Rgb Faded(const Rgb& colour) {
  return MixColours(PaperColours::kPaper, colour, 0.25);
}

// Centres the tooltip on the target, then keeps it 4 from the right edge and, with precedence, 4
// from the left. In an area 920 wide, a tooltip of 180 for a target at 880 that is 40 wide would
// start at 810, but is moved to 736. It stands 6 below the target, or 6 above it if the space
// below is too low.
ReportBox PlaceTooltip(const ReportBox& target, double width, double height,
                       const ReportBox& area) {
  const double x = std::max(std::min(area.w - width - 4, target.x + (target.w - width) / 2), 4.0);
  const bool fits_below = target.Bottom() + 6 + height <= area.h;
  return {x, fits_below ? target.Bottom() + 6 : target.y - height - 6, width, height};
}

}  // namespace

ReportTextStyle FittedStyle(const EditorPaint& paint, std::string_view text, ReportTextStyle style,
                            double width) {
  // A text of 120 in a width of 90 is scaled by 0.75. Text that fits keeps its size and is never
  // enlarged.
  const double natural = paint.Fonts().MeasureText(text, style);
  return natural > width ? style.Scaled(width / natural) : style;
}

double DrawEditorLabel(EditorPaint& paint, std::string_view text, const Rgb& colour, Point2 at) {
  paint.Text(UppercaseAscii(text), SmallCapitals(colour), at.x, at.y, kSmallLineHeight);
  return kSmallLineHeight;
}

double DrawWrappedEditorText(EditorPaint& paint, std::string_view text, const Rgb& colour,
                             Point2 at, double width) {
  return DrawLines(paint, text, paint.Fonts().WrapText(text, {kSmallTextSize}, width), colour, at,
                   kSmallLineHeight);
}

// Leaves 11 on either side, as the label is centred. It depends on the text size, so pass the same
// button here and to DrawEditorButton.
double ButtonWidth(const EditorPaint& paint, const EditorButton& button) {
  return paint.Fonts().MeasureText(button.label, {button.text_size}) + 22;
}

void DrawEditorButton(EditorPaint& paint, const EditorButton& button, const ReportBox& box) {
  // A disabled button is recorded too, with its flag, so that a lookup can tell it from an enabled
  // one.
  paint.Record({.box = box,
                .command = button.command,
                .disabled = button.disabled,
                .tooltip = button.tooltip});
  const EditorPalette& colours = button.on_paper ? PaperPalette() : paint.Colours();
  const bool hovered = !button.disabled && paint.PointerIsOver(box);
  if (hovered) {
    paint.Fill(button.active ? colours.hovered_active : colours.hovered, box);
  } else if (button.active) {
    paint.Fill(colours.active, box);
  }

  // A disabled button loses the accent outline and gets the faint label even when it is active,
  // though it keeps the active fill.
  Rgb outline = button.active && !button.disabled ? colours.accent : colours.rule;
  Rgb label = button.active ? colours.active_label : colours.label;
  if (button.disabled) label = colours.faint;
  // Follows the choice of colours, so that a disabled label fades as well. A disabled button never
  // counts as hovered and so stays faded.
  if (button.faded && !hovered) {
    outline = Faded(outline);
    label = Faded(label);
  }
  if (button.outlined) paint.Outline(outline, box);
  const ReportTextStyle style = {.size = button.text_size, .colour = label};
  const double width = paint.Fonts().MeasureText(button.label, style);
  paint.Text(button.label, style, box.x + (box.w - width) / 2, box.y, box.h);
}

void AddEditorRowRegion(EditorPaint& paint, const ReportBox& box) {
  paint.Record({.box = box});
}

void DrawEditorDropdown(EditorPaint& paint, std::string_view text, const EditorCommand& command,
                        Point2 at, double width) {
  const EditorPalette& colours = paint.Colours();
  const ReportBox box = {at.x, at.y, width, kDropdownHeight};
  paint.Record({.box = box, .kind = EditorRegionKind::kDropdown, .command = command});
  paint.Fill(colours.well, box);
  paint.Outline(colours.rule, box);
  const ReportTextStyle style = {.size = kControlTextSize, .colour = colours.text};
  const auto measure = [&](std::string_view part) {
    return paint.Fonts().MeasureText(part, style);
  };
  // The 28 is 8 before the text and 20 after it. The arrow starts 15 from the right edge, which
  // leaves 5 between them.
  paint.Text(ShortenText(text, width - 28, measure), style, box.x + 8, box.y, box.h);
  const double x = box.Right() - 11;
  const double y = box.y + 12;
  paint.Polyline(colours.text, {{x - 4, y - 2}, {x, y + 2}, {x + 4, y - 2}}, 1.2);
}

void DrawEditorCheckbox(EditorPaint& paint, std::string_view label, bool checked,
                        const EditorCommand& command, Point2 at, double width) {
  constexpr double kSide = 13;
  constexpr double kLabelLeft = 19;
  const EditorPalette& colours = paint.Colours();
  // Centres the square in the row: (18.85 - 13) / 2 puts it 2.925 below the top.
  const ReportBox box = {at.x, at.y + (kCheckboxHeight - kSide) / 2, kSide, kSide};
  paint.Fill(checked ? colours.accent : colours.well, box);
  if (checked) {
    paint.Polyline({1, 1, 1},
                   {{box.x + 3, box.y + 6.5}, {box.x + 5.5, box.y + 9}, {box.x + 10, box.y + 3.5}},
                   1.6);
  } else {
    paint.Outline(colours.muted, box);
  }
  // A long label is made smaller rather than cut off.
  const ReportTextStyle style = FittedStyle(
      paint, label, {.size = kControlTextSize, .colour = colours.label}, width - kLabelLeft);
  const double label_width = paint.Text(label, style, at.x + kLabelLeft, at.y, kCheckboxHeight);
  // Recorded last because the region reaches to the end of the label, whose width is known only
  // once it is drawn.
  paint.Record({.box = {at.x, at.y, kLabelLeft + label_width, kCheckboxHeight},
                .kind = EditorRegionKind::kCheckbox,
                .command = command});
}

void DrawLayoutChoice(EditorPaint& paint, const ReportFrameLayout& layout, bool selected,
                      std::int32_t block, Point2 at) {
  const EditorPalette& colours = paint.Colours();
  const ReportBox box = {at.x, at.y, kLayoutChoiceWidth, kLayoutChoiceHeight};
  paint.Record({.box = box,
                .kind = EditorRegionKind::kLayoutChoice,
                .command = {.action = EditorAction::kSetLayout, .block = block, .sub = layout.id}});
  if (selected) paint.Fill(colours.active, box);
  paint.Outline(selected ? colours.accent : colours.rule, box);
  for (const ReportBox& cell : layout.cells) {
    // Cells are relative to a corner 3.5 inside the choice. A cell at 0 with a width of 20 is
    // outlined from 3.5 to 24.5. The extra unit lets cells that lie one unit apart share an edge.
    paint.Outline(colours.label,
                  {at.x + 3.5 + cell.x, at.y + 3.5 + cell.y, cell.w + 1, cell.h + 1});
  }
}

double ScrollRange(const ViewScroll& scroll, double view_height) {
  return std::max(scroll.content_height - view_height, 0.0);
}

// The thumb takes the share of the view's height that the view takes of the content, but at least
// 26. With a view of 400, content of 1600 and an offset of 600, the length is 100, the travel 300
// and the position 600 / 1200 * 300 = 150. The lower limits of 1 prevent a division by zero when
// there is no content or nothing to scroll.
ScrollThumb ThumbOf(const ViewScroll& scroll, double view_height) {
  const double length =
      std::max(view_height * view_height / std::max(scroll.content_height, 1.0), 26.0);
  const double travel = std::max(view_height - length, 1.0);
  return {scroll.offset / std::max(ScrollRange(scroll, view_height), 1.0) * travel, length, travel};
}

void DrawEditorScrollbar(EditorPaint& paint, EditorRegionKind kind, const ReportBox& view,
                         const ViewScroll& scroll) {
  if (ScrollRange(scroll, view.h) <= 0.5) return;
  // The region is twice as wide as the drawn thumb and covers the view's whole height, so it also
  // takes in the track above and below the thumb.
  paint.Record({.box = {view.Right() - 12, view.y, 12, view.h}, .kind = kind});
  const ScrollThumb thumb = ThumbOf(scroll, view.h);
  paint.Fill(paint.Colours().faint,
             {view.Right() - 9, view.y + 2 + thumb.position, 6, thumb.length - 4});
}

void DrawEditorTooltip(EditorPaint& paint, const ReportBox& area) {
  const ReportEditor& editor = paint.Editor();
  const EditorHitRegion* button =
      editor.pointer ? EnabledButtonAt(editor.regions, *editor.pointer) : nullptr;
  if (button == nullptr || button->tooltip.title.empty()) return;

  const auto [title, body] = button->tooltip;
  const EditorPalette& colours = paint.Colours();
  const ReportTextStyle plain = {.size = kSmallTextSize, .colour = colours.text};
  // Rounded to whole pixels, so that all lines fall alike on the pixel grid. At a scale of 1.25,
  // 17.5 pixels become 18, which is 14.4 units.
  const double line_height = std::round(14 * editor.scale) / editor.scale;
  // A lone title sets the width itself. With a body the width is fixed, the body wraps and the
  // title shrinks to fit.
  const double width = body.empty() ? paint.Fonts().MeasureText(title, plain) + 16 : 180;
  const std::vector<TextLine> lines = paint.Fonts().WrapText(body, plain, width - 16);
  const double body_height = body.empty() ? 0 : 2 + static_cast<double>(lines.size()) * line_height;
  // The 12 is the margin of 6 above and below the text. The 2 in the body's height is the gap
  // after the title, hence the body's start at 8 plus a line.
  const ReportBox box = PlaceTooltip(button->box, width, 12 + line_height + body_height, area);

  paint.Fill(colours.panel, box);
  paint.Outline(colours.rule, box);
  paint.Fill(colours.accent, {box.x, box.y, box.w, 2});
  if (body.empty()) {
    paint.Text(title, plain, box.x + 8, box.y + 6, line_height);
    return;
  }
  const std::string capitals = UppercaseAscii(title);
  paint.Text(capitals, FittedStyle(paint, capitals, SmallCapitals(colours.label), width - 16),
             box.x + 8, box.y + 6, line_height);
  DrawLines(paint, body, lines, colours.text, {box.x + 8, box.y + 8 + line_height}, line_height);
}

}  // namespace kavel
