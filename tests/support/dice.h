// Seeded chance, and the values that a careless user comes up with.
#pragma once

#include <cstdint>
#include <iterator>
#include <limits>
#include <random>
#include <string>

#include "host/values/vector.h"

namespace kavel {

// The standard distributions differ between libraries, so only the raw engine is used.
class Dice {
 public:
  explicit Dice(std::uint32_t seed) : engine_(seed) {}

  // 0 to count - 1.
  int Below(std::size_t count) { return static_cast<int>(engine_() % count); }
  bool OneIn(int count) { return Below(count) == 0; }
  double Between(double low, double high) {
    return low + (high - low) * engine_() / std::mt19937::max();
  }

  // The range must not be empty.
  template <class Range>
  auto Pick(const Range& range) {
    return *std::next(std::begin(range), Below(std::size(range)));
  }
  template <class T>
  T Pick(std::initializer_list<T> list) {
    return *(list.begin() + Below(list.size()));
  }

  // Mostly plausible, now and then absurd.
  double Number() {
    using Limits = std::numeric_limits<double>;
    if (OneIn(6)) {
      return Pick({0.0, -1.0, 1e-12, 3e9, -3e9, 1e300, Limits::infinity(), Limits::quiet_NaN()});
    }
    return Between(-0.2, 1) * Pick({1.0, 4.0, 100.0, 3000.0});
  }

  host::Vector Point(double reach) {
    return {Between(-reach, reach), Between(-reach, reach), Between(-reach, reach)};
  }

  std::string Text() {
    return Pick<std::string>({"", " ", "Stage", "Łódź Ω", "1,5", "2.25", "-7", "1e999", "nan",
                              "lumens>10000", "brand:\"open", "%s%n", "\xff\xfe", "a\nb", "../../x",
                              std::string(300, 'W')});
  }

 private:
  std::mt19937 engine_;
};

}  // namespace kavel
