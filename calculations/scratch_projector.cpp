/*
 * Allocates a document and a projector object, checks both, and returns them with the object
 * inserted.
 */
#include "calculations/scratch_projector.h"

#include <stdexcept>
#include <utility>

#include "plugin/base/projector_links.h"

namespace kavel {

ScratchProjector AllocScratchProjector() {
  host::Owned<host::BaseDocument> document = host::BaseDocument::Alloc();
  host::Owned<host::BaseObject> object = host::BaseObject::Alloc(kProjectorObject);
  if (!document || !object || object->GetDataInstance() == nullptr) {
    throw std::runtime_error("cannot allocate a projector");
  }
  // `object` is empty after this move, so use the reference that InsertObject gives.
  host::BaseObject& inserted = *document->InsertObject(std::move(object));
  return {std::move(document), inserted};
}

}  // namespace kavel
