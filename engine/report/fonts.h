// The report's two fonts, and the one way of measuring text that the layout, the editor and the PDF
// share: unhinted advances without kerning, so that a width is proportional to the size. Texts are
// UTF-8. Immutable once loaded.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/report/page_style.h"

struct _cairo_font_face;

namespace kavel {

inline constexpr char kFontsMissingText[] =
    "The fonts in res/fonts are missing. Reinstall the plug-in.";

// Has no width. Only the painter shows it, as a hyphen, where it ends a line.
inline constexpr char32_t kSoftHyphen = 0xAD;

struct FontGlyph {
  std::uint16_t index = 0;
  std::uint16_t advance = 0;  // in font units
};

// Byte offsets into a text; `end` lies just past the line.
struct TextLine {
  int start = 0;
  int end = 0;

  std::string_view Of(std::string_view text) const { return text.substr(start, end - start); }
  friend bool operator==(const TextLine&, const TextLine&) = default;
};

class ReportFont {
 public:
  // If the file cannot be read, the font is not loaded and every text has the width 0.
  explicit ReportFont(const std::filesystem::path& file);

  bool IsLoaded() const { return face_ != nullptr; }
  _cairo_font_face* Face() const { return face_.get(); }

  // The font's placeholder glyph for a character that it lacks; a space for a control character;
  // the glyph of U+FFFD for malformed bytes, which TakeCodePoint returns as nullopt.
  FontGlyph GlyphOf(std::optional<char32_t> character) const {
    const char32_t code = character.value_or(0xFFFD);
    return code < glyphs_.size() ? glyphs_[code] : missing_;
  }
  double Length(std::int64_t font_units, double size) const {
    return static_cast<double>(font_units) * size / units_per_em_;
  }
  double Width(std::string_view text, double size) const;
  // The baseline that centres ascent and descent between `top` and `top + height`.
  double BaselineY(double top, double height, double size) const;

  // Breaks at line feeds and, greedily, at spaces, of which one is dropped, at soft hyphens, and
  // after a hyphen or dash that joins two words. A word that is still wider than `max_width` breaks
  // after any other dash, or else between characters. Returns at least one line.
  std::vector<TextLine> Wrap(std::string_view text, double max_width, double size) const;

 private:
  int FittingLength(std::string_view paragraph, double max_width, double size) const;

  std::shared_ptr<_cairo_font_face> face_;
  std::vector<FontGlyph> glyphs_;  // by code point
  FontGlyph missing_;
  double units_per_em_ = 1;
  int ascent_minus_descent_ = 0;
};

class ReportFonts {
 public:
  explicit ReportFonts(const std::filesystem::path& folder)
      : regular_(folder / "DejaVuSans.ttf"), bold_(folder / "DejaVuSans-Bold.ttf") {}

  bool IsLoaded() const { return regular_.IsLoaded() && bold_.IsLoaded(); }
  const ReportFont& Of(const ReportTextStyle& style) const {
    return style.weight == FontWeight::kBold ? bold_ : regular_;
  }

  double MeasureText(std::string_view text, const ReportTextStyle& style) const {
    return Of(style).Width(text, style.size);
  }
  std::vector<TextLine> WrapText(std::string_view text, const ReportTextStyle& style,
                                 double max_width) const {
    return Of(style).Wrap(text, max_width, style.size);
  }

 private:
  ReportFont regular_;
  ReportFont bold_;
};

}  // namespace kavel
