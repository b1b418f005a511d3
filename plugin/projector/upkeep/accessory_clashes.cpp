/*
 * Takes off the frame or accessory that a projector's lens collides with, and tells the user. The
 * parameters' choices are matched against the clashes in the loaded record; when the lens watch
 * reports a collision, the projector joins a waiting list and a delayed job is posted. That job
 * empties the list, checks each projector again, clears the choices in one undo step and shows one
 * message for all of them. The list has no lock, so both filling and emptying it belong on the
 * main thread.
 */
#include "plugin/projector/upkeep/accessory_clashes.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "engine/placement/choice_ids.h"
#include "host/loop/events.h"
#include "host/system/prompts.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/undo_step.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

constexpr double kRemovalDelaySeconds = 0.15;

using Clashes = std::vector<ClashingAccessory>;

// The projectors that the next removal job looks at. Main thread.
std::vector<host::BaseLink>& WaitingProjectors() {
  // Links instead of pointers, since a projector may be deleted before the job runs.
  static std::vector<host::BaseLink> links;
  return links;
}

std::string ComposeClashMessage(const host::BaseObject& object, const Clashes& clashes) {
  std::string text = "The lens now on " + object.GetName().Utf8() + " collides with:\n";
  for (const ClashingAccessory& clash : clashes) {
    text += (clash.IsFrame ? "\n- Frame " : "\n- ") + clash.Label;
  }
  return text + "\n\nThese accessories were removed (Ctrl+Z to put them back).";
}

void ClearClashingChoices(host::BaseObject& object, ProjectorRecords& records,
                          const Clashes& clashes) {
  const Placement placement = PlacementOf(object, records);
  for (const ClashingAccessory& clash : clashes) {
    if (clash.IsFrame) {
      // The legacy flag is cleared together with the choice, so that neither of them still asks
      // for a frame.
      Set(placement.data, PROJECTOR_FRAME_CHOICE, kNoFrameChoice);
      Set(placement.data, PROJECTOR_LEGACY_CUSTOM_FRAME, false);
    } else {
      Set(placement.data, PROJECTOR_ACCESSORY_CHOICE, 0);
    }
  }
  // Has to follow the loop, so that the optics are worked out without the removed parts.
  UpdateOpticsAfterEdit(placement, records.cache);
  object.SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE | host::DIRTYFLAGS_DESCRIPTION);
  object.Message(host::MSG_UPDATE);
}

// Cleans the projectors in one undo step, and returns what to tell the user.
std::string CleanProjectors(host::BaseDocument& document,
                            const std::vector<host::BaseLink>& links) {
  // Opened at the first real clash, so a run that finds nothing leaves no empty undo step.
  std::optional<UndoStep> step;
  std::string message;
  for (const host::BaseLink& link : links) {
    auto* object = static_cast<host::BaseObject*>(link.GetLink(&document, kProjectorObject));
    ProjectorRecords* records = RecordsOf(object);
    if (records == nullptr) continue;
    // Checked anew, because the lens or the choices may have changed during the delay.
    const Clashes clashes = SelectedAccessories(
        object->Data(), ProjectorRecordForObject(records->cache, object->Data()));
    if (clashes.empty()) continue;

    if (!step) step.emplace(document);
    // Has to come before the change, or the undo step would hold the cleaned state.
    step->ChangeSmall(*object);
    ClearClashingChoices(*object, *records, clashes);
    message += (message.empty() ? "" : "\n\n") + ComposeClashMessage(*object, clashes);
  }
  return message;
}

void RemoveConflictingAccessories() {
  // Emptied before any work, so that projectors reported while the dialog is open start a new
  // list. Links that do not resolve in the active document are dropped with the rest.
  const std::vector<host::BaseLink> links = std::exchange(WaitingProjectors(), {});
  host::BaseDocument* document = host::GetActiveDocument();
  const std::string message = document == nullptr ? "" : CleanProjectors(*document, links);
  if (message.empty()) return;
  host::EventAdd();
  host::MessageDialog(message);
}

void ScheduleConflictRemovalJob(const host::BaseObject& object) {
  static PostOnce removal;
  std::vector<host::BaseLink>& waiting = WaitingProjectors();
  const host::BaseLink link(&object);
  // A projector reported twice before the job runs is listed once, and so appears once in the
  // message.
  if (std::ranges::find(waiting, link) == waiting.end()) waiting.push_back(link);
  removal.PostWhenMouseUp(kRemovalDelaySeconds, RemoveConflictingAccessories);
}

}  // namespace

Clashes SelectedAccessories(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (LoadedRecord(record) == nullptr) return {};
  const std::int32_t frame = DatabaseIdFromChoiceId(EffectiveFrameChoice(data));
  const std::int32_t accessory = DatabaseIdFromChoiceId(Get(data, PROJECTOR_ACCESSORY_CHOICE));
  Clashes selected;
  for (const ClashingAccessory& clash : record->Clashing) {
    // Frames and accessories are compared apart: a frame clash with id 7 is met by the chosen
    // frame 7, not by the chosen accessory 7.
    if (clash.IdAccessory == (clash.IsFrame ? frame : accessory)) selected.push_back(clash);
  }
  return selected;
}

void WatchAccessoryClashes(host::BaseObject& object, const RecordCache& cache, Upkeep& upkeep) {
  const host::BaseContainer& data = object.Data();
  const ProjectorSettings* record = LoadedRecord(cache.Current());
  // Off the main thread the watch is not even asked, so it does not use up a lens change that
  // could not be acted on.
  if (record == nullptr || IsCustom(data) || !host::GeIsMainThread()) return;
  const bool clashing = !SelectedAccessories(data, record).empty();
  // Also told when nothing clashes, so that the watch follows each lens it is shown and not just
  // those that collide.
  if (WatchLensForClashingAccessories(upkeep.lens_watch, Get(data, PROJECTOR_MODEL), record->IdLens,
                                      clashing)) {
    ScheduleConflictRemovalJob(object);
  }
}

}  // namespace kavel
