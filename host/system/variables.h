// Configuration variables as the one who starts the host sets them.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace host {

// Takes the values of this run from the host's arguments: "NAME", "-NAME" and "--NAME" switch one
// on, with "=false", "=0", "=no" or "=off" behind it off. Before the module is loaded.
void SetConfigurationVariables(std::span<const std::string> arguments);

struct ConfigurationVariable {
  std::string name;
  bool value = false;
  std::string help;
  std::string category;
};
// What modules have declared, in order.
const std::vector<ConfigurationVariable>& ConfigurationVariables();

}  // namespace host
