// What the sample catalogue works out for a lens from the few figures that its text gives.
#pragma once

#include <string>

#include "data/entry.h"

namespace kavel {

double Rounded(double value, int digits);

// The outline within which the lens can place a picture of that height / width: a JSON polygon in
// image widths around the picture's resting place.
std::string ImageCircleText(const Entry& lens, double aspect);

// The throw ratio as a formula of the image width and of the distance; empty without an offset.
// A lens whose light starts `offset` metres behind its front has a shorter throw on small
// pictures. Written with decimal commas, as on the makers' sheets.
struct ThrowFormulas {
  std::string from_width;
  std::string from_distance;
};
ThrowFormulas FormulasOf(double ratio, double offset);

std::string LensTypeOf(double shortest, double longest);

}  // namespace kavel
