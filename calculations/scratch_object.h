// A host object that exists for one calculation, outside any document. Main thread.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

#include "host/scene/object.h"

namespace kavel {

// The object has its container. Throws std::runtime_error with `refusal` if the host cannot make
// it.
inline host::Owned<host::BaseObject> AllocScratchObject(std::int32_t type,
                                                        const std::string& refusal) {
  host::Owned<host::BaseObject> object = host::BaseObject::Alloc(type);
  if (object == nullptr || object->GetDataInstance() == nullptr) throw std::runtime_error(refusal);
  return object;
}

}  // namespace kavel
