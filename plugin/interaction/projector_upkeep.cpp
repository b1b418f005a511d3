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

// What can change any slide: the catalogue, and an undo that brings back an older card.
std::uint64_t SharedInputsHash(const host::BaseDocument& document) {
  return ChangeHash()
      .MixAddress(GetProjectorDatabase().get())
      .Mix(document.GetHDirty(host::HDIRTYFLAGS_MATERIAL))
      .Value();
}

// Changes with everything that a slide shows of its projector. A build may mount another lens
// without marking the projector.
std::uint64_t SlideInputsHash(const host::BaseObject& projector, std::uint64_t shared) {
  const host::BaseContainer& data = projector.Data();
  return ChangeHash()
      .Mix(shared)
      .Mix(projector.GetDirty(host::DIRTYFLAGS_DATA))
      .Mix(projector.GetName().Hash())
      .Mix(Get(data, PROJECTOR_MODEL))
      .Mix(Get(data, PROJECTOR_LENS))
      .Value();
}

}  // namespace

void ProjectorUpkeep(SeenSlides& seen, host::BaseDocument& document) {
  const HeldCatalogue catalogue;
  const std::uint64_t shared = SharedInputsHash(document);
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  for (host::BaseObject* projector : projectors) {
    AutoRenameProjector(*projector, Renaming::kOnlyWhenRemembered);
    if (!host::GeIsMainThread()) continue;
    const std::uint64_t inputs = SlideInputsHash(*projector, shared);
    const auto [entry, added] = seen.try_emplace(HashObjectIdentity(projector), inputs);
    if (!added && std::exchange(entry->second, inputs) == inputs) continue;
    SyncSlideTestPattern(projector);
  }

  // Entries of deleted projectors pile up. Forgetting all costs one more sync of each projector.
  if (projectors.empty() || seen.size() > 4 * projectors.size() + 16) seen.clear();
  if (ApplySoloMuting(projectors)) host::EventAdd();
}

}  // namespace kavel
