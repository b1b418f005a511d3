// Measuring and drawing UTF-8 text in a user area, in the area's current font. Main thread.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/display/text_measure.h"
#include "host/dialogs/user_area.h"
#include "plugin/interface/palette.h"

namespace kavel {

// Lengths are designed for a standard font whose "0" is 7 pixels wide, and follow that width.
class DigitUnit {
 public:
  // Leaves the area's font as it is.
  explicit DigitUnit(host::GeUserArea& area);

  // At least 1.
  int Digit() const { return digit_; }
  int operator()(int length) const { return (digit_ * length + 3) / 7; }

 private:
  int digit_;
};

// For a single length; DigitUnit measures once for many.
int ScaledLength(host::GeUserArea& area, int length);

struct TextColours {
  Colour text;
  std::optional<Colour> background;  // nullopt draws over what is there
};

int UserAreaTextWidth(const host::GeUserArea& area, std::string_view text);
// Valid while the area lives.
TextMeasure MeasureIn(const host::GeUserArea& area);
// The y at which a line of text is centred in a strip.
int CentredTextY(const host::GeUserArea& area, int top, int height);

// Returns the x where the text ends.
int UserAreaDrawText(host::GeUserArea& area, host::PixelPoint top_left, std::string_view text,
                     const TextColours& colours);
// Returns the x where the text starts.
int UserAreaDrawTextRight(host::GeUserArea& area, host::PixelPoint top_right, std::string_view text,
                          const TextColours& colours);

// Shortened with "..." if it is too wide; see ShortenText.
std::string FitTextToWidth(const host::GeUserArea& area, std::string_view text, int max_width);
// The same, but empty when there is no room at all.
std::string FitTextOrNothing(const host::GeUserArea& area, std::string_view text, int max_width);

}  // namespace kavel
