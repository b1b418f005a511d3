// The classes that the module registers with the host. Main thread, at start-up.
#pragma once

#include <span>

namespace kavel {

// False when the host refuses the class.
using Registration = bool (*)();

// Every class, in registration order.
std::span<const Registration> Registrations();

// Stops at the first failure and returns false.
bool RegisterAll(std::span<const Registration> registrations);

}  // namespace kavel
