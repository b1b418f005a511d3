/*
 * Renders text into coverage masks with FreeType. Font::Get finds the calling thread's Typeface,
 * which owns the font file and one Font per style; a Font renders a glyph on first use and keeps
 * it. DrawTextMask then stamps the glyphs along a pen position. A character that cannot be
 * rendered gets a drawn box, so measuring and drawing work even without the font file.
 */
#include "host/pictures/text.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "host/system/system.h"

namespace host {
namespace {

// Metrics at the default size, in pixels.
constexpr int kAscent = 10;
constexpr int kBoxWidth = 7;

// Smaller glyphs are fitted to the pixel rows, which keeps them crisp.
constexpr int kSmallestUnhinted = 20;

// Scales a length given for the default size 11: 10 pixels become 20 at size 22. At least 1, so
// strokes do not vanish at small sizes.
int AtSize(int pixels, int size) {
  return std::max(1, static_cast<int>(std::lround(double(pixels) * size / TextStyle().size)));
}

// Merges `from` into `to` with its top left corner at (x, y).
void Stamp(const TextMask& from, int x, int y, TextMask& to) {
  // The bounds skip the parts of `from` that fall outside `to`; with y = -2 the first two rows are
  // left out.
  for (int row = std::max(0, -y); row < std::min(from.height, to.height - y); ++row) {
    for (int column = std::max(0, -x); column < std::min(from.width, to.width - x); ++column) {
      std::uint8_t& covered = to.coverage[std::size_t(y + row) * to.width + x + column];
      // Takes the larger coverage rather than the sum, which could overflow where glyphs overlap.
      covered = std::max(covered, from.coverage[std::size_t(row) * from.width + column]);
    }
  }
}

TextMask EmptyMask(int width, int height) {
  return {width, height, std::vector<std::uint8_t>(std::size_t(width) * height)};
}

// At the default size the box is 6 pixels wide and 9 high, stands on the baseline and advances by
// 7, which leaves a gap of one stroke before the next.
Glyph EmptyBox(int size) {
  const int stroke = AtSize(1, size);
  const int advance = AtSize(kBoxWidth, size);
  const int height = AtSize(kAscent, size) - stroke;
  Glyph box = {advance, 0, height, EmptyMask(advance - stroke, height)};
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < box.mask.width; ++x) {
      const int from_edge = std::min({x, y, box.mask.width - 1 - x, height - 1 - y});
      if (from_edge < stroke) box.mask.coverage[std::size_t(y) * box.mask.width + x] = 255;
    }
  }
  return box;
}

void Embolden(Glyph& glyph) {
  TextMask heavy = EmptyMask(glyph.mask.width + 1, glyph.mask.height);
  Stamp(glyph.mask, 0, 0, heavy);
  Stamp(glyph.mask, 1, 0, heavy);
  glyph.mask = std::move(heavy);
  ++glyph.advance;
}

}  // namespace

// A font file and the fonts made from it.
class Typeface {
 public:
  explicit Typeface(const Filename& module_folder) : folder_(module_folder) {
    // On failure `face_` stays null, and Render then returns nothing for every character.
    if (folder_.empty() || FT_Init_FreeType(&library_) != 0) return;
    FT_New_Face(library_, (folder_ / "res" / "fonts" / "DejaVuSans.ttf").c_str(), 0, &face_);
  }
  ~Typeface() {
    if (library_ != nullptr) FT_Done_FreeType(library_);  // with its face
  }
  // Not copyable: the fonts refer back to this object, and the library must be released once.
  Typeface(const Typeface&) = delete;
  Typeface& operator=(const Typeface&) = delete;

  const Filename& Folder() const { return folder_; }
  Font& InStyle(const TextStyle& style) {
    // Creates the font only for a new style. Map entries do not move, so earlier references stay
    // valid.
    return fonts_.try_emplace(style, *this, style).first->second;
  }

