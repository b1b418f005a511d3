// The colour of a test card at one point. The card is never stored as an image: every output
// computes its own samples, and so stays sharp at any resolution. Any thread; no allocation.
#pragma once

#include <cstdint>
#include <span>

#include "engine/card/built_card.h"
#include "engine/card/card_geometry.h"

namespace kavel {

// The range of footprints that one sample filters well, in card pixels.
inline constexpr double kSmallestCardFootprint = 0.75;
inline constexpr double kLargestCardFootprint = 8;
// Views filter more, since their textures are seen at many sizes.
inline constexpr double kSmallestViewportFootprint = 2.5;

// Clamps to the range above. NaN gives the smallest footprint.
double ClampCardFootprint(double footprint, bool viewport);

// Whether a text or an image can colour a sample at this height.
bool CardRowHasOverlays(const BuiltTestCard& card, double y);

// Geometry, texts and images, then the frame, greyscale and inversion. `layout` is the card's own
// or its ViewportCardLayout.
Rgb SampleCardPoint(const BuiltTestCard& card, const CardLayout& layout, const CardPoint& at);

// Like SampleCardPoint, but averages up to 4 x 4 samples for a footprint above the largest.
Rgb SampleCardSupersampled(const BuiltTestCard& card, const CardPoint& at);

// The coverage, 0..1, of a row-major 8-bit mask at a point in its pixels. It is 0 outside the mask.
double SampleCoverageBilinear(std::span<const std::uint8_t> mask, int width, int height,
                              const Point2& at);

}  // namespace kavel
