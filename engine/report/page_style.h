// The measures, colours and type sizes that the printed page and the editor's sheet share. Lengths
// are layout units, of which an A4 page has 560 x 792.
#pragma once

#include <cmath>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

// X grows to the right and y down.
struct ReportBox {
  double x = 0;
  double y = 0;
  double w = 0;
  double h = 0;

  double Right() const { return x + w; }
  double Bottom() const { return y + h; }
  ReportBox Scaled(double factor) const { return {x * factor, y * factor, w * factor, h * factor}; }
  ReportBox Inset(double dx, double dy) const { return {x + dx, y + dy, w - 2 * dx, h - 2 * dy}; }
  // The right and the bottom edge are outside.
  bool Contains(double px, double py) const {
    return px >= x && px < Right() && py >= y && py < Bottom();
  }
  // The size is not positive if the boxes do not overlap.
  ReportBox Within(const ReportBox& other) const {
    const double left = std::fmax(x, other.x);
    const double top = std::fmax(y, other.y);
    return {left, top, std::fmin(Right(), other.Right()) - left,
            std::fmin(Bottom(), other.Bottom()) - top};
  }
  bool IsEmpty() const { return !(w > 0 && h > 0); }
};

inline constexpr double kPageWidth = 560;
inline constexpr double kPageHeight = 792;
inline constexpr double kPageMargin = 44;
inline constexpr double kContentWidth = kPageWidth - 2 * kPageMargin;
inline constexpr double kPointsPerUnit = 595.276 / kPageWidth;

// The widths of the text fields, and the padding on either side of their text.
inline constexpr double kHeaderWidth = kContentWidth - 80;
inline constexpr double kSummaryWidth = 330;
inline constexpr double kHeaderColumnGap = 10;
inline constexpr double kHeaderColumnWidth = (kHeaderWidth - 3 * kHeaderColumnGap) / 4;
inline constexpr double kParagraphWidth = 367.5;
inline constexpr double kFieldPadding = 3;

// The header: a dash before its first line, and the gaps above its fields.
inline constexpr double kKickerIndent = 26;
inline constexpr double kHeaderFieldGap = 6;
inline constexpr double kHeaderDetailsGap = 16;
constexpr ReportBox KickerDash(double x, double centre_y) {
  return {x, centre_y - 1, 20, 2};
}

struct PaperColours {
  static constexpr Rgb kPaper = {0.953, 0.953, 0.953};  // on screen; the printed page is white
  static constexpr Rgb kRule = {0.812, 0.812, 0.812};
  static constexpr Rgb kInk = {0.125, 0.125, 0.125};
  static constexpr Rgb kMutedInk = {0.431, 0.431, 0.431};
  static constexpr Rgb kAccent = ByteColour(47, 127, 216);
  static constexpr Rgb kAccentInk = ByteColour(38, 104, 176);
  static constexpr Rgb kWarning = {0.75, 0.1, 0.1};
};

enum class FontWeight { kRegular, kBold };

struct ReportTextStyle {
  double size = 0;
  FontWeight weight = FontWeight::kRegular;
  Rgb colour = PaperColours::kInk;

  // Whole pixels at `scale` pixels per unit.
  double LineHeight(double scale = 1) const { return std::round(size * scale * 1.55) / scale; }
  ReportTextStyle Scaled(double factor) const { return {size * factor, weight, colour}; }
  ReportTextStyle In(const Rgb& other) const { return {size, weight, other}; }
};

inline constexpr ReportTextStyle kKickerStyle = {8, FontWeight::kBold, PaperColours::kAccentInk};
inline constexpr ReportTextStyle kTitleStyle = {24, FontWeight::kBold};
inline constexpr ReportTextStyle kSummaryStyle = {.size = 11, .colour = PaperColours::kMutedInk};
inline constexpr ReportTextStyle kHeaderLabelStyle = {7.5, FontWeight::kBold,
                                                      PaperColours::kMutedInk};
inline constexpr ReportTextStyle kHeaderValueStyle = {9.5};
inline constexpr ReportTextStyle kHeadingStyle = {15, FontWeight::kBold};
inline constexpr ReportTextStyle kParagraphStyle = {10.5};
inline constexpr ReportTextStyle kCaptionStyle = {.size = 9, .colour = PaperColours::kMutedInk};
inline constexpr ReportTextStyle kNoteStyle = {.size = 7, .colour = PaperColours::kMutedInk};

inline constexpr char kKickerText[] = "VIDEO INSTALLATION REPORT";
inline constexpr char kNoProjectorsText[] = "No projectors in the scene.";

}  // namespace kavel
