// The small controls that the editor's views are made of. Each draws itself and records its region.
// Main thread.
#pragma once

#include <string_view>

#include "engine/report/frames.h"
#include "plugin/report/editor/paint.h"

namespace kavel {

inline constexpr double kControlTextSize = 13;
inline constexpr double kSmallTextSize = 10;
inline constexpr double kDropdownHeight = 24;
inline constexpr double kCheckboxHeight = 18.85;
inline constexpr double kLayoutChoiceWidth = 48;
inline constexpr double kLayoutChoiceHeight = 32;

constexpr ReportTextStyle SmallCapitals(const Rgb& colour) {
  return {kSmallTextSize, FontWeight::kBold, colour};
}
// Reduces the size if the text would be wider than `width`.
ReportTextStyle FittedStyle(const EditorPaint& paint, std::string_view text, ReportTextStyle style,
                            double width);

// Both return the height that they use.
double DrawEditorLabel(EditorPaint& paint, std::string_view text, const Rgb& colour, Point2 at);
double DrawWrappedEditorText(EditorPaint& paint, std::string_view text, const Rgb& colour,
                             Point2 at, double width);

struct EditorButton {
  std::string_view label;
  EditorCommand command;
  EditorTooltip tooltip;
  double text_size = kSmallTextSize;
  bool active = false;
  bool disabled = false;
  bool outlined = true;
  bool on_paper = false;
  bool faded = false;  // recedes into the paper until it is hovered
};

// The width that suits the label.
double ButtonWidth(const EditorPaint& paint, const EditorButton& button);
void DrawEditorButton(EditorPaint& paint, const EditorButton& button, const ReportBox& box);

// An invisible region, so that the pointer's entering it causes a repaint.
void AddEditorRowRegion(EditorPaint& paint, const ReportBox& box);

void DrawEditorDropdown(EditorPaint& paint, std::string_view text, const EditorCommand& command,
                        Point2 at, double width);
void DrawEditorCheckbox(EditorPaint& paint, std::string_view label, bool checked,
                        const EditorCommand& command, Point2 at, double width);
void DrawLayoutChoice(EditorPaint& paint, const ReportFrameLayout& layout, bool selected,
                      std::int32_t block, Point2 at);

struct ScrollThumb {
  double position = 0;  // from the top of the view
  double length = 0;
  double travel = 1;  // the largest position
};
// The largest offset.
double ScrollRange(const ViewScroll& scroll, double view_height);
ScrollThumb ThumbOf(const ViewScroll& scroll, double view_height);
// At the right edge of the view, unless all of its content shows.
void DrawEditorScrollbar(EditorPaint& paint, EditorRegionKind kind, const ReportBox& view,
                         const ViewScroll& scroll);

// Of the button under the pointer, among the regions recorded so far.
void DrawEditorTooltip(EditorPaint& paint, const ReportBox& area);

}  // namespace kavel
