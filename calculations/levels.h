// The levels of calculations that a developer can ask for by name. A level keeps nothing between
// calls. Main thread, one call at a time.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kavel {

// Answers the calculation of that name, or throws what a developer should read.
using ParityLevelHandler = Json (*)(const std::string& name, const Json& input);

struct ParityLevel {
  std::string_view name;
  ParityLevelHandler handler = nullptr;  // null while the product does not have the level
};
std::span<const ParityLevel> ParityLevelTable();

Json ParityLevelAdapter(const std::string& name, const Json& input);
Json ParityLevelL1(const std::string& name, const Json& input);
Json ParityLevelL3(const std::string& name, const Json& input);
Json ParityLevelL8(const std::string& name, const Json& input);

}  // namespace kavel
