/*
 * Allocates host objects and documents and turns a failed allocation into an exception. The scene
 * functions build on the two basic ones: they make a document, insert a new object into it and
 * return both, with the document as owner.
 */
#include "calculations/scratch/objects.h"

#include <stdexcept>
#include <utility>

#include "plugin/base/projector_links.h"

namespace kavel {

host::Owned<host::BaseObject> AllocScratchObject(std::int32_t type, const std::string& refusal) {
  host::Owned<host::BaseObject> object = host::BaseObject::Alloc(type);
  if (object == nullptr || object->GetDataInstance() == nullptr) throw std::runtime_error(refusal);
  return object;
}

host::Owned<host::BaseObject> AllocScratchNull() {
  return AllocScratchObject(host::Onull, "no null object");
}

host::Owned<host::BaseDocument> AllocScratchDocument(const std::string& refusal) {
  host::Owned<host::BaseDocument> document = host::BaseDocument::Alloc();
  if (document == nullptr) throw std::runtime_error(refusal);
  return document;
}

ScratchScene AllocScratchScene(std::int32_t type, const std::string& refusal) {
  host::Owned<host::BaseDocument> document = AllocScratchDocument(refusal);
  // Insert before the document is moved from below. The move hands over the pointer and not the
  // document itself, so the reference stays good.
  host::BaseObject& object = *document->InsertObject(AllocScratchObject(type, refusal));
  return {std::move(document), object};
}

ScratchScene AllocScratchProjector() {
  return AllocScratchScene(kProjectorObject, "cannot allocate a projector");
}

}  // namespace kavel
