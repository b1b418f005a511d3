// A view can show only a few real lights. This decides which projectors get them. Pure functions;
// thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace kavel {

struct LightCandidate {
  std::int32_t stamp = 0;  // higher was selected later; 0 gets no light
  std::int32_t units = 1;  // machines, each with a light of its own
  bool rendered = true;    // false if only views show it
};

// Returns for each candidate whether it keeps its lights. Those that renders show come first, and
// among them the latest selections; one whose units exceed what is left of `budget` is passed over.
std::vector<bool> ChooseLightKeepers(std::span<const LightCandidate> candidates,
                                     std::int32_t budget);

}  // namespace kavel
