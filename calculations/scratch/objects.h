// Host objects and documents that exist for one calculation. Each function throws
// std::runtime_error, with `refusal` where it takes one, if the host cannot make them. Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "host/scene/document.h"
#include "host/scene/object.h"

namespace kavel {

// Outside any document. The object has its container.
host::Owned<host::BaseObject> AllocScratchObject(std::int32_t type, const std::string& refusal);
host::Owned<host::BaseObject> AllocScratchNull();

host::Owned<host::BaseDocument> AllocScratchDocument(const std::string& refusal);

// An object in a document of its own.
struct ScratchScene {
  host::Owned<host::BaseDocument> document;
  host::BaseObject& object;  // lives as long as the document
};
ScratchScene AllocScratchScene(std::int32_t type, const std::string& refusal);
ScratchScene AllocScratchProjector();

}  // namespace kavel
