/*
 * Turns command-line arguments into named switches and resolves on/off variables against them.
 * Arguments must be set first, because a value is worked out once, at registration, and later
 * changes do not reach the caller. Switches and declarations share one static object.
 */
#include "host/system/variables.h"

#include <cstdlib>
#include <map>
#include <string_view>

#include "host/system/system.h"

namespace host {
namespace {

struct Variables {
  std::map<std::string, std::string, std::less<>> switches;
  std::vector<ConfigurationVariable> declared;
};

// A function-local static, because modules declare variables during static initialisation.
Variables& TheVariables() {
  static Variables variables;
  return variables;
}

// The match is exact and case-sensitive: "off" is off, while "OFF" and an empty string are on.
bool IsOn(std::string_view value) {
  for (const std::string_view off : {"false", "0", "no", "off"}) {
    if (value == off) return false;
  }
  return true;
}

bool ValueOf(const char* name, bool fallback) {
  const auto& switches = TheVariables().switches;
  const auto found = switches.find(std::string_view(name));
  if (found != switches.end()) return IsOn(found->second);
  const char* value = std::getenv(name);
  // An environment variable set to nothing counts as unset, unlike a bare switch, whose empty
  // value means on.
  return value != nullptr && *value != '\0' ? IsOn(value) : fallback;
}

}  // namespace

void SetConfigurationVariables(std::span<const std::string> arguments) {
  auto& switches = TheVariables().switches;
  switches.clear();
  for (const std::string& argument : arguments) {
    const std::size_t start = argument.find_first_not_of('-');
    if (start == std::string::npos) continue;
    const std::size_t equals = argument.find('=', start);
    // Without "=", the count wraps to a huge number and takes the rest. "--a=b=c" splits at the
    // first "=" into "a" and "b=c".
    const std::string name = argument.substr(start, equals - start);
    switches[name] = equals == std::string::npos ? "" : argument.substr(equals + 1);
  }
}

bool RegisterConfigurationVariable(const char* name, bool fallback, const char* help,
                                   const char* category) {
  const bool value = ValueOf(name, fallback);
  auto& declared = TheVariables().declared;
  // A reloaded module declares its variables again.
  std::erase_if(declared, [name](const ConfigurationVariable& old) { return old.name == name; });
  declared.push_back({name, value, help, category});
  return value;
}

const std::vector<ConfigurationVariable>& ConfigurationVariables() {
  return TheVariables().declared;
}

}  // namespace host
