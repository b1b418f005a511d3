// The base of the user areas that draw with the gadget palette. Main thread.
#pragma once

#include <string_view>

#include "host/dialogs/user_area.h"
#include "plugin/configuration/gadget_palette.h"

namespace kavel {

class PaintedArea : public host::GeUserArea {
 public:
  void DrawMsg() final;

 protected:
  enum class Align { kLeft, kCentre, kRight };

  struct TextStyle {
    Colour colour;
    host::FontId font = host::FONT_STANDARD;
    Align align = Align::kLeft;
  };

  // Starts with a fresh palette, the standard font and the background filled in.
  virtual void Draw() = 0;

  const GadgetPalette& Colours() const { return palette_; }
  // Draws one line, centred in the height of `box` and shortened to its width. Returns the width
  // that it took. The style's font stays selected.
  int DrawLabel(const host::Rect& box, std::string_view text, const TextStyle& style);
  // The box of one line of text.
  host::Rect LineAt(int x, int y, int width) const { return {x, y, width, DrawGetFontHeight()}; }
  // The value of a data sheet's cell, or "N.C" for an empty one.
  void DrawSheetValue(const host::Rect& box, std::string_view value);

 private:
  GadgetPalette palette_ = MakeGadgetPalette();
};

}  // namespace kavel
