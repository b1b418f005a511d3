// Keeps the scene in step with its projectors: their cards land on the surfaces in their beams, the
// render size follows the projector that the view looks through, and clicks and drags reach the
// right thing. Main thread.
#pragma once

#include <cstdint>

namespace kavel {

inline constexpr std::int32_t kViewportSetupCommand = 1070098;

// Both return false when the host refuses the class.
[[nodiscard]] bool RegisterInteractionSceneHook();
[[nodiscard]] bool RegisterViewportSetupCommand();

}  // namespace kavel
