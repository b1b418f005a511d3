// Where a projector is set up: the gadgets of the attribute manager (data sheet, calculation block,
// throw-ratio scale) and the floating Projector Configuration panel, which kProjectorConfigCommand
// opens. Main thread.
#pragma once

#include "plugin/base/configuration_command.h"

namespace kavel {

// Both return false at the first registration that the host refuses.
[[nodiscard]] bool RegisterAmGadgets();
[[nodiscard]] bool RegisterProjectorConfigCommand();

}  // namespace kavel
