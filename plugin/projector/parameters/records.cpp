/*
 * Gets from an object to its records, checking the object's type first because the downcast relies
 * on it.
 */
#include "plugin/projector/parameters/records.h"

#include "plugin/projector/parameters/values.h"

namespace kavel {

ProjectorRecords* RecordsOf(const host::BaseObject* object) {
  if (!IsProjector(object) || object->GetDataInstance() == nullptr) return nullptr;
  auto* instance = static_cast<ProjectorData*>(object->GetNodeData());
  return instance == nullptr ? nullptr : &instance->Records();
}

}  // namespace kavel
