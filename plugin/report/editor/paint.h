// One paint of the editor: draws in layout units on a canvas of pixels, and records regions. While
// it measures, it does neither. Main thread.
#pragma once

#include <span>
#include <string_view>
#include <utility>

#include "plugin/report/editor/editor.h"

namespace kavel {

class EditorPaint {
 public:
  EditorPaint(ReportEditor& editor, ReportCanvas& canvas) : editor_(editor), canvas_(canvas) {}

  ReportEditor& Editor() const { return editor_; }
  ReportCanvas& Canvas() const { return canvas_; }
  const EditorPalette& Colours() const { return editor_.palette; }
  const ReportFonts& Fonts() const { return canvas_.Fonts(); }
  double LineHeight(const ReportTextStyle& style) const { return style.LineHeight(editor_.scale); }

  bool IsMeasuring() const { return measuring_; }
  // Runs `draw` without any effect, and returns its result.
  template <class Draw>
  double Measure(const Draw& draw) {
    const bool before = std::exchange(measuring_, true);
    const double result = draw();
    measuring_ = before;
    return result;
  }

  // Limits drawing, new regions and hovering to a box for as long as it lives.
  class Clip {
   public:
    Clip(EditorPaint& paint, const ReportBox& box);
    ~Clip();
    Clip(const Clip&) = delete;
    Clip& operator=(const Clip&) = delete;

   private:
    EditorPaint& paint_;
    ReportBox before_;
  };

  // Fills in the region's clip.
  void Record(EditorHitRegion region);
  bool IsVisible(const ReportBox& box) const { return !box.Within(clip_).IsEmpty(); }
  bool PointerIsOver(const ReportBox& box) const;

  void Fill(const Rgb& colour, const ReportBox& box);
  // One pixel thick at any scale.
  void Outline(const Rgb& colour, const ReportBox& box);
  // A horizontal line that is one unit thick.
  void Rule(const Rgb& colour, double x, double y, double width) { Fill(colour, {x, y, width, 1}); }
  void Polyline(const Rgb& colour, std::initializer_list<Point2> points, double width);
  // Starts at `x` and is centred in the strip. Returns the text's width.
  double Text(std::string_view text, const ReportTextStyle& style, double x, double top,
              double height);
  // Paints laid-out items with their point (0, 0) at `origin`.
  void Items(std::span<const ReportDrawItem> items, Point2 origin);

 private:
  ReportEditor& editor_;
  ReportCanvas& canvas_;
  bool measuring_ = false;
  ReportBox clip_ = {0, 0, 1e9, 1e9};
};

}  // namespace kavel
