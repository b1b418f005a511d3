/*
 * Copies the test card's settings from a shader's container to the engine's record and back. Both
 * directions share one walk, PairSettings, which hands each parameter and its field to a visitor;
 * loading and storing differ only in the visitor they pass. A pair added to the walk is therefore
 * loaded and stored alike, and one left out is neither. Convert bridges the types where host and
 * engine differ.
 */
#include "plugin/shaders/card_container.h"

#include "plugin/base/host_colours.h"
#include "plugin/shaders/parameters.h"

namespace kavel {
namespace {

// Each Pair function calls `visit(parameter, field)` for every field of its record, const or not.

void PairText(const CardTextParams& params, auto& block, auto visit) {
  // `visit` is handed down by value. The visitors capture by reference, so every copy still works
  // on the same container.
  visit(params.enabled, block.enabled);
  visit(params.text, block.text);
  visit(params.x, block.x);
  visit(params.y, block.y);
  visit(params.size, block.size);
  visit(params.opacity, block.opacity);
}

void PairLabel(const CardLabelParams& params, auto& label, auto visit) {
  visit(params.enabled, label.enabled);
  visit(params.x, label.x);
  visit(params.y, label.y);
  visit(params.size, label.size);
}

// `params.file` is not visited, so storing settings leaves the chosen image file in the container
// alone.
void PairImage(const CardImageParams& params, auto& entry, auto visit) {
  visit(params.enabled, entry.enabled);
  visit(params.x, entry.x);
  visit(params.y, entry.y);
  visit(params.size, entry.widthFraction);
  visit(params.opacity, entry.opacity);
}

// Takes the same settings object as PairOverlays; the split only groups the fields.
void PairElements(auto& elements, auto visit) {
  visit(CARD_SHOW_FRAME, elements.showFrame);
  visit(CARD_SHOW_CENTRE_CROSS, elements.showCentreCross);
  visit(CARD_SHOW_CENTRE_ARROWS, elements.showCentreArrows);
  visit(CARD_SHOW_GRID, elements.showGrid);
  visit(CARD_SHOW_EDGE_ARROWS, elements.showEdgeArrows);
  visit(CARD_SHOW_DIAGONALS, elements.showDiagonals);
  visit(CARD_SHOW_CORNER_ARROWS, elements.showCornerArrows);
  visit(CARD_SHOW_CIRCLES, elements.showCircles);
  visit(CARD_BACKGROUND_COLOUR, elements.backgroundColour);
  visit(CARD_FRAME_COLOUR, elements.frameColour);
  visit(CARD_CENTRE_CROSS_COLOUR, elements.centreCrossColour);
  visit(CARD_GRID_COLOUR, elements.gridColour);
  visit(CARD_ARROW_FILL_COLOUR, elements.arrowFillColour);
  visit(CARD_ARROW_BORDER_COLOUR, elements.arrowBorderColour);
  visit(CARD_EDGE_ARROW_FILL_COLOUR, elements.edgeArrowFillColour);
  visit(CARD_DIAGONAL_COLOUR, elements.diagonalColour);
  // The parameter array sets the count, so circleColours needs at least as many elements, which is
  // three.
  for (std::size_t i = 0; i < CARD_CIRCLE_COLOURS.size(); ++i) {
    visit(CARD_CIRCLE_COLOURS[i], elements.circleColours[i]);
  }
}

void PairOverlays(auto& settings, auto visit) {
  visit(CARD_SOFT_TEXT_STYLE, settings.softTextStyle);
  visit(CARD_TEXT_FILL_COLOUR, settings.textFillColour);
  visit(CARD_TEXT_OPACITY, settings.textOpacity);
  visit(CARD_TEXT_OUTLINE_WIDTH, settings.textOutlineWidth);
  visit(CARD_TEXT_OUTLINE_COLOUR, settings.textOutlineColour);
  visit(CARD_TITLE_SCALE, settings.titleScale);
  PairText(CARD_TITLE, settings.titleBlock, visit);
  PairText(CARD_SECONDARY, settings.secondaryBlock, visit);
  PairText(CARD_FOOTER, settings.footerBlock, visit);
  PairLabel(CARD_RESOLUTION_LABEL, settings.resolutionLabel, visit);
  PairLabel(CARD_RATIO_LABEL, settings.ratioLabel, visit);
  // CARD_TEXTS and CARD_IMAGES hold three records each, so kCardEntries must not exceed 3.
  for (std::size_t i = 0; i < kCardEntries; ++i) {
    PairText(CARD_TEXTS[i], settings.textEntries[i], visit);
    PairImage(CARD_IMAGES[i], settings.imageEntries[i], visit);
  }
}

// The pairs don't depend on each other, so their order is free. What matters is that each
// parameter stands beside its own field: a swap of two with the same type, such as width and
// height, would still compile.
void PairSettings(auto& settings, auto visit) {
  visit(CARD_WIDTH, settings.width);
  visit(CARD_HEIGHT, settings.height);
  visit(CARD_RATIO_WIDTH, settings.ratioWidth);
  visit(CARD_RATIO_HEIGHT, settings.ratioHeight);
  visit(CARD_DETAIL_SCALE, settings.detailScale);
  visit(CARD_LINE_WIDTH, settings.lineWidth);
  visit(CARD_GRID_STEP, settings.gridStep);
  visit(CARD_CIRCLE_SKIP, settings.circleSkip);
  visit(CARD_ARROW_HEIGHT, settings.arrowHeight);
  visit(CARD_ARROW_BORDER, settings.arrowBorder);
  visit(CARD_GREYSCALE, settings.greyscale);
  visit(CARD_INVERT, settings.invert);
  PairElements(settings, visit);
  PairOverlays(settings, visit);
}

// Colours and texts have other types in the engine than in the host.
template <class T>
void Convert(const T& from, T& to) {
  // Serves pairs whose two sides have the same type, such as numbers and switches. T has to be
  // deduced alike from both arguments, so pairing a double parameter with an integer field fails
  // to compile instead of rounding silently.
  to = from;
}
void Convert(const host::Vector& from, Rgb& to) {
  to = ToRgb(from);
}
void Convert(const Rgb& from, host::Vector& to) {
  to = ToHostColour(from);
}
void Convert(const host::String& from, std::string& to) {
  to = from.Utf8();
}
// Looks like the template's body but is needed, because the template can't match two different
// types.
void Convert(const std::string& from, host::String& to) {
  to = from;
}

}  // namespace

// A field that the walk doesn't visit keeps its default from TestCardSettings. For a visited one
// such as gridColour, Get yields a host::Vector and the overload for Rgb fills the field.
TestCardSettings LoadTestCardSettings(const host::BaseContainer& data) {
  TestCardSettings settings;
  PairSettings(settings, [&](const auto& param, auto& field) { Convert(Get(data, param), field); });
  return settings;
}

// The visitor names the parameter's type T because the value must first be built in the host's
// type: gridColour, an Rgb, becomes a host::Vector before Set writes it. Container entries outside
// the walk stay untouched.
void StoreTestCardSettings(const TestCardSettings& settings, host::BaseContainer& data) {
  PairSettings(settings, [&]<class T>(const Param<T>& param, const auto& field) {
    T value{};
    Convert(field, value);
    Set(data, param, value);
  });
}

}  // namespace kavel
