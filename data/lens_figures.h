// Lens data that the sample catalogue derives from the few figures in its source text.
#pragma once

#include <string>

#include "data/entry.h"

namespace kavel {

double Rounded(double value, int digits);

// Returns the image circle for a picture with `aspect` (height / width) as a JSON polygon, in image
// widths around the unshifted picture. Empty for a lens without one.
std::string ImageCircleText(const Entry& lens, double aspect);

// Throw-ratio formulas in terms of image width and of distance; empty without an offset. A lens
// whose light starts `offset` metres behind its front has a shorter throw on small pictures.
// Written with decimal commas, as on manufacturers' data sheets.
struct ThrowFormulas {
  std::string from_width;
  std::string from_distance;
};
ThrowFormulas FormulasOf(const Entry& lens, double ratio, int columns, int rows);

std::string LensTypeOf(double shortest, double longest);

}  // namespace kavel
