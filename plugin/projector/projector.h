// The projector object as other features see it: its parameters, its beam, its switches and what
// may be done to it. They include this header and no other of the folder.
//
// A function that takes an object pointer does nothing, or returns its neutral result, for null and
// for anything but a projector. Main thread, unless the function's own header says otherwise.
#pragma once

#include "plugin/projector/object/commands.h"
#include "plugin/projector/object/report_snapshot.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/colours.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/description_ids.h"
#include "plugin/projector/parameters/field_mask.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/parameters/projection_box.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/cone_reader.h"
#include "plugin/projector/placement/protection_tag.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/rules/moved_pictures.h"
#include "plugin/projector/rules/naming.h"
#include "plugin/projector/rules/stacking.h"
#include "plugin/projector/scene/cameras.h"
#include "plugin/projector/scene/group_nulls.h"
#include "plugin/projector/scene/projection_light.h"
#include "plugin/projector/upkeep/upkeep.h"
#include "plugin/projector/view/bitmaps.h"
#include "plugin/projector/view/view.h"

namespace kavel {

// Returns false when the host refuses the class.
[[nodiscard]] bool RegisterProjectorGenerator();

}  // namespace kavel
