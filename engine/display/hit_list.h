// The clickable rectangles that an area records while it draws. Not synchronised.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace kavel {

// `x1` and `y1` lie just outside.
struct HitRegion {
  int x0 = 0;
  int y0 = 0;
  int x1 = 0;
  int y1 = 0;
  std::int32_t action = 0;
  std::int32_t value = 0;
  std::int32_t value2 = 0;
};

class HitList {
 public:
  void Add(const HitRegion& region) { regions_.push_back(region); }
  void Clear() { regions_.clear(); }

  // The region added last among those that contain the point. A copy, because acting on it usually
  // redraws the area.
  std::optional<HitRegion> Find(int x, int y) const;

 private:
  std::vector<HitRegion> regions_;
};

}  // namespace kavel