  std::optional<Glyph> Render(char32_t character, int size) const {
    const FT_UInt index = face_ == nullptr ? 0 : FT_Get_Char_Index(face_, character);
    // Index 0 means that the font lacks the character. The size is set on each call because fonts
    // of all sizes share the face.
    if (index == 0 || FT_Set_Pixel_Sizes(face_, 0, size) != 0) return {};
    const FT_Int32 hinting = size < kSmallestUnhinted ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING;
    if (FT_Load_Glyph(face_, index, hinting | FT_LOAD_RENDER) != 0) return {};

    const FT_GlyphSlot slot = face_->glyph;
    // The advance is in 16.16 fixed point, so 458752 is 7 pixels.
    Glyph glyph = {static_cast<int>(std::lround(slot->linearHoriAdvance / 65536.0)),
                   slot->bitmap_left, slot->bitmap_top,
                   EmptyMask(slot->bitmap.width, slot->bitmap.rows)};
    for (int row = 0; row < glyph.mask.height; ++row) {
      // FreeType's rows may be padded, so the source steps by pitch and the mask by its width.
      std::copy_n(slot->bitmap.buffer + row * slot->bitmap.pitch, glyph.mask.width,
                  glyph.mask.coverage.begin() + row * glyph.mask.width);
    }
    return glyph;
  }

 private:
  Filename folder_;
  FT_Library library_ = nullptr;
  FT_Face face_ = nullptr;
  std::map<TextStyle, Font> fonts_;
};

Font& Font::Get(const TextStyle& style) {
  // One per thread, because neither the FreeType face nor the glyph caches are locked.
  thread_local std::optional<Typeface> typeface;
  const Filename& folder = GeGetPluginPath();
  // Replacing the typeface destroys its fonts and glyphs, which ends the references handed out
  // before.
  if (!typeface || typeface->Folder().native() != folder.native()) typeface.emplace(folder);
  return typeface->InStyle({std::max(style.size, 1), style.weight});
}

int Font::Ascent() const {
  return AtSize(kAscent, style_.size);
}

int Font::Descent() const {
  return AtSize(kTextHeight - kAscent, style_.size);
}

int Font::Width(const String& text) {
  int width = 0;
  ForEachCharacter(text, [&](char32_t character) { width += GlyphOf(character).advance; });
  return width;
}

const Glyph& Font::Load(char32_t character) {
  // References to the map's elements survive rehashing; the pointers in `ascii_` rely on this.
  const auto [entry, is_new] = glyphs_.try_emplace(character);
  Glyph& glyph = entry->second;
  if (is_new) {
    std::optional<Glyph> rendered = typeface_.Render(character, style_.size);
    glyph = rendered ? std::move(*rendered) : EmptyBox(style_.size);
    if (style_.weight != FontWeight::kRegular) Embolden(glyph);
    if (character < ascii_.size()) ascii_[character] = &glyph;
  }
  return glyph;
}

int TextWidth(const String& text, const TextStyle& style) {
  return Font::Get(style).Width(text);
}

TextMask DrawTextMask(const String& text, int scale, const TextStyle& style) {
  Font& font = Font::Get(style);
  // The enlarged font supplies the shapes, the normal one the layout.
  Font& enlarged = Font::Get({style.size * scale, style.weight});
  TextMask mask = EmptyMask(font.Width(text) * scale, (font.Ascent() + font.Descent()) * scale);
  int pen = 0;
  ForEachCharacter(text, [&](char32_t character) {
    const Glyph& glyph = enlarged.GlyphOf(character);
    // Puts the glyph's baseline at the scaled ascent: at scale 2 in the default style the baseline
    // is at 20, so a glyph with top 18 starts in row 2.
    Stamp(glyph.mask, pen + glyph.left, font.Ascent() * scale - glyph.top, mask);
    // Uses the rounded advance of the normal size so that the text fills exactly the width
    // reserved above. An advance of 7.4 gives 7 * 3 = 21 at scale 3, where the enlarged glyph's
    // own would be 22.
    pen += font.GlyphOf(character).advance * scale;
  });
  return mask;
}

}  // namespace host
