/*
 * Waits for the edits of a custom casing to pause before its material is made. Each edit stamps
 * the time and makes sure that a timer is running; a timer that fires too early starts another for
 * the rest of the quiet time. After the pause the stored casing key is compared with the current
 * one, and a material is made only if they differ. The two times in Upkeep hold this state, which
 * is used on the main thread.
 */
#include "plugin/projector/upkeep/casing_sync.h"

#include "host/loop/events.h"
#include "host/viewport/redraw.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

// In milliseconds.
constexpr std::uint32_t kQuietTime = 500;
constexpr std::uint32_t kTimerSlack = 15;  // so that a second try does not come too early
// A job that could not find its projector never reports back; it counts as lost after this.
constexpr std::uint32_t kLongestWait = 2000;

void SyncCasingMaterial(host::BaseObject& object, host::BaseDocument& document) {
  host::BaseContainer* data = object.GetDataInstance();
  if (data == nullptr || !IsCustom(*data)) return;
  const CasingKey current = ReadCasingKey(*data);
  const std::optional<CasingKey> stored = ReadStoredCasingKey(*data);
  if (stored && SameCasingKey(*stored, current)) return;
  // On failure the old key stays stored, so a later sync still sees the difference and tries
  // again.
  if (EnsureCasingMaterial(&document, current) == nullptr) return;

  StoreCasingKey(*data, current);
  object.SetDirty(host::DIRTYFLAGS_DATA);
  host::DrawViews(host::kDrawActiveView);
  host::EventAdd();
}

void RunCasingSyncJob(const host::BaseLink& link);

bool ScheduleDelayedJob(const host::BaseLink& link, Upkeep& upkeep, std::uint32_t milliseconds) {
  // The timer keeps its own copy of the link, since the caller's may be gone when it fires. If no
  // timer starts, the armed time is left as it was.
  if (!StartMainThreadTimer(milliseconds * 0.001, [link] { RunCasingSyncJob(link); })) return false;
  upkeep.casing_sync_armed_time = host::GeGetTimer();
  return true;
}

void RunCasingSyncJob(const host::BaseLink& link) {
  host::BaseDocument* document = host::GetActiveDocument();
  auto* object = static_cast<host::BaseObject*>(link.GetLink(document, kProjectorObject));
  ProjectorRecords* records = RecordsOf(object);
  if (records == nullptr) return;

  Upkeep& upkeep = records->upkeep;
  if (upkeep.casing_edit_time) {
    // Unsigned, so the difference stays right when the timer wraps around. An edit 200 ms ago
    // leads to another wait of 500 + 15 - 200 = 315 ms; if that timer cannot start, the sync runs
    // at once.
    const std::uint32_t quiet = host::GeGetTimer() - *upkeep.casing_edit_time;
    if (quiet < kQuietTime && ScheduleDelayedJob(link, upkeep, kQuietTime + kTimerSlack - quiet)) {
      return;
    }
  }
  upkeep.casing_sync_armed_time.reset();
  SyncCasingMaterial(*object, *document);
}

}  // namespace

void ScheduleCasingSync(host::BaseObject& object, Upkeep& upkeep) {
  if (!host::GeIsMainThread()) return;
  const std::optional<std::uint32_t> armed = upkeep.casing_sync_armed_time;
  // Each new wait renews the armed time, so a long drag of a slider does not make its job count as
  // lost.
  if (armed && host::GeGetTimer() - *armed < kLongestWait) return;
  ScheduleDelayedJob(host::BaseLink(&object), upkeep, kQuietTime);
}

void NoteCasingEdit(host::BaseObject& object, Upkeep& upkeep) {
  if (!host::GeIsMainThread()) return;
  // Stamped even if a timer is already waiting, which is what makes that timer wait again when it
  // fires.
  upkeep.casing_edit_time = host::GeGetTimer();
  ScheduleCasingSync(object, upkeep);
}

}  // namespace kavel
