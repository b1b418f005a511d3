// The small symbols in the manager's list, drawn from lines and boxes. Main thread.
#pragma once

#include "plugin/interface/area_shapes.h"

namespace kavel {

inline constexpr Colour kSoloPurple = {0.694, 0.247, 0.784};
inline constexpr Colour kSoloRing = {0.788, 0.392, 0.867};

// The square that a symbol is drawn in.
struct IconPlace {
  host::GeUserArea& area;
  host::PixelPoint centre;
  int size = 0;

  host::Rect Square() const { return {centre.x - size / 2, centre.y - size / 2, size, size}; }
  // The symbols are designed on a grid of 13 x 13.
  int Grid(int steps) const { return steps * size / 13; }
};

// Points right while folded, else down.
void DrawFoldArrow(const IconPlace& place, bool folded, const Colour& colour);
// Stands for a switch that only some members of a group have on.
void DrawMixedDash(const IconPlace& place, const Colour& colour);
void DrawRingedDot(const IconPlace& place, const Colour& ring, const Colour& fill);
void DrawLampIcon(const IconPlace& place, const Colour& colour);
void DrawCameraIcon(const IconPlace& place, const Colour& colour, const Colour& lens);
void DrawPadlockIcon(const IconPlace& place, const Colour& outline, const Colour& fill);

// For when the icon files are missing.
void DrawTargetIcon(const IconPlace& place, const Colour& colour, const Colour& background);
void DrawWidthIcon(const IconPlace& place, const Colour& colour);
void DrawBankingIcon(const IconPlace& place, const Colour& colour);

}  // namespace kavel
