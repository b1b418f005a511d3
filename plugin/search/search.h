// The two commands that put a catalogue model into the scene: Projector Catalog, a modal list with
// a word search, and Projector Search, a window with field queries and a comparison. Main thread.
#pragma once

#include <string>

#include "engine/search/pick.h"
#include "host/scene/document.h"
#include "plugin/search/ids.h"

namespace kavel {

// Both return false when the host refuses the command.
[[nodiscard]] bool RegisterCatalogCommand();
[[nodiscard]] bool RegisterSearchCommand();

// Inserts a projector at the top level as one undo step, builds it and selects it. Does nothing if
// `document` is null or the object cannot be allocated.
void AddProjectorFromCatalog(host::BaseDocument* document, const ProjectorPick& pick,
                             const std::string& name);

}  // namespace kavel
