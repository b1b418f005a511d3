// Sizes and rectangles in pixels, with y pointing down.
#pragma once

#include <algorithm>

#include "host/pictures/clip_map.h"

namespace host {

struct Size {
  int width = 0;
  int height = 0;

  friend bool operator==(const Size&, const Size&) = default;
};

// The smallest size that holds both.
inline Size Max(const Size& a, const Size& b) {
  return {std::max(a.width, b.width), std::max(a.height, b.height)};
}

// Right() and Bottom() lie just outside.
struct Rect {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;

  int Right() const { return x + width; }
  int Bottom() const { return y + height; }
  Size GetSize() const { return {width, height}; }
  // Halves are rounded down for positive sizes: a width of 5 puts the centre at x + 2.
  PixelPoint Centre() const { return {x + width / 2, y + height / 2}; }
  // Negative sizes count as empty too, since Inset can produce them.
  bool IsEmpty() const { return width <= 0 || height <= 0; }
  bool Contains(PixelPoint p) const {
    return p.x >= x && p.y >= y && p.x < Right() && p.y < Bottom();
  }
  // Negative amounts enlarge the rectangle. Nothing stops at zero: a width of 4 inset by 3 becomes
  // -2.
  Rect Inset(int dx, int dy) const { return {x + dx, y + dy, width - 2 * dx, height - 2 * dy}; }
  Rect Moved(int dx, int dy) const { return {x + dx, y + dy, width, height}; }

  friend bool operator==(const Rect&, const Rect&) = default;
};

// Rectangles that do not meet give a size of 0, not a negative one: spans 0 to 10 and 20 to 30
// give x = 20 and width 0.
inline Rect Intersection(const Rect& a, const Rect& b) {
  const int x = std::max(a.x, b.x);
  const int y = std::max(a.y, b.y);
  return {x, y, std::max(0, std::min(a.Right(), b.Right()) - x),
          std::max(0, std::min(a.Bottom(), b.Bottom()) - y)};
}

}  // namespace host
