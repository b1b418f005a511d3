// The calculation levels that a developer can request by name. No call affects a later result.
// Main thread, one call at a time.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kavel {

// Runs the named calculation and returns its result, or throws with a message for the developer.
using ParityLevelHandler = Json (*)(const std::string& name, const Json& input);

struct ParityLevel {
  std::string_view name;
  ParityLevelHandler handler = nullptr;  // null if the level is not available
};
std::span<const ParityLevel> ParityLevelTable();

Json ParityLevelAdapter(const std::string& name, const Json& input);
Json ParityLevelL1(const std::string& name, const Json& input);
Json GeneratorHookL2(const std::string& name, const Json& input);
Json ParityLevelL3(const std::string& name, const Json& input);
Json GeneratorHookL4(const std::string& name, const Json& input);
Json GeneratorHookL5(const std::string& name, const Json& input);
Json ParityLevelL6(const std::string& name, const Json& input);
Json ParityLevelL7(const std::string& name, const Json& input);
Json ParityLevelL8(const std::string& name, const Json& input);
Json ParityLevelL10(const std::string& name, const Json& input);
Json ParityLevelL11(const std::string& name, const Json& input);
Json ParityLevelL12(const std::string& name, const Json& input);
Json ParityLevelL13(const std::string& name, const Json& input);
Json GeneratorHookL14(const std::string& name, const Json& input);
Json ParityLevelL15(const std::string& name, const Json& input);
Json ParityLevelL16(const std::string& name, const Json& input);
Json GeneratorHookL17(const std::string& name, const Json& input);
Json GeneratorHookL18(const std::string& name, const Json& input);

}  // namespace kavel
