/*
 * Holds each letter as polylines in a table and measures the width of the name set in them.
 * StrokeFontGlyph looks a character up, and NameTextWidth adds up the advances that it returns.
 * Both tables are function-local statics, built on first use and then only read.
 */
#include "engine/geometry/stroke_font.h"

#include <map>

namespace kavel {
namespace {

const std::map<char, Glyph>& Glyphs() {
  // An advance covers the strokes without the letter gap, so a single upright such as 'l' has 0.
  // Descenders go below the baseline, to 1.35 for 'g'.
  static const std::map<char, Glyph> glyphs = {
      {'K', {0.55, {{{0, 0}, {0, 1}}, {{0.5, 0}, {0, 0.55}}, {{0.17, 0.38}, {0.55, 1}}}}},
      {'a',
       {0.5,
        {{{0.05, 0.42}, {0.15, 0.35}, {0.4, 0.35}, {0.5, 0.45}, {0.5, 1}},
         {{0.5, 0.62}, {0.12, 0.62}, {0, 0.72}, {0, 0.9}, {0.1, 1}, {0.38, 1}, {0.5, 0.9}}}}},
      {'v', {0.5, {{{0, 0.35}, {0.25, 1}, {0.5, 0.35}}}}},
      {'e',
       {0.5,
        {{{0, 0.66},
          {0.5, 0.66},
          {0.5, 0.47},
          {0.38, 0.35},
          {0.12, 0.35},
          {0, 0.47},
          {0, 0.88},
          {0.12, 1},
          {0.42, 1}}}}},
      {'l', {0, {{{0, 0}, {0, 1}}}}},
      {'E', {0.55, {{{0.55, 0}, {0, 0}, {0, 1}, {0.55, 1}}, {{0, 0.5}, {0.42, 0.5}}}}},
      {'n',
       {0.45,
        {{{0, 0.35}, {0, 1}}, {{0, 0.48}, {0.13, 0.35}, {0.33, 0.35}, {0.45, 0.47}, {0.45, 1}}}}},
      {'g',
       {0.5,
        {{{0.5, 0.47},
          {0.38, 0.35},
          {0.12, 0.35},
          {0, 0.47},
          {0, 0.76},
          {0.12, 0.88},
          {0.38, 0.88},
          {0.5, 0.76}},
         {{0.5, 0.35}, {0.5, 1.22}, {0.37, 1.35}, {0.1, 1.35}}}}},
      {'i', {0, {{{0, 0.35}, {0, 1}}, {{0, 0.1}, {0, 0.15}}}}}};
  return glyphs;
}

}  // namespace

const Glyph& StrokeFontGlyph(char character) {
  static const Glyph gap;
  const auto found = Glyphs().find(character);
  return found != Glyphs().end() ? found->second : gap;
}

double NameTextWidth() {
  // Starting one gap short cancels the gap after the last letter: the advances sum to 4.5 and ten
  // gaps add 2.2, giving 6.7.
  double width = -kLetterGap;
  for (const char letter : kNameOnCasing) width += StrokeFontGlyph(letter).advance + kLetterGap;
  return width;
}

}  // namespace kavel
