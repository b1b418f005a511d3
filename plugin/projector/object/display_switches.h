// The switches of the Display group taken together: what a view draws of a projector, and what its
// test card shows. Main thread.
#pragma once

#include <cstdint>

#include "host/scene/object.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

struct OverlayCount {
  std::int32_t shown = 0;
  std::int32_t total = 0;
};
OverlayCount CountShownOverlays(const host::BaseObject& object);
// Whether the parameter is one of those counted.
bool IsOverlaySwitch(std::int32_t id);

// These two are one undo step each, and need an object in a document.

// Shows all overlays when none is shown, else hides them all.
void ToggleAllOverlays(host::BaseObject& object, RecordCache& cache);
// Puts back what WriteInitialDisplay writes, and the settings of the test card.
void ResetDisplay(host::BaseObject& object, RecordCache& cache, Upkeep& upkeep);

// The switches, the slide image and the body colour of a new projector.
void WriteInitialDisplay(host::BaseContainer& data);

}  // namespace kavel
