// The lens-shift inset of a dock panel: the region in which the lens can put the picture, with a
// toolbar and a name band above it. Pixels, with y growing downwards. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/display/hud_dock.h"
#include "engine/placement/shift_region.h"

namespace kavel {

struct ShiftInset {
  double scale = 1;  // pixels per image width
  Point2 offset;     // the pixel of the lens axis
  Point2 centre;     // of the panel
  double mean_radius = 1;
  double aspect = 1;  // of the picture

  // The pixel of a point of the region, which is in image widths with y up.
  Point2 ToScreen(Point2 point) const;
  Point2 ToRegion(Point2 pixel) const;
  // The outline of the picture at a lens shift.
  ScreenBox PictureAt(Point2 shift) const;
};

// Centres the region in the panel, with the picture at the panel's size. With `shrink_to_fit` a
// large region is scaled down. Nullopt for a region without points or one that is not finite.
std::optional<ShiftInset> ShiftInsetMapping(const ShiftRegion& region, const HudPanel& panel,
                                            bool shrink_to_fit);

inline constexpr std::int32_t kInsetToolCount = 5;

struct InsetToolbar {
  double icon_size = 0;
  double gap = 0;
  Point2 first_icon;  // its centre
  ScreenBox band;
  ScreenBox panel;  // around band, toolbar and inset

  ScreenBox IconBox(std::int32_t slot) const;
  // The tile behind the icons.
  ScreenBox Row() const;
  std::optional<std::int32_t> SlotAt(Point2 point) const;
};

// While the toolbar is not `shown`, the band lies on the top edge of the inset.
InsetToolbar InsetToolbarLayout(bool shown, Point2 centre, double radius, double largest_icon);

}  // namespace kavel
