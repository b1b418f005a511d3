// Moves icons apart that would cover each other in a view. Pixels, with y growing downwards. Pure
// functions; thread-safe.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

// Where an icon stands; nullopt if it is not shown.
using HudAnchor = std::optional<Point2>;

// Earlier anchors have priority: a later one within `spacing` of them moves by up to three
// spacings, or stays if there is no room. One that lies almost on top of another first tries its
// entry of `directions`; a missing or zero entry means downwards.
std::vector<HudAnchor> SpreadAnchors(std::span<const HudAnchor> anchors,
                                     std::span<const Point2> directions, double spacing);

// The icons of a projector's handles, in their order of priority.
struct HandleAnchors {
  HudAnchor target;
  HudAnchor bank;
  HudAnchor width;
  HudAnchor axis_centre;

  friend bool operator==(const HandleAnchors&, const HandleAnchors&) = default;
};

// Bank and width give way to opposite sides of the projector's axis.
HandleAnchors SpreadHudIcons(const HandleAnchors& anchors, double icon_size);

// Whether a vector on the screen is long enough to take an angle from.
bool LongEnoughOnScreen(Point2 vector);

// Clockwise on the screen, in radians.
Point2 TurnedOnScreen(Point2 vector, double angle);

}  // namespace kavel
