/*
 * Stores a list of objects with flags in a container, two entries per object, and reads the
 * objects back through links that are checked for their type.
 */
#include "host/scene/light.h"

namespace host {

InExcludeData::InExcludeData(const GeData& value) {
  const BaseContainer* stored = value.GetContainer();
  if (stored != nullptr && stored->GetId() == kDataType) entries_ = *stored;
}

void InExcludeData::InsertObject(const BaseObject* object, std::int32_t flags) {
  if (object == nullptr) return;
  // The count doubles as the next free index: a third object gets keys 4 and 5.
  const std::int32_t index = GetObjectCount();
  entries_.SetData(2 * index, BaseLink(object));
  entries_.SetData(2 * index + 1, flags);
}

BaseObject* InExcludeData::GetObject(std::int32_t index) const {
  BaseList2D* target = entries_.GetData(2 * index).GetLink().Target();
  const bool is_object = target != nullptr && target->IsInstanceOf(Obase);
  return is_object ? static_cast<BaseObject*>(target) : nullptr;
}

}  // namespace host
