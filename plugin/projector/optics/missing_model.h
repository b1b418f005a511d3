// The optics of an object whose record may be missing. A show may be opened where the catalogue
// lacks one of its models; the plan must then survive until the model is back. Any thread that may
// use the object.
#pragma once

#include "plugin/projector/optics/optics_update.h"

namespace kavel {

// BuildOpticsSummary for the object's own `record`. Without one, a catalogue projector keeps its
// picture, and what only the model can give or limit stays as it is.
LensFit UpdateOpticsOfObject(host::BaseObject& object, const ProjectorSettings* record,
                             bool dragging);

// ApplyScreenWidthInput for the same record: a missing model bounds no width.
bool ApplyWidthOfObject(host::BaseContainer& data, const ProjectorSettings* record, double width,
                        double scene_distance);

}  // namespace kavel
