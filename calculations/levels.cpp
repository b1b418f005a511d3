/*
 * Ties the names of the calculation levels to their handlers in one table. The table is static, so
 * the span handed out stays valid, and a lookup such as FindLevel's compares names exactly,
 * including case.
 */
#include "calculations/levels.h"

namespace kavel {

std::span<const ParityLevel> ParityLevelTable() {
  static constexpr ParityLevel kLevels[] = {
      {"adapter", ParityLevelAdapter}, {"L1", ParityLevelL1},     {"L2", GeneratorHookL2},
      {"L3", ParityLevelL3},           {"L4", GeneratorHookL4},   {"L5", GeneratorHookL5},
      {"L6", ParityLevelL6},           {"L7", ParityLevelL7},     {"L8", ParityLevelL8},
      {"L10", ParityLevelL10},         {"L11", ParityLevelL11},   {"L12", ParityLevelL12},
      {"L13", ParityLevelL13},         {"L14", GeneratorHookL14}, {"L15", ParityLevelL15},
      {"L16", ParityLevelL16},         {"L17", GeneratorHookL17}, {"L18", GeneratorHookL18},
  };
  return kLevels;
}

}  // namespace kavel
