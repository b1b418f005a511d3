// Small edits that other features make to a projector. They ignore anything but a projector, and
// record no undo. Main thread.
#pragma once

#include <optional>

#include "engine/math/vector3d.h"
#include "host/scene/document.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

// Puts the object's origin where the mode has it, and leaves the beam in place.
void HoldAxis(host::BaseObject* object, HoldMode mode);

// In image widths. Nullopt without a container.
std::optional<Point2> ReadLensShift(const host::BaseObject* object);
// Returns whether it was a projector.
bool ResetLensShift(host::BaseObject* object);

// Has every projector built and described anew. Does nothing off the main thread.
void MarkAllGeneratorsDirty(host::BaseDocument* document);

}  // namespace kavel
