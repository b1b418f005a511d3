// What the generators of projector parts have in common.
#pragma once

#include <memory>

#include "host/plugins/registration.h"

namespace kavel {

// Registers a generator that users do not find in the menus.
template <class Generator>
bool RegisterPartGenerator(std::int32_t id, const char* name, const char* description) {
  return host::RegisterObjectPlugin({.id = id,
                                     .name = name,
                                     .flags = host::OBJECT_GENERATOR | host::PLUGINFLAG_HIDE,
                                     .allocate = [] { return std::make_unique<Generator>(); },
                                     .description = description});
}

}  // namespace kavel
