/*
 * Flips the toggle columns for one row, for a drag over several rows and for all projectors at
 * once. A click and the start of a drag share Toggle, which finds the affected projectors, drops
 * those held by a lock, records undo and then writes one target value. The later rows of a drag go
 * through PaintToggleNext, which must follow PaintToggleFirst because it relies on that undo step.
 */
#include "plugin/manager/switch_edits.h"

#include <optional>
#include <utility>

#include "plugin/base/undo_step.h"
#include "plugin/manager/columns.h"

namespace kavel {
namespace {

// For the action of a toggle column.
const Param<bool>& FlagOf(ManagerAction toggle) {
  return FindSwitch(toggle)->flag;
}

Projectors Switchable(Projectors projectors, ManagerAction toggle) {
  return FindSwitch(toggle)->held_by_lock ? Unlocked(std::move(projectors)) : projectors;
}

// What a click writes into each of the projectors; nullopt where each flips by itself.
std::optional<bool> CommonTarget(const ManagerRow& row, const Projectors& switched,
                                 ManagerAction toggle) {
  if (toggle == kToggleLock) return std::nullopt;
  // Solo follows the clicked row alone, so the other affected projectors take its new state even
  // if theirs differed.
  if (toggle == kToggleSolo) return !row.state.solo;
  return SwitchToggleTarget(switched, FlagOf(toggle));
}

enum class UndoReach { kSwitched, kEveryProjector };

Outcome Toggle(const Listing& listing, const ManagerRow& row, ManagerAction toggle,
               UndoReach reach) {
  // An action without a column gives nullopt too, so the unchecked lookups in Switchable and
  // FlagOf are not reached with one.
  if (!row.Switch(toggle)) return Outcome::kNothing;
  const Projectors affected = listing.AffectedProjectors(row);
  if (affected.empty()) return Outcome::kNothing;
  const Projectors switched = Switchable(affected, toggle);
  // Projectors were affected but a lock holds each of them, which is reported apart from having
  // nothing to switch.
  if (switched.empty()) return Outcome::kLocked;

  UndoStep step(listing.document);
  const Projectors all = CollectSceneProjectors(&listing.document);
  // The undo step has to take the old state, so this loop comes before the first write.
  for (host::BaseObject* projector : reach == UndoReach::kSwitched ? switched : all) {
    step.ChangeSmall(*projector);
  }
  const Param<bool>& flag = FlagOf(toggle);
  // The target is settled before the loop, since the writes change the very flags it is derived
  // from. For flags on and off it is true, and both end up on.
  const std::optional<bool> target = CommonTarget(row, switched, toggle);
  for (host::BaseObject* projector : switched) {
    // Without a common target, each projector's own flag is read and inverted: locked and unlocked
    // become unlocked and locked.
    SetProjectorFlag(projector, flag, target.value_or(!Get(projector->Data(), flag)));
  }
  if (toggle == kToggleSolo) ApplySoloMuting(all);
  return Outcome::kSceneChanged;
}

}  // namespace

Outcome ToggleCutAll(host::BaseDocument& document) {
  const Projectors unlocked = Unlocked(CollectSceneProjectors(&document));
  const bool target = ManagerCutAllTarget(unlocked);
  EditEach(document, unlocked, [&](host::BaseObject* projector) {
    SetProjectorFlag(projector, MANAGER_ACTIVE, target);
  });
  return Outcome::kSceneChanged;
}

Outcome ToggleRowSwitch(const Listing& listing, const ManagerRow& row, ManagerAction toggle) {
  // Solo also writes to the projectors that it mutes.
  return Toggle(listing, row, toggle,
                toggle == kToggleSolo ? UndoReach::kEveryProjector : UndoReach::kSwitched);
}

Outcome PaintToggleFirst(const Listing& listing, const ManagerRow& row, ManagerAction toggle) {
  return Toggle(listing, row, toggle, UndoReach::kEveryProjector);
}

Outcome PaintToggleNext(const Listing& listing, const ManagerRow& row, ManagerAction toggle,
                        bool value) {
  if (!row.Switch(toggle)) return Outcome::kNothing;
  // A drag works on the projectors of the row it reaches, not on the affected ones that a click
  // uses. It writes the given value instead of flipping, so crossing a row twice changes nothing
  // more.
  const Projectors switched = Switchable(listing.RowProjectors(row), toggle);
  if (switched.empty()) return Outcome::kNothing;
  for (host::BaseObject* projector : switched) SetProjectorFlag(projector, FlagOf(toggle), value);
  if (toggle == kToggleSolo) ApplySoloMutingInDocument(&listing.document);
  return Outcome::kDragged;
}

}  // namespace kavel
