// The settings of one test card, as the user edits them. Plain values; nothing is clamped here.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

// Texts and images are placed between the card's edges: 0 is flush left or top, 1 flush right or
// bottom. A text's size is its font height as a fraction of the card width.
struct CardTextBlock {
  bool enabled = true;
  std::string text;
  double x = 0;
  double y = 0;
  double size = 0;
  double opacity = 1;

  friend bool operator==(const CardTextBlock&, const CardTextBlock&) = default;
};

// A text that the card composes itself.
struct CardLabel {
  bool enabled = true;
  double x = 0;
  double y = 0;
  double size = 0;

  friend bool operator==(const CardLabel&, const CardLabel&) = default;
};

struct CardImageEntry {
  bool enabled = true;
  double x = 0;
  double y = 0;
  double widthFraction = 0.12;  // of the card width
  double opacity = 1;

  friend bool operator==(const CardImageEntry&, const CardImageEntry&) = default;
};

// The number of free text lines, and of image overlays.
inline constexpr std::size_t kCardEntries = 3;

inline std::array<CardTextBlock, kCardEntries> DefaultCardTextEntries() {
  std::array<CardTextBlock, kCardEntries> entries;
  for (std::size_t i = 0; i < kCardEntries; ++i) {
    entries[i].x = 0.04;
    entries[i].y = 0.78 + 0.06 * static_cast<double>(i);
    entries[i].size = 0.035;
  }
  return entries;
}

inline std::array<CardImageEntry, kCardEntries> DefaultCardImageEntries() {
  return {{{.x = 0.04, .y = 0.06}, {.x = 0.96, .y = 0.06}, {.x = 0.96, .y = 0.82}}};
}

// Which geometric elements are drawn, and in which colours.
struct CardElements {
  bool showFrame = true;
  bool showCentreCross = true;
  bool showCentreArrows = true;
  bool showGrid = true;
  bool showEdgeArrows = true;
  bool showDiagonals = true;
  bool showCornerArrows = true;
  bool showCircles = true;

  Rgb backgroundColour = {0.25, 0.25, 0.25};
  Rgb frameColour = {1, 0, 1};
  Rgb centreCrossColour = {1, 0, 1};
  Rgb gridColour = {1, 1, 1};
  Rgb arrowFillColour = {0, 0, 1};  // centre and corner arrows
  Rgb arrowBorderColour = {1, 1, 1};
  Rgb edgeArrowFillColour = {1, 0, 1};
  Rgb diagonalColour = {0, 0, 1};
  // Used in turn, from the innermost ring.
  std::array<Rgb, 3> circleColours = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};

  friend bool operator==(const CardElements&, const CardElements&) = default;
};

// Lengths are card pixels.
struct TestCardSettings : CardElements {
  std::int32_t width = 1920;
  std::int32_t height = 1080;
  std::int32_t ratioWidth = 0;  // 0: the ratio label follows the resolution
  std::int32_t ratioHeight = 0;
  std::int32_t detailScale = 1;  // multiplies line width, grid step, arrows and text outlines
  double lineWidth = 1;
  std::int32_t gridStep = 100;
  std::int32_t circleSkip = 1;  // grid lines between two rings
  std::int32_t arrowHeight = 60;
  double arrowBorder = 1;
  bool greyscale = false;
  bool invert = false;

  bool softTextStyle = true;  // translucent black with a white outline, ignoring the text colours
  Rgb textFillColour = {1, 1, 1};
  double textOpacity = 1;
  double textOutlineWidth = 2;
  Rgb textOutlineColour = {0, 0, 0};
  double titleScale = 0.7;

  // Unlike the others, the title's size is its ink height as a fraction of the card height.
  CardTextBlock titleBlock = {.text = "Projector 01", .x = 0.5, .y = 0.5, .size = 0.7};
  CardTextBlock secondaryBlock = {.text = "", .x = 0.5, .y = 0.5, .size = 0.08, .opacity = 0.5};
  CardTextBlock footerBlock = {.text = "", .x = 0.5, .y = 0.96, .size = 0.035, .opacity = 0.6};
  CardLabel resolutionLabel = {.x = 0.04, .y = 0.96, .size = 0.05};
  CardLabel ratioLabel = {.x = 0.96, .y = 0.95, .size = 0.05};
  std::array<CardTextBlock, kCardEntries> textEntries = DefaultCardTextEntries();
  std::array<CardImageEntry, kCardEntries> imageEntries = DefaultCardImageEntries();

  friend bool operator==(const TestCardSettings&, const TestCardSettings&) = default;
};

}  // namespace kavel
