/*
 * Runs up to three passes in a fixed order: abandoned slides, glow preferences, orphaned
 * materials. The last two compare a hash of their inputs with the one in `keys` and are skipped if
 * it is equal. An empty key equals no hash, so it forces its pass.
 */
#include "plugin/interaction/material_passes.h"

#include <utility>

#include "engine/base/change_hash.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

std::uint64_t GlowKey(const host::BaseDocument& document) {
  return ChangeHash()
      .Mix(document.GetHDirty(host::HDIRTYFLAGS_MATERIAL))
      .Mix(PrefsBodyGlow())
      .Mix(PrefsPartGlow())
      .Value();
}

std::uint64_t PurgeKey(const host::BaseDocument& document) {
  return ChangeHash()
      .Mix(document.GetHDirty(host::HDIRTYFLAGS_OBJECT | host::HDIRTYFLAGS_OBJECT_HIERARCHY |
                              host::HDIRTYFLAGS_MATERIAL))
      .MixAddress(GetProjectorDatabase().get())
      .Value();
}

}  // namespace

// Each key is taken again after its pass, because the pass itself changes materials.
void RunMaterialPasses(MaterialKeys& keys, host::BaseDocument& document) {
  const HeldCatalogue catalogue;
  // The flag is set before the purge runs, so this happens once for each MaterialKeys.
  if (!std::exchange(keys.slides_purged, true)) PurgeAbandonedSlides(document);
  if (keys.glow != GlowKey(document)) {
    ApplyPrefsToPluginMaterials(&document);
    keys.glow = GlowKey(document);
  }
  if (keys.purge != PurgeKey(document)) {
    // Emptied first, so that an unfinished purge leaves no key that could match at the next call.
    keys.purge.reset();
    if (PurgeOrphanedPluginMaterials(&document)) keys.purge = PurgeKey(document);
  }
}

}  // namespace kavel
