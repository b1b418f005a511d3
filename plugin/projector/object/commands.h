// Small edits that other features make to a projector. They ignore anything but a projector, and
// record no undo. Main thread.
#pragma once

#include <optional>

#include "engine/math/vector3d.h"
#include "host/scene/document.h"

namespace kavel {

// Puts the object's origin on the target, or half-way to it, and leaves the beam in place.
void HoldAxisMode2(host::BaseObject* object);
void HoldAxisMode6(host::BaseObject* object);

// In image widths. Nullopt without a container.
std::optional<Point2> ReadLensShift(const host::BaseObject* object);
// Returns whether it was a projector.
bool ResetLensShift(host::BaseObject* object);

// Has every projector built and described anew. Does nothing off the main thread.
void MarkAllGeneratorsDirty(host::BaseDocument* document);

}  // namespace kavel
