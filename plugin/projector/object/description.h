// Adapts the projector's description resource to one object. Main thread.
#pragma once

#include "host/plugins/description.h"
#include "host/scene/object.h"

namespace kavel {

struct ProjectorSettings;

// Hides what does not apply, fills the menus from the catalogue and adds the throw-ratio scale.
// `record` is the projector's catalogue record, or null.
void AdaptProjectorDescription(host::Description& description, const host::BaseObject& object,
                               const ProjectorSettings* record);

}  // namespace kavel
