// What a user reads in a window, for comparing it with another one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "host/driver/window_driver.h"

namespace kavel {

// A line for each gadget on each page of tabs, with what is drawn in it.
std::vector<std::string> ReadWindow(host::WindowDriver& window);

// Whether the texts are the same, apart from the last digits of numbers: a value halfway between
// two texts may be rounded either way.
bool ReadAlike(std::string_view a, std::string_view b);

}  // namespace kavel
