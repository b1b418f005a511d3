// The scene that the report's self-test works on. It needs no catalogue. Main thread.
#pragma once

#include "host/scene/document.h"

namespace kavel {

// A wall at night, one projector, and a rig of 8 x 8 that is too large for its lenses' shift range;
// evaluated. Returns null if something cannot be allocated.
host::Owned<host::BaseDocument> MakeReportTestScene();

}  // namespace kavel
