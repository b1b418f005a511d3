// The optics of an object whose model or lens may be missing. A show may be opened where the
// catalogue lacks one of them; the plan must then survive until it is back. Any thread that may use
// the object.
#pragma once

#include "plugin/projector/optics/optics_update.h"

namespace kavel {

// BuildOpticsSummary for the object's own `record`. While its model or lens is missing, a projector
// keeps its picture, and what only they can give or limit stays as it is.
LensFit UpdateOpticsOfObject(host::BaseObject& object, const ProjectorSettings* record,
                             bool dragging);

// ApplyScreenWidthInput for the same record: a missing model or lens bounds no width.
bool ApplyWidthOfObject(host::BaseContainer& data, const ProjectorSettings* record, double width,
                        double scene_distance);
// ClampScreenWidthToThrow, likewise.
double ClampWidthOfObject(const host::BaseContainer& data, const ProjectorSettings* record,
                          double width, double distance);

}  // namespace kavel
