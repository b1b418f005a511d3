// Which classes the module registers with the host. Main thread, while the module starts.
#pragma once

#include <span>

namespace kavel {

// False when the host refuses the class.
using Registration = bool (*)();

// Every class, in the order in which the host gets to know them.
std::span<const Registration> Registrations();

// Stops at the first that fails, and is then false.
bool RegisterAll(std::span<const Registration> registrations);

}  // namespace kavel
