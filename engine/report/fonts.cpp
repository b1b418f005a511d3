#include "engine/report/fonts.h"

#include <cairo-ft.h>
#include <freetype/ftadvanc.h>

#include <algorithm>
#include <array>
#include <utility>

#include "engine/base/text.h"

namespace kavel {
namespace {

// Characters of the editor that the fonts lack, each with its nearest.
constexpr std::pair<char32_t, char32_t> kSubstitutes[] = {{U'⤓', U'↧'}};

FontGlyph ReadGlyph(FT_Face face, FT_UInt index) {
  FT_Fixed advance = 0;
  FT_Get_Advance(face, index, FT_LOAD_NO_SCALE, &advance);
  return {static_cast<std::uint16_t>(index), static_cast<std::uint16_t>(advance)};
}

std::vector<FontGlyph> ReadGlyphTable(FT_Face face, FontGlyph missing) {
  std::vector<FontGlyph> glyphs(0x10000, missing);
  FT_UInt index = 0;
  for (FT_ULong code = FT_Get_First_Char(face, &index); index != 0 && code <= kLastCodePoint;
       code = FT_Get_Next_Char(face, code, &index)) {
    if (code >= glyphs.size()) glyphs.resize(code + 1, missing);
    glyphs[code] = ReadGlyph(face, index);
  }
  std::fill_n(glyphs.begin(), ' ', glyphs[' ']);
  glyphs[kSoftHyphen] = {glyphs['-'].index, 0};
  for (const auto& [wanted, nearest] : kSubstitutes) {
    if (glyphs[wanted].index == 0) glyphs[wanted] = glyphs[nearest];
  }
  return glyphs;
}

// Cairo caches fonts beyond their last use, so it has to own the library and with it the face. It
// is handed FreeType's own function, which stays valid when this module is unloaded.
std::shared_ptr<cairo_font_face_t> HandOverToCairo(FT_Library library, FT_Face face) {
  static const cairo_user_data_key_t kOwner = {};
  const auto release = std::bit_cast<cairo_destroy_func_t>(&FT_Done_FreeType);
  std::shared_ptr<cairo_font_face_t> font(
      cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING), cairo_font_face_destroy);
  if (cairo_font_face_set_user_data(font.get(), &kOwner, library, release) !=
      CAIRO_STATUS_SUCCESS) {
    font.reset();
    FT_Done_FreeType(library);
  }
  return font;
}

bool IsDash(char32_t code) {
  return code == '-' || code == U'‐' || code == U'–' || code == U'—';
}

bool IsLetter(char32_t code) {
  const bool is_symbol = code >= 0x2000 && code < 0x2C00;
  return (code >= 'A' && code <= 'Z') || (code >= 'a' && code <= 'z') ||
         (code >= 0xC0 && !is_symbol);
}

// From the end of the line.
void DropSoftHyphens(std::string_view text, TextLine& line) {
  constexpr std::string_view kEncoded = "\u00AD";
  while (line.Of(text).ends_with(kEncoded)) line.end -= static_cast<int>(kEncoded.size());
}

// The places where a line can end, the best first.
enum LineEnd { kBetweenWords, kAtDash, kInsideWord, kLineEndCount };

// Of a line that ends after `last` and the character before it; both are spaces at its start.
LineEnd KindOfLineEnd(char32_t before_last, char32_t last, char32_t next) {
  if (next == ' ') return kBetweenWords;
  // A dash that begins a word may be the sign of a number.
  if (before_last == ' ' || !(IsDash(last) || last == kSoftHyphen)) return kInsideWord;
  return last == kSoftHyphen || IsLetter(next) ? kBetweenWords : kAtDash;
}

}  // namespace

ReportFont::ReportFont(const std::filesystem::path& file) {
  FT_Library library = nullptr;
  if (FT_Init_FreeType(&library) != 0) return;
  FT_Face face = nullptr;
  if (FT_New_Face(library, file.c_str(), 0, &face) != 0 || !FT_IS_SCALABLE(face)) {
    FT_Done_FreeType(library);
    return;
  }
  missing_ = ReadGlyph(face, 0);
  glyphs_ = ReadGlyphTable(face, missing_);
  units_per_em_ = face->units_per_EM;
  ascent_minus_descent_ = face->ascender + face->descender;  // the descender is negative
  face_ = HandOverToCairo(library, face);
}

double ReportFont::Width(std::string_view text, double size) const {
  std::int64_t units = 0;
  while (!text.empty()) units += GlyphOf(TakeCodePoint(text)).advance;
  return Length(units, size);
}

double ReportFont::BaselineY(double top, double height, double size) const {
  return top + (height + Length(ascent_minus_descent_, size)) / 2;
}

// The number of bytes at the start of `paragraph` that make one line.
int ReportFont::FittingLength(std::string_view paragraph, double max_width, double size) const {
  const auto fits = [&](std::int64_t width) { return Length(width, size) <= max_width; };
  const auto length_before = [&](std::string_view rest) {
    return static_cast<int>(paragraph.size() - rest.size());
  };
  std::int64_t units = 0;
  std::array<int, kLineEndCount> ends = {};  // the last of each kind; 0 for none
  char32_t before_last = ' ';
  char32_t last = ' ';
  for (std::string_view rest = paragraph; !rest.empty();) {
    const int length = length_before(rest);
    const char32_t next = TakeCodePoint(rest).value_or(0xFFFD);
    if (last != kSoftHyphen || fits(units + GlyphOf('-').advance)) {
      ends[KindOfLineEnd(before_last, last, next)] = length;
    }
    units += GlyphOf(next).advance;
    if (!fits(units)) {
      const auto best = std::ranges::find_if(ends, [](int end) { return end > 0; });
      return best != ends.end() ? *best : length_before(rest);
    }
    before_last = std::exchange(last, next);
  }
  return static_cast<int>(paragraph.size());
}

std::vector<TextLine> ReportFont::Wrap(std::string_view text, double max_width, double size) const {
  std::vector<TextLine> lines;
  for (int start = 0; start <= std::ssize(text);) {
    const int end = static_cast<int>(std::min(text.find('\n', start), text.size()));
    do {
      const int line_end = start + FittingLength(TextLine{start, end}.Of(text), max_width, size);
      const bool ends_word = line_end == end || text[line_end] == ' ';
      lines.push_back({start, line_end});
      if (ends_word) DropSoftHyphens(text, lines.back());
      start = line_end < end && ends_word ? line_end + 1 : line_end;
    } while (start < end);
    start = end + 1;
  }
  return lines;
}

}  // namespace kavel
