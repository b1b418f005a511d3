// The host's typeface in any size and weight, as views and dialogs show it. Every
// character advances by whole pixels, so the width of a prefix is the position where it ends. Any
// thread: each has its own glyph cache.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "host/values/string.h"

namespace host {

// Height of the default style.
inline constexpr int kTextHeight = 13;

// Bold is drawn twice, one pixel apart, so each character is one pixel wider.
enum class FontWeight { kRegular, kBold };

struct TextStyle {
  int size = 11;  // pixels per em
  FontWeight weight = FontWeight::kRegular;

  friend auto operator<=>(const TextStyle&, const TextStyle&) = default;
};

// How far a shape covers each pixel, 0 to 255, in rows from the top.
struct TextMask {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> coverage;
};

struct Glyph {
  int advance = 0;
  int left = 0;  // from the pen to the mask's first column
  int top = 0;   // from the mask's first row down to the baseline
  TextMask mask;
};

class Typeface;

class Font {
 public:
  // From "res/fonts/DejaVuSans.ttf" beside the module. Characters that the file lacks, and all of
  // them without the file, are empty boxes. The reference is valid until the module changes.
  static Font& Get(const TextStyle& style = {});

  Font(const Typeface& typeface, const TextStyle& style) : typeface_(typeface), style_(style) {}

  int Ascent() const;
  int Descent() const;
  int Width(const String& text);
  const Glyph& GlyphOf(char32_t character) {
    return character < ascii_.size() && ascii_[character] ? *ascii_[character] : Load(character);
  }

 private:
  const Glyph& Load(char32_t character);

  const Typeface& typeface_;
  TextStyle style_;
  std::unordered_map<char32_t, Glyph> glyphs_;
  std::array<const Glyph*, 128> ascii_ = {};  // shortcuts into `glyphs_`
};

// Calls `visit` with each code point.
template <class Visit>
void ForEachCharacter(const String& text, const Visit& visit) {
  const std::string& bytes = text.Utf8();
  for (std::size_t i = 0; i < bytes.size();) {
    const auto lead = static_cast<unsigned char>(bytes[i++]);
    int more = lead < 0x80 ? 0 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    char32_t character = more == 0 ? lead : lead & (0x3F >> more);
    for (; more > 0; --more) character = character << 6 | (bytes[i++] & 0x3F);
    visit(character);
  }
}

int TextWidth(const String& text, const TextStyle& style = {});

// The text from its ascent to its descent, `scale` times as large.
TextMask DrawTextMask(const String& text, int scale = 1, const TextStyle& style = {});

}  // namespace host
