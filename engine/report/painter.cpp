/*
 * Turns boxes, lines, text and pictures into Cairo calls. SetTarget comes first: it makes the
 * context and starts the clip stack that IsVisible, FillRect and DrawText read. PaintDrawList
 * scales and moves each item, skips it if it lies outside the clip, and passes it to the drawing
 * methods. For pixels, Snapped rounds boxes to whole edges; on paper they stay as they are.
 */
#include "engine/report/painter.h"

#include <cairo.h>

#include <algorithm>
#include <cassert>
#include <cmath>

#include "engine/base/text.h"

namespace kavel {
namespace {

constexpr Rgb kPlaceholderFill = {0.88, 0.88, 0.88};
constexpr char kPlaceholderText[] = "Not rendered";
constexpr double kOutlineThickness = 0.5;

using Pattern = std::unique_ptr<cairo_pattern_t, decltype(&cairo_pattern_destroy)>;

bool IsNonCharacter(char32_t code) {
  // Clearing the lowest bit matches the last two codes of every plane at once: 0x1FFFF & 0xFFFE is
  // 0xFFFE.
  return (code & 0xFFFE) == 0xFFFE || (code >= 0xFDD0 && code <= 0xFDEF);
}

struct GlyphRun {
  std::vector<cairo_glyph_t> glyphs;
  std::vector<cairo_text_cluster_t> clusters;  // tie each glyph to its bytes, for searching
};

// Sets one glyph for each code point. The advance is summed as an integer and converted anew for
// each glyph, so rounding does not build up along the line.
GlyphRun SetGlyphs(const ReportFont& font, std::string_view text, double size, Point2 origin) {
  GlyphRun run;
  std::int64_t advance = 0;
  while (!text.empty()) {
    const std::size_t before = text.size();
    const FontGlyph glyph = font.GlyphOf(TakeCodePoint(text));
    run.glyphs.push_back({glyph.index, origin.x + font.Length(advance, size), origin.y});
    run.clusters.push_back({static_cast<int>(before - text.size()), 1});
    advance += glyph.advance;
  }
  return run;
}

void CopyPixels(const RgbPixels& pixels, cairo_surface_t* image) {
  // Cairo needs a flush before its pixels are written directly and a dirty mark afterwards, or it
  // may use stale contents.
  cairo_surface_flush(image);
  unsigned char* const data = cairo_image_surface_get_data(image);
  if (data == nullptr) return;
  const std::ptrdiff_t stride = cairo_image_surface_get_stride(image);
  const std::uint8_t* source = pixels.bytes;
  for (int y = 0; y < pixels.height; ++y) {
    auto* row = reinterpret_cast<std::uint32_t*>(data + y * stride);
    for (int x = 0; x < pixels.width; ++x, source += 3) {
      // Cairo's RGB24 is a 32-bit word with red in bits 16 to 23: the bytes 12 34 56 (hex) become
      // 0xFF123456.
      row[x] = 0xFF000000 | source[0] << 16 | source[1] << 8 | source[2];
    }
  }
  cairo_surface_mark_dirty(image);
}

}  // namespace

// Accepted characters keep their original bytes. Of two soft hyphens at the end, the first is
// dropped, because something still follows it, and the second stays.
std::string PrintableText(std::string_view text) {
  std::string printable;
  while (!text.empty()) {
    const std::string_view before = text;
    const std::optional<char32_t> code = TakeCodePoint(text);
    if (!code || IsNonCharacter(*code)) {
      printable += "\uFFFD";
    } else if (*code < ' ') {
      printable += ' ';
    } else if (*code != kSoftHyphen || text.empty()) {
      printable += before.substr(0, before.size() - text.size());
    }
  }
  return printable;
}

void ReportPainter::SetTarget(const Surface& target, const ReportBox& bounds) {
  context_.reset(cairo_create(target.get()), cairo_destroy);
  // The bottom entry is the whole target and must never be popped, so that clips_.back() stays
  // valid.
  clips_ = {bounds};
  cairo_font_options_t* options = cairo_font_options_create();
  cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
  cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
  cairo_set_font_options(Context(), options);
  cairo_font_options_destroy(options);
}

// Rounds the edges, not the size, so that boxes that touch still touch: 10.4 to 15.7 becomes 10 to
// 16, and a neighbour at 15.7 starts at 16. An empty box is returned unchanged, since the minimum
// of one pixel would make it visible.
ReportBox ReportPainter::Snapped(const ReportBox& box) const {
  if (medium_ == Medium::kPaper || box.IsEmpty()) return box;
  const double x = std::round(box.x);
  const double y = std::round(box.y);
  return {x, y, std::max(std::round(box.Right()) - x, 1.0),
          std::max(std::round(box.Bottom()) - y, 1.0)};
}

void ReportPainter::SetColour(const Rgb& colour) {
  cairo_set_source_rgb(Context(), colour.r, colour.g, colour.b);
}

void ReportPainter::PushClip(const ReportBox& box) {
  const ReportBox clip = Snapped(box).Within(clips_.back());
  // An empty clip is stored with size zero, because Cairo would still fill a rectangle of negative
  // size, on its other side.
  clips_.push_back(clip.IsEmpty() ? ReportBox() : clip);
  cairo_save(Context());
  cairo_rectangle(Context(), clips_.back().x, clips_.back().y, clips_.back().w, clips_.back().h);
  cairo_clip(Context());
}

// Each call must match a PushClip, as clips_ and Cairo's saved states grow and shrink together.
// The restore also brings back the earlier colour.
void ReportPainter::PopClip() {
  assert(clips_.size() > 1);
  clips_.pop_back();
  cairo_restore(Context());
}

void ReportPainter::FillRect(const Rgb& colour, const ReportBox& box) {
  // Cut here, because Cairo's fixed-point coordinates cannot hold a very long sheet.
  const ReportBox visible = Snapped(box).Within(clips_.back());
  if (visible.IsEmpty()) return;
  SetColour(colour);
  cairo_rectangle(Context(), visible.x, visible.y, visible.w, visible.h);
  cairo_fill(Context());
}

// The thickness is snapped as a square: 0.5 becomes one pixel on screen, so a box that ends at y
// 60 gets its bottom bar at 59.
void ReportPainter::StrokeRect(const Rgb& colour, const ReportBox& box, double thickness) {
  const ReportBox outer = Snapped(box);
  const double line = Snapped({0, 0, thickness, thickness}).w;
  FillRect(colour, {outer.x, outer.y, outer.w, line});
  FillRect(colour, {outer.x, outer.Bottom() - line, outer.w, line});
  FillRect(colour, {outer.x, outer.y, line, outer.h});
  FillRect(colour, {outer.Right() - line, outer.y, line, outer.h});
}

// Lines are not snapped, and Cairo's clip alone cuts them. The round caps reach half the width
// beyond both ends.
void ReportPainter::DrawLine(const Rgb& colour, Point2 from, Point2 to, double width) {
  SetColour(colour);
  cairo_set_line_width(Context(), width);
  cairo_set_line_cap(Context(), CAIRO_LINE_CAP_ROUND);
  cairo_move_to(Context(), from.x, from.y);
  cairo_line_to(Context(), to.x, to.y);
  cairo_stroke(Context());
}

void ReportPainter::FillVerticalGradient(const Rgb& top, const Rgb& bottom, const ReportBox& box) {
  const ReportBox area = Snapped(box);
  const Pattern gradient(cairo_pattern_create_linear(0, area.y, 0, area.Bottom()),
                         cairo_pattern_destroy);
  cairo_pattern_add_color_stop_rgb(gradient.get(), 0, top.r, top.g, top.b);
  cairo_pattern_add_color_stop_rgb(gradient.get(), 1, bottom.r, bottom.g, bottom.b);
  cairo_set_source(Context(), gradient.get());
  cairo_rectangle(Context(), area.x, area.y, area.w, area.h);
  cairo_fill(Context());
}

void ReportPainter::DrawText(std::string_view text, const ReportTextStyle& style,
                             const ReportBox& box) {
  const ReportFont& font = fonts_.Of(style);
  const ReportBox& clip = clips_.back();
  // The box's width says nothing about the text's, so the test takes the clip's own and in effect
  // checks the vertical position.
  if (text.empty() || !font.IsLoaded() || !IsVisible({clip.x, box.y, clip.w, box.h})) return;
  double baseline = font.BaselineY(box.y, box.h, style.size);
  if (medium_ == Medium::kPixels) baseline = std::round(baseline);
  const std::string printable = PrintableText(text);
  const GlyphRun run = SetGlyphs(font, printable, style.size, {box.x, baseline});
  const int count = static_cast<int>(run.glyphs.size());
  SetColour(style.colour);
  cairo_set_font_face(Context(), font.Face());
  cairo_set_font_size(Context(), style.size);
  // The clusters must cover exactly the bytes passed here, which is why the glyphs were set from
  // the cleaned text.
  if (medium_ == Medium::kPaper) {
    cairo_show_text_glyphs(Context(), printable.data(), static_cast<int>(printable.size()),
                           run.glyphs.data(), count, run.clusters.data(), count, {});
  } else {
    // Cairo would put each glyph on a whole pixel, which spaces small text unevenly.
    cairo_glyph_path(Context(), run.glyphs.data(), count);
    cairo_fill(Context());
  }
}

void ReportPainter::DrawImage(const RgbPixels& pixels, const ReportBox& box) {
  if (box.IsEmpty()) return;
  const Surface image(cairo_image_surface_create(CAIRO_FORMAT_RGB24, pixels.width, pixels.height),
                      cairo_surface_destroy);
  CopyPixels(pixels, image.get());
  // The scale makes one unit one source pixel: 200 pixels in a box of 100 give a factor of 0.5.
  // The restore undoes it for later drawing.
  cairo_save(Context());
  cairo_translate(Context(), box.x, box.y);
  cairo_scale(Context(), box.w / pixels.width, box.h / pixels.height);
  cairo_set_source_surface(Context(), image.get(), 0, 0);
  // Without padding, scaled pixels would fade towards the edges.
  if (medium_ == Medium::kPixels) {
    cairo_pattern_set_extend(cairo_get_source(Context()), CAIRO_EXTEND_PAD);
  }
  cairo_rectangle(Context(), 0, 0, pixels.width, pixels.height);
  cairo_fill(Context());
  cairo_restore(Context());
}

void ReportPainter::DrawPlaceholder(const ReportBox& box, double scale) {
  FillRect(kPlaceholderFill, box);
  // The caption style is in layout units, so it is converted to points before the target's scale.
  const ReportTextStyle style = kCaptionStyle.Scaled(kPointsPerUnit * scale);
  const double width = fonts_.MeasureText(kPlaceholderText, style);
  // DrawText does not cut text at the box, so a label that does not fit is left out.
  if (width > box.w || style.LineHeight() > box.h) return;
  DrawText(kPlaceholderText, style, box.Inset((box.w - width) / 2, 0));
}

void ReportPainter::PaintDrawList(std::span<const ReportDrawItem> items, const FrameImages& images,
                                  const ItemPlacement& placement) {
  for (const ReportDrawItem& item : items) {
    ReportBox box = item.box.Scaled(placement.scale);
    box.x += placement.offset.x;
    box.y += placement.offset.y;
    // This comes before the images are asked, so no picture is fetched for a frame that is out of
    // view.
    if (!IsVisible(box)) continue;
    const ReportTextStyle& style = item.style;
    switch (item.kind) {
      case DrawItemKind::kFilledBox:
      case DrawItemKind::kRule:
        FillRect(style.colour, box);
        break;
      case DrawItemKind::kOutline:
        StrokeRect(style.colour, box, kOutlineThickness * placement.scale);
        break;
      case DrawItemKind::kText:
        DrawText(item.text, style.Scaled(placement.scale), box);
        break;
      case DrawItemKind::kImage:
        if (const std::optional<RgbPixels> pixels = images(item.image)) {
          DrawImage(*pixels, box);
        } else {
          DrawPlaceholder(box, placement.scale);
        }
        break;
    }
  }
}

}  // namespace kavel
