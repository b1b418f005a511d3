// The editor's top bar: the view switch, the document's name and the dialog's actions.
#include <utility>

#include "engine/base/text.h"
#include "engine/display/text_measure.h"
#include "plugin/report/editor/views.h"
#include "plugin/report/editor/widgets.h"

namespace kavel {
namespace {

constexpr double kFaceHeight = kTopBarHeight - 1;  // above the bottom rule

// From the right edge leftwards.
constexpr std::pair<const char*, EditorAction> kActions[] = {
    {"Export PDF", EditorAction::kExport},
    {"Render all", EditorAction::kRenderAll},
    {"Reload from scene", EditorAction::kReload},
    {"Demo content", EditorAction::kDemo}};

// Returns the right edge.
double DrawMarkAndTitle(EditorPaint& paint) {
  // Matches the left edge at which the text is drawn, and paint.Text gives the drawn width, so the
  // sum is the right edge.
  constexpr double kTitleLeft = 42;
  const EditorPalette& colours = paint.Colours();
  // Maps the mark's own grid to layout units. The peak at 12, 3 lands on 23, 14.75 and the left
  // foot at 4, 21 on 17, 28.25.
  const auto grid = [](double x, double y) { return Point2{14 + 0.75 * x, 12.5 + 0.75 * y}; };
  paint.Polyline(colours.mark, {grid(4, 21), grid(12, 3), grid(20, 21)}, 1.5);
  paint.Polyline(colours.mark, {grid(8, 13), grid(16, 13)}, 1.5);
  return kTitleLeft + paint.Text("Installation report",
                                 {kControlTextSize, FontWeight::kBold, colours.text}, kTitleLeft, 0,
                                 kFaceHeight);
}

// Returns the right edge.
double DrawViewSwitch(EditorPaint& paint, double left) {
  const ReportEditor& editor = paint.Editor();
  // The frame starts without width and grows by each tab, so its right edge is where the next tab
  // begins.
  ReportBox frame = {left, 10.5, 0, 22};
  const auto draw_tab = [&](const std::string& label, EditorAction action, EditorMode mode) {
    // One outline goes round both tabs, so neither draws its own.
    const EditorButton tab = {.label = label,
                              .command = {action},
                              .text_size = kControlTextSize,
                              .active = editor.mode == mode,
                              .outlined = false};
    const double width = ButtonWidth(paint, tab);
    DrawEditorButton(paint, tab, {frame.Right(), frame.y, width, frame.h});
    frame.w += width;
  };
  draw_tab("Edit", EditorAction::kEditView, EditorMode::kEdit);
  draw_tab("Pages · " + std::to_string(editor.pages != nullptr ? editor.pages->size() : 0),
           EditorAction::kPagesView, EditorMode::kPages);
  // Comes after the tabs because only then is the full width known, and because a tab's fill would
  // cover it.
  paint.Outline(paint.Colours().rule, frame);
  return frame.Right();
}

// Returns the right edge for what stands left of the buttons.
double DrawActions(EditorPaint& paint, double right) {
  // Each button ends where `right` stands, then `right` moves left by the button's width and a gap
  // of 10. At a start of 906 and a width of 90, the button begins at 816 and the next one ends at
  // 806. The returned edge therefore already includes the gap.
  for (const auto& [label, action] : kActions) {
    const EditorButton button = {.label = label,
                                 .command = {action},
                                 .text_size = kControlTextSize,
                                 .active = action == EditorAction::kExport};
    const double width = ButtonWidth(paint, button);
    DrawEditorButton(paint, button, {right - width, 9.5, width, 24});
    right -= width + 10;
  }
  return right;
}

// Returns the left edge.
double DrawSectionCount(EditorPaint& paint, double right) {
  constexpr double kHeight = 18.5;
  const std::string text = std::to_string(paint.Editor().report->sections.size()) + " SECTIONS";
  const ReportTextStyle style = SmallCapitals(paint.Colours().tag);
  // The 16 leaves 8 on either side of the text, which is why the text starts at 8 from the pill's
  // left edge.
  const double width = paint.Fonts().MeasureText(text, style) + 16;
  const ReportBox pill = {right - width, (kFaceHeight - kHeight) / 2, width, kHeight};
  // Two overlapping fills, one narrower and one lower than the pill, leave its four corners
  // unpainted, so that it looks rounded.
  paint.Fill(paint.Colours().active, pill.Inset(1, 0));
  paint.Fill(paint.Colours().active, pill.Inset(0, 1));
  paint.Text(text, style, pill.x + 8, pill.y, pill.h);
  return pill.x;
}

void DrawDocumentLine(EditorPaint& paint, double left, double right) {
  const ReportTextStyle style = {.size = kSmallTextSize, .colour = paint.Colours().muted};
  const auto measure = [&](std::string_view text) {
    return paint.Fonts().MeasureText(text, style);
  };
  const std::string line = ShortenText(DocumentLine(*paint.Editor().scene), right - left, measure);
  // Measured again, since even the shortened line can be too wide when little or no room is left
  // between the two sides. Then nothing is drawn.
  if (measure(line) <= right - left) paint.Text(line, style, left, 0, kFaceHeight);
}

}  // namespace

// An empty name or version gets a substitute word. No name and version 12 give "UNTITLED ·
// DATABASE V12".
std::string DocumentLine(const ReportScene& scene) {
  return UppercaseAscii(
      (scene.document_name.empty() ? "Untitled" : scene.document_name) + " · database " +
      (scene.database_version.empty() ? "unknown" : "v" + scene.database_version));
}

// The two sides are drawn first because each returns the edge at which it ends, and the document's
// line gets what remains between them. The gradient goes straight to the canvas, which is why its
// box is scaled here, while the calls on `paint` take layout units.
void DrawEditorTopBar(EditorPaint& paint, double width) {
  const EditorPalette& colours = paint.Colours();
  const EditorPaint::Clip clip(paint, {0, 0, width, kTopBarHeight});
  paint.Canvas().FillVerticalGradient(
      colours.bar_top, colours.bar_bottom,
      ReportBox{0, 0, width, kFaceHeight}.Scaled(paint.Editor().scale));
  paint.Rule(colours.bar_rule, 0, kFaceHeight, width);
  const double left = DrawViewSwitch(paint, DrawMarkAndTitle(paint) + 10);
  const double right = DrawSectionCount(paint, DrawActions(paint, width - 14));
  DrawDocumentLine(paint, left + 14, right - 10);
}

}  // namespace kavel
