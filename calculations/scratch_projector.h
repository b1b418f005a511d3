// A projector that exists for one calculation, in a document of its own. Main thread.
#pragma once

#include "host/scene/document.h"

namespace kavel {

struct ScratchProjector {
  host::Owned<host::BaseDocument> document;
  host::BaseObject& object;  // lives as long as the document
};

// Throws std::runtime_error if the host cannot make the document or the object.
ScratchProjector AllocScratchProjector();

}  // namespace kavel
