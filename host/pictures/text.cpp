#include "host/pictures/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cmath>
#include <memory>

#include "host/system/system.h"

namespace host {
namespace {

constexpr int kFontSize = 11;
constexpr int kAscent = 10;
// Width of a character without a glyph, and of every character if the font is missing.
constexpr int kUnknownWidth = 7;

// Decodes the text, which is valid UTF-8, into code points.
std::vector<char32_t> Characters(const String& text) {
  std::vector<char32_t> characters;
  for (const char each : text.Utf8()) {
    const auto byte = static_cast<unsigned char>(each);
    if (byte < 0x80) {
      characters.push_back(byte);
    } else if (byte < 0xC0) {
      characters.back() = characters.back() << 6 | (byte & 0x3F);
    } else {
      characters.push_back(byte & (byte < 0xE0 ? 0x1F : byte < 0xF0 ? 0x0F : 0x07));
    }
  }
  return characters;
}

class Font {
 public:
  // A missing file gives a font without glyphs.
  explicit Font(const Filename& file) {
    if (FT_Init_FreeType(&library_) == 0) FT_New_Face(library_, file.c_str(), 0, &face_);
  }
  ~Font() {
    if (library_ != nullptr) FT_Done_FreeType(library_);  // also frees the face
  }
  Font(const Font&) = delete;
  Font& operator=(const Font&) = delete;

  int WidthOf(char32_t character) const {
    if (!Load(character, 1, FT_LOAD_NO_HINTING)) return kUnknownWidth;
    return static_cast<int>(std::lround(face_->glyph->advance.x / 64.0));
  }

  // Draws the character's glyph into `mask` at `x`, or an empty box if the font has none.
  void Draw(char32_t character, int x, int scale, TextMask& mask) const {
    if (!Load(character, scale, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) {
      DrawBox(x, scale, mask);
      return;
    }
    const FT_GlyphSlot glyph = face_->glyph;
    const FT_Bitmap& bitmap = glyph->bitmap;
    const int left = x + glyph->bitmap_left;
    const int top = kAscent * scale - glyph->bitmap_top;
    for (int row = 0; row < static_cast<int>(bitmap.rows); ++row) {
      for (int column = 0; column < static_cast<int>(bitmap.width); ++column) {
        Cover(mask, left + column, top + row, bitmap.buffer[row * bitmap.pitch + column]);
      }
    }
  }

 private:
  bool Load(char32_t character, int scale, FT_Int32 flags) const {
    if (face_ == nullptr) return false;
    const FT_UInt glyph = FT_Get_Char_Index(face_, character);
    return glyph != 0 && FT_Set_Pixel_Sizes(face_, 0, kFontSize * scale) == 0 &&
           FT_Load_Glyph(face_, glyph, flags) == 0;
  }

  static void Cover(TextMask& mask, int x, int y, std::uint8_t coverage) {
    if (x < 0 || y < 0 || x >= mask.width || y >= mask.height) return;
    std::uint8_t& covered = mask.coverage[std::size_t(y) * mask.width + x];
    covered = std::max(covered, coverage);
  }

  static void DrawBox(int x, int scale, TextMask& mask) {
    const int right = kUnknownWidth * scale - 1 - scale;  // leaves a gap of one pixel
    const int bottom = kAscent * scale;
    for (int row = scale; row < bottom; ++row) {
      for (int column = 0; column <= right; ++column) {
        const bool edge =
            row < 2 * scale || row >= bottom - scale || column < scale || column > right - scale;
        if (edge) Cover(mask, x + column, row, 255);
      }
    }
  }

  FT_Library library_ = nullptr;
  FT_Face face_ = nullptr;
};

// The font installed with the module.
const Font& TheFont() {
  static Filename file;
  static std::unique_ptr<Font> font;
  const Filename& folder = GeGetPluginPath();
  const Filename current = folder.empty() ? folder : folder / "res" / "fonts" / "DejaVuSans.ttf";
  if (font == nullptr || file != current) {
    font = std::make_unique<Font>(current);
    file = current;
  }
  return *font;
}

}  // namespace

int TextWidth(const String& text) {
  int width = 0;
  for (const char32_t character : Characters(text)) width += TheFont().WidthOf(character);
  return width;
}

TextMask DrawTextMask(const String& text, int scale) {
  TextMask mask = {TextWidth(text) * scale, kTextHeight * scale, {}};
  mask.coverage.resize(std::size_t(mask.width) * mask.height);
  int x = 0;
  for (const char32_t character : Characters(text)) {
    TheFont().Draw(character, x, scale, mask);
    x += TheFont().WidthOf(character) * scale;
  }
  return mask;
}

}  // namespace host
