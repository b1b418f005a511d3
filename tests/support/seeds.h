// Which seeds a test of random use plays.
#pragma once

#include <cstdint>
#include <cstdlib>
#include <numeric>
#include <vector>

namespace kavel {

// `usual` seeds from 0 on, or those that KAVEL_SEED names: one ("7") or a range ("100-4999").
inline std::vector<std::uint32_t> SeedsToPlay(std::size_t usual) {
  std::vector<std::uint32_t> seeds(usual);
  std::uint32_t first = 0;
  if (const char* chosen = std::getenv("KAVEL_SEED")) {
    char* rest = nullptr;
    first = std::strtoul(chosen, &rest, 10);
    const std::uint32_t last = *rest == '-' ? std::strtoul(rest + 1, nullptr, 10) : first;
    seeds.resize(last - first + 1);
  }
  std::iota(seeds.begin(), seeds.end(), first);
  return seeds;
}

}  // namespace kavel
