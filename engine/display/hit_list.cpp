/*
 * Looks up the region under a point by walking the list backwards, so later additions hide earlier
 * ones.
 */
#include "engine/display/hit_list.h"

#include <algorithm>

namespace kavel {

std::optional<HitRegion> HitList::Find(int x, int y) const {
  const auto found = std::find_if(regions_.rbegin(), regions_.rend(), [x, y](const HitRegion& r) {
    return x >= r.x0 && x < r.x1 && y >= r.y0 && y < r.y1;
  });
  if (found == regions_.rend()) return {};
  return *found;
}

}  // namespace kavel
