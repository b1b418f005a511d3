/*
 * Chooses the projectors that keep their real lights. Newly selected projectors get rising stamps,
 * all projectors are then offered to ChooseLightKeepers, and the choice is written to their data.
 * Stamping must come first, because the candidates are built from the stamps. While at least one
 * projector keeps its light, fine transparency is turned off in all views of the document.
 */
#include "plugin/interaction/light_keepers.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

#include "engine/beam/light_budget.h"
#include "host/system/system.h"
#include "plugin/base/preferences.h"
#include "plugin/interaction/view_settings.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

bool SetKeepsLight(host::BaseObject& projector, bool keeps) {
  host::BaseContainer* data = projector.GetDataInstance();
  // An unchanged flag ends here, so that a settled projector is not marked dirty in every rebuild.
  if (data == nullptr || !SetIfChanged(*data, PROJECTOR_KEEPS_LIGHT, keeps)) return false;
  projector.SetDirty(host::DIRTYFLAGS_DATA);
  SyncSlideMaterialState(&projector);
  return true;
}

}  // namespace

bool LightKeepers::UpdateLightKeepers(host::BaseDocument& document,
                                      std::span<host::BaseObject* const> projectors) {
  StampNewSelections(projectors);
  std::vector<LightCandidate> candidates;
  for (const host::BaseObject* projector : projectors) {
    // A dark projector would waste its lights, and a render without any is lit by the host.
    candidates.push_back(
        {.stamp = Shines(*projector) ? Get(projector->Data(), PROJECTOR_SELECTION_STAMP) : 0,
         .units = CountMarkedNulls(projector),
         .rendered = IsShownInRenders(*projector)});
  }
  // Dark projectors are listed with stamp 0 instead of being left out, so `keeps[i]` belongs to
  // `projectors[i]`.
  const std::vector<bool> keeps = ChooseLightKeepers(candidates, PrefsLightKeeperCount());

  bool changed = false;
  for (std::size_t i = 0; i < projectors.size(); ++i) {
    changed |= SetKeepsLight(*projectors[i], keeps[i]);
  }
  if (std::ranges::count(keeps, true) > 0) changed |= TurnOffFineTransparency(document);
  return changed;
}

void LightKeepers::StampNewSelections(std::span<host::BaseObject* const> projectors) {
  // Counting goes on from the highest stamp present. With stamps 3, 7 and 0, selecting the third
  // projector gives it 8; two selected at once get 8 and 9 in list order.
  std::int32_t stamp = 0;
  for (const host::BaseObject* projector : projectors) {
    stamp = std::max(stamp, Get(projector->Data(), PROJECTOR_SELECTION_STAMP));
  }
  const std::unordered_set<std::uint64_t> before = std::exchange(selected_, {});
  for (host::BaseObject* projector : projectors) {
    if (!projector->GetBit(host::BIT_ACTIVE)) continue;
    const std::uint64_t identity = HashObjectIdentity(projector);
    selected_.insert(identity);
    host::BaseContainer* data = projector->GetDataInstance();
    // A projector that stays selected keeps its stamp. It gets a new one only after a call has
    // found it deselected.
    if (data == nullptr || before.contains(identity)) continue;
    // At the largest value the stamp stays put instead of overflowing, and later selections share
    // it.
    if (stamp < std::numeric_limits<std::int32_t>::max()) ++stamp;
    Set(*data, PROJECTOR_SELECTION_STAMP, stamp);
  }
}

bool LightKeepers::TurnOffFineTransparency(host::BaseDocument& document) {
  bool changed = false;
  for (std::int32_t i = 0; i < document.GetBaseDrawCount(); ++i) {
    host::BaseDraw& view = *document.GetBaseDraw(i);
    if (ReadViewSetting(view, host::VIEW_FINE_TRANSPARENCY) == 0) continue;
    view.SetParameter(host::VIEW_FINE_TRANSPARENCY, 0);
    changed = true;
  }
  // `warned_` is touched only when a view changed, so the message appears once, at the first
  // change.
  if (changed && !std::exchange(warned_, true)) {
    host::ConsolePrint(
        "Projector: \"High Quality Transparency\" turned off in the viewport -- with it on, the "
        "projectors that keep their light hide every camera-mapped projection.");
  }
  return changed;
}

}  // namespace kavel
