// The life of a drag: a press grabs a handle, steps move it, and the end lets go. The host records
// the undo step. The projector's cache must be current. Main thread.
#pragma once

#include <optional>

#include "plugin/projector/view/aim_drags.h"
#include "plugin/projector/view/view_state.h"

namespace kavel {

// Returns the handle at the pixel. With host::QCLICK in the qualifier it is also grabbed.
std::optional<Handle> DetectProjectorHandle(const ViewedProjector& projector,
                                            const host::BaseDraw& view, Point2 pointer,
                                            std::int32_t qualifier);

// Starts a drag without changing how the projector is held.
void GrabHandle(const ViewedProjector& projector, const host::BaseDraw& view, Handle handle,
                Point2 pointer, const MoveOptions& options = {});

// One step; a handle that was not grabbed is grabbed here. Returns false, doing nothing, if the
// host's own move should handle it.
bool MoveProjectorHandle(const ViewedProjector& projector, const host::BaseDraw& view,
                         Handle handle, Point2 pointer, std::int32_t qualifier);

// The host's other way to move a handle: to a position in the object's space. The lens shift and
// the bank follow the mouse instead.
void SetProjectorHandle(const ViewedProjector& projector, Handle handle,
                        const host::Vector& position);

// Ends any drag. A projector whose lens it changed is renamed.
void ReleaseGrab(host::BaseObject& object, ViewState& state);

// False also when the keyboard cannot be read.
bool IsShiftHeld();

}  // namespace kavel
