// The host's editor for gradients: a bar with a handle for each knot, and the figures of the
// selected knot. A press beside the handles adds a knot.
#pragma once

#include "host/dialogs/custom_gui.h"

namespace host {

std::unique_ptr<iCustomGui> MakeGradientGui();

}  // namespace host
