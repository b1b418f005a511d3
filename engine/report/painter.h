// Draws the report with Cairo: the one painter behind the PDF and the editor's canvas. Lengths are
// those of the target, points or pixels. A painter belongs to one thread.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/math/vector3d.h"
#include "engine/report/draw_items.h"
#include "engine/report/fonts.h"

struct _cairo;
struct _cairo_surface;

namespace kavel {

// Rows from the top, three bytes per pixel, without padding. Not owned.
struct RgbPixels {
  int width = 0;
  int height = 0;
  const std::uint8_t* bytes = nullptr;
};

// Returns nullopt for a frame that has no picture.
using FrameImages = std::function<std::optional<RgbPixels>(const FrameKey&)>;

// Maps the points of draw items to the target.
struct ItemPlacement {
  Point2 offset;
  double scale = 1;
};

class ReportPainter {
 public:
  virtual ~ReportPainter() = default;
  ReportPainter(const ReportPainter&) = delete;
  ReportPainter& operator=(const ReportPainter&) = delete;

  const ReportFonts& Fonts() const { return fonts_; }

  // Intersects with the current clip.
  void PushClip(const ReportBox& box);
  void PopClip();
  bool IsVisible(const ReportBox& box) const { return !box.Within(clips_.back()).IsEmpty(); }

  void FillRect(const Rgb& colour, const ReportBox& box);
  // The line lies inside the box.
  void StrokeRect(const Rgb& colour, const ReportBox& box, double thickness);
  void DrawLine(const Rgb& colour, Point2 from, Point2 to, double width);
  void FillVerticalGradient(const Rgb& top, const Rgb& bottom, const ReportBox& box);
  // Starts at the left of the box and is centred vertically in it; the box's width is not used.
  void DrawText(std::string_view text, const ReportTextStyle& style, const ReportBox& box);
  virtual void DrawImage(const RgbPixels& pixels, const ReportBox& box);

  // Skips items outside the clip. A frame without a picture is drawn as a placeholder.
  void PaintDrawList(std::span<const ReportDrawItem> items, const FrameImages& images,
                     const ItemPlacement& placement);

 protected:
  using Surface = std::shared_ptr<_cairo_surface>;
  // On pixels, edges and baselines are rounded to whole ones, and nothing is thinner than one.
  enum class Medium { kPaper, kPixels };

  ReportPainter(const ReportFonts& fonts, Medium medium) : fonts_(fonts), medium_(medium) {}

  // Nothing may be drawn before this.
  void SetTarget(const Surface& target, const ReportBox& bounds);
  _cairo* Context() const { return context_.get(); }
  ReportBox Snapped(const ReportBox& box) const;

 private:
  void SetColour(const Rgb& colour);
  void DrawPlaceholder(const ReportBox& box, double scale);

  const ReportFonts& fonts_;
  Medium medium_;
  std::shared_ptr<_cairo> context_;
  std::vector<ReportBox> clips_;
};

// The text as Cairo accepts it: U+FFFD for what is not a character, a space for control characters.
// Soft hyphens are left out, except at the end.
std::string PrintableText(std::string_view text);

}  // namespace kavel
