// The projectors that the gadgets and the configuration panel work on. Main thread.
#pragma once

#include <vector>

#include "host/scene/document.h"
#include "plugin/projector/projector.h"

namespace kavel {

// Those of the active document, in its order. Children of a selected object do not count.
inline std::vector<host::BaseObject*> CollectSelectedProjectors() {
  const host::BaseDocument* document = host::GetActiveDocument();
  if (document == nullptr) return {};
  std::vector<host::BaseObject*> selected = document->GetActiveObjects();
  std::erase_if(selected, [](const host::BaseObject* object) { return !IsProjector(object); });
  return selected;
}

}  // namespace kavel
