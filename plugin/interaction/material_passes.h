// The passes over a document's material list, each run only when something it depends on has
// changed. Main thread.
#pragma once

#include <cstdint>
#include <optional>

#include "host/scene/document.h"

namespace kavel {

// What each pass last completed with.
struct MaterialKeys {
  std::optional<std::uint64_t> glow;
  std::optional<std::uint64_t> purge;
  bool slides_purged = false;
};

// Applies the glow preferences to the plug-in's materials and deletes those that nothing needs: the
// slides only at the first call, before there is anything to undo. A purge that could not finish
// runs again at the next call.
void RunMaterialPasses(MaterialKeys& keys, host::BaseDocument& document);

}  // namespace kavel
