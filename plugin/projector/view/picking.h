// Which part of a projector is under the pointer. Changes nothing. Pixels. Main thread.
#pragma once

#include <optional>

#include "host/viewport/view.h"
#include "plugin/projector/view/view.h"
#include "plugin/projector/view/view_state.h"

namespace kavel {

// Whether the point lies in the box of one of the projector's bodies, seen or hidden.
bool BodyHitTest(const host::BaseObject& projector, const host::BaseDraw& view, Point2 point);

// The projector's handle at the point, unless something else is drawn over it. The cache must be
// current.
std::optional<Handle> FindHandleAt(const ViewedProjector& projector, const host::BaseDraw& view,
                                   Point2 point, bool control);

// The unit direction of the object's or the world's axis on whose image the point lies, at some
// distance from the origin. Axes seen nearly end-on do not count.
std::optional<host::Vector> ComputeDragAxisOnScreen(const host::BaseObject& object,
                                                    const host::BaseDraw& view, Point2 point);

// The pixels by which the image of `origin` moves per centimetre along `axis`.
Point2 ScreenGainAlong(const host::Projection& projection, const host::Vector& origin,
                       const host::Vector& axis);

}  // namespace kavel
