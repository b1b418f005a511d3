// Saves the design of a Projector Builder as preset files. Main thread.
#pragma once

#include "engine/presets/procedural_preset.h"
#include "host/scene/node.h"

namespace kavel {

// Writes the body, with its texture, or the lens into the builder's folder. A refusal is explained
// in a message box, success in the status text below the button.
void SaveBuilderPreset(host::BaseList2D& builder, ProceduralPreset::Kind kind);

}  // namespace kavel
