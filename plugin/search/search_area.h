// The base of the search window's areas. They draw the state and report clicks, but never change
// it. Main thread.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/search/search_state.h"
#include "plugin/interface/area_shapes.h"
#include "plugin/interface/list_area.h"
#include "plugin/search/ids.h"

namespace kavel {

// The colours that need other shades on a light theme to stay visible.
struct SearchAccents {
  Colour rule;
  Colour text;  // of the active tab, the primary button and a toggle that is on
  Colour best;
  Colour alert;
  ThrowBarColours bar;
  ThrowBarColours selected_bar;
};

// Stands for a value that the catalogue does not know.
inline constexpr std::string_view kNotKnownText = "N.C";

class SearchArea : public SearchAreaBase {
 public:
  // `state` must outlive the area.
  explicit SearchArea(const SearchState& state) : state_(state) {}

 protected:
  const SearchState& State() const { return state_; }
  SearchAccents Accents() const;

  // A length that follows the size of the font.
  int Scaled(int length) { return ScaledLength(*this, length); }
  int LineHeight() const { return DrawGetFontHeight(); }
  // The y of a line of text in the middle of `strip`.
  int TextY(const host::Rect& strip) const { return CentredTextY(*this, strip.y, strip.height); }

  // These leave the standard font selected. The drawing ones return the text's other end.
  int TextWidth(std::string_view text, host::FontId font = host::FONT_STANDARD);
  int Text(host::PixelPoint top_left, std::string_view text, const Colour& colour,
           host::FontId font = host::FONT_STANDARD);
  int TextRight(host::PixelPoint top_right, std::string_view text, const Colour& colour);
  // Shortened to the width of `box` and centred in its height.
  int TextInBox(const host::Rect& box, std::string_view text, const Colour& colour,
                host::FontId font = host::FONT_STANDARD);
  void TextCentred(const host::Rect& box, std::string_view text, const Colour& colour);
  // A bold value followed by its dim unit, or a faint "N.C" if the value is empty.
  void DrawFigure(const host::Rect& box, std::string_view value, std::string_view unit);

  void Fill(const host::Rect& rect, const Colour& colour) { FillRect(*this, rect, colour); }
  // One-pixel rules along an edge of `rect`, inside it.
  void RuleBelow(const host::Rect& rect);
  void RuleAt(int x, const host::Rect& rect);
  // Fills a title strip and rules it off.
  void DrawStrip(const host::Rect& strip, const Colour& colour);
  // Clears the tracks of the scroll bars that `layout` needs, and draws their thumbs.
  void DrawScrollBars(const ScrollLayout& layout);
  // This area's parts of the frame around a tab's page.
  void DrawPageFrame(unsigned parts);

  void DrawCross(host::PixelPoint centre, int radius, const Colour& colour);
  // Small triangles, vertically centred on `left`.
  void DrawArrowRight(host::PixelPoint left, const Colour& colour);
  void DrawArrowDown(host::PixelPoint left, int rows, const Colour& colour);

  void AddAction(const host::Rect& rect, SearchAction action, std::int32_t value = 0);
  void Send(SearchAction action, std::int32_t value, std::int32_t value2);

 private:
  const SearchState& state_;
};

}  // namespace kavel
