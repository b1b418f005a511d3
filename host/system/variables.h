// Sets and lists the host's configuration variables.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace host {

// Reads the values from the host's arguments. "NAME", "-NAME" and "--NAME" turn a variable on; the
// suffixes "=false", "=0", "=no" and "=off" turn it off. Call before loading the module.
void SetConfigurationVariables(std::span<const std::string> arguments);

struct ConfigurationVariable {
  std::string name;
  bool value = false;
  std::string help;
  std::string category;
};
// The variables that modules have declared, in order.
const std::vector<ConfigurationVariable>& ConfigurationVariables();

}  // namespace host
