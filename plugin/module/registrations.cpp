/*
 * Holds the table of registration functions and runs a given span of them in order, stopping at
 * the first that returns false.
 */
#include "plugin/module/registrations.h"

#include <algorithm>
#include <vector>

namespace kavel {

std::span<const Registration> Registrations() {
  static const std::vector<Registration> registrations = {};
  return registrations;
}

bool RegisterAll(std::span<const Registration> registrations) {
  return std::ranges::all_of(registrations,
                             [](Registration registration) { return registration(); });
}

}  // namespace kavel
