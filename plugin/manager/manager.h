// The Projector Manager: one window that lists every projector of the active document, to switch,
// lock, solo, colour, rename and group them. Main thread.
#pragma once

#include <cstdint>

namespace kavel {

inline constexpr std::int32_t kProjectorManagerCommand = 1069967;

// The gadgets of its window, from the top.
inline constexpr std::int32_t kManagerHeader = 2000;
inline constexpr std::int32_t kManagerList = 2001;
inline constexpr std::int32_t kManagerButtons = 2002;

// Returns false when the host refuses the command.
[[nodiscard]] bool RegisterProjectorManagerCommand();

}  // namespace kavel
