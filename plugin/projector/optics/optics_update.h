// The optics update: solves a projector's optics and writes every result, text and gadget record
// into its container. Marks nothing dirty. Any thread that may use the object.
#pragma once

#include "engine/settings/projector_settings.h"
#include "host/scene/object.h"

namespace kavel {

// A null `record` is taken from the object's cache, which is brought up to date; otherwise the
// cache is left alone. `dragging` says that the target is being dragged.
void BuildOpticsSummary(host::BaseObject& object, const ProjectorSettings* record, bool dragging);

// The last two steps of the update, which a new object runs alone. The second brings the object's
// cache up to date.
void UpdateSpecSheet(host::BaseObject& object);
void DescribeStackingRig(host::BaseObject& object);

}  // namespace kavel
