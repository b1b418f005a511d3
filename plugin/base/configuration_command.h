// The command that owns the Projector Configuration panel, as a projector reaches it by id.
#pragma once

#include <cstdint>

namespace kavel {

// Calling it opens the panel for the selected projector.
inline constexpr std::int32_t kProjectorConfigCommand = 1069549;

// A message to the command: opens the panel for the host::BaseObject that the data points to.
inline constexpr std::int32_t MSG_CONFIGURE_PROJECTOR = 1;

}  // namespace kavel
