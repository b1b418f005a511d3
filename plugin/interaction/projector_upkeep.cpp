#include "plugin/interaction/projector_upkeep.h"

#include <vector>

#include "host/loop/events.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// Stores the value and returns whether it is new.
template <class Value>
bool Remember(std::unordered_map<std::uint64_t, Value>& seen, std::uint64_t identity,
              const Value& value) {
  const auto [entry, added] = seen.try_emplace(identity, value);
  if (!added && entry->second == value) return false;
  entry->second = value;
  return true;
}

// Entries of deleted projectors pile up. Forgetting all costs one more sync of each projector.
template <class Map>
void Prune(Map& seen, std::size_t projectors) {
  if (projectors == 0 || seen.size() > 4 * projectors + 16) seen.clear();
}

void SyncTestPatterns(const std::vector<host::BaseObject*>& projectors) {
  for (host::BaseObject* projector : projectors) SyncSlideTestPattern(projector);
}

void RefreshSlideTestPatterns() {
  const host::BaseDocument* document = host::GetActiveDocument();
  if (document == nullptr) return;
  SyncTestPatterns(CollectSceneProjectors(document));
  host::EventAdd();
}

void PostSlideRefreshJob() {
  static PostOnce job;
  job.Post(RefreshSlideTestPatterns);
}

}  // namespace

void ProjectorUpkeep(SeenProjectors& seen, host::BaseDocument& document) {
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  const bool on_main_thread = host::GeIsMainThread();

  bool renamed = false;
  for (host::BaseObject* projector : projectors) {
    AutoRenameProjector(*projector, Renaming::kOnlyWhenRemembered);
    const std::uint64_t identity = HashObjectIdentity(projector);
    if (on_main_thread &&
        Remember(seen.data_counts, identity, projector->GetDirty(host::DIRTYFLAGS_DATA))) {
      SyncSlideMaterialState(projector);
    }
    renamed |= Remember(seen.names, identity, projector->GetName());
  }
  if (renamed && on_main_thread) {
    SyncTestPatterns(projectors);
  } else if (renamed) {
    PostSlideRefreshJob();
  }

  Prune(seen.data_counts, projectors.size());
  Prune(seen.names, projectors.size());
  if (ApplySoloMuting(projectors)) host::EventAdd();
}

}  // namespace kavel
