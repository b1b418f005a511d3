// Shared code of the generators for projector parts. Main thread.
#pragma once

#include <memory>

#include "host/plugins/registration.h"

namespace kavel {

// Registers a generator that is hidden from the menus.
template <class Generator>
bool RegisterPartGenerator(std::int32_t id, const char* name, const char* description) {
  return host::RegisterObjectPlugin({.id = id,
                                     .name = name,
                                     .flags = host::OBJECT_GENERATOR | host::PLUGINFLAG_HIDE,
                                     .allocate = [] { return std::make_unique<Generator>(); },
                                     .description = description});
}

}  // namespace kavel
