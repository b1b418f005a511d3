// Change counters, one per kind of change. They only increase, and wrap around.
#pragma once

#include <array>
#include <cstdint>

namespace host {

class ChangeCounts {
 public:
  void Add(std::int32_t flags) {
    for (std::size_t bit = 0; bit < counts_.size(); ++bit) counts_[bit] += flags >> bit & 1;
  }
  // The sum of the counters selected by `mask`.
  std::uint32_t Sum(std::int32_t mask) const {
    std::uint32_t sum = 0;
    for (std::size_t bit = 0; bit < counts_.size(); ++bit) {
      if ((mask >> bit & 1) != 0) sum += counts_[bit];
    }
    return sum;
  }

 private:
  std::array<std::uint32_t, 7> counts_ = {};
};

}  // namespace host
