// Registering a shader together with its icon. Main thread.
#pragma once

#include "host/plugins/registration.h"
#include "plugin/base/icons.h"

namespace kavel {

// A missing or refused icon does not fail the registration.
inline bool RegisterShaderWithIcon(const host::ShaderRegistration& registration, CommandIcon icon) {
  if (!host::RegisterShaderPlugin(registration)) return false;
  if (const auto bitmap = LoadCommandIcon(icon)) host::RegisterIcon(registration.id, *bitmap);
  return true;
}

}  // namespace kavel
