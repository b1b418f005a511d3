#include "plugin/interaction/projector_upkeep.h"

#include <utility>
#include <vector>

#include "engine/base/change_hash.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// Changes with everything that a slide shows of its projector. A build may mount another lens
// without marking the projector, and an undo may bring back an older card.
std::uint64_t SlideInputsHash(const host::BaseObject& projector) {
  const host::BaseContainer& data = projector.Data();
  const host::BaseShader* card = SlideCardShader(projector);
  return ChangeHash()
      .MixAddress(GetProjectorDatabase().get())
      .Mix(projector.GetDirty(host::DIRTYFLAGS_DATA))
      .Mix(projector.GetName().Hash())
      .Mix(Get(data, PROJECTOR_MODEL))
      .Mix(Get(data, PROJECTOR_LENS))
      .Mix(card != nullptr ? card->GetDirty(host::DIRTYFLAGS_DATA) : 0)
      .Value();
}

}  // namespace

void ProjectorUpkeep(SeenSlides& seen, host::BaseDocument& document) {
  const HeldCatalogue catalogue;
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  for (host::BaseObject* projector : projectors) {
    AutoRenameProjector(*projector, Renaming::kOnlyWhenRemembered);
    if (!host::GeIsMainThread()) continue;
    const std::uint64_t inputs = SlideInputsHash(*projector);
    const auto [entry, added] = seen.try_emplace(HashObjectIdentity(projector), inputs);
    if (!added && std::exchange(entry->second, inputs) == inputs) continue;
    SyncSlideTestPattern(projector);
  }

  // Entries of deleted projectors pile up. Forgetting all costs one more sync of each projector.
  if (projectors.empty() || seen.size() > 4 * projectors.size() + 16) seen.clear();
  if (ApplySoloMuting(projectors)) host::EventAdd();
}

}  // namespace kavel
