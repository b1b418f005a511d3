/*
 * Searches for a lens with FindLens, writes it to the parameters and moves the lens to the front
 * that the search asks for. MountBestLens does the mounting for the other functions.
 * UpdateOpticsAndLens solves first, mounts only if the solver asks for another lens and the
 * present one is not already the right one, and then solves again.
 */
#include "plugin/projector/rules/lens_choice.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "plugin/projector/optics/missing_model.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// Whether the mounted lens comes nearest to the picture from where the body is. From where the lens
// has its front then, another one may come nearer.
bool IsRightForBody(const host::BaseContainer& data, const ProjectorSettings* record) {
  // The same lens is not enough: its front must also stay where it is, within kShortestAim. It
  // suffices that one of the two searches confirms this.
  return std::ranges::any_of(std::array{Kept::kStand, Kept::kBody}, [&](Kept kept) {
    const std::optional<FoundLens> lens = FindLens(data, record, kept);
    return lens && lens->id == record->IdLens && std::abs(lens->forward) <= kShortestAim;
  });
}

}  // namespace

void MountBestLens(const Placement& placement, RecordCache& cache, Kept kept, std::int32_t only) {
  host::BaseContainer& data = placement.data;
  const ProjectorSettings* record = ProjectorRecordForObject(cache, data);
  const std::optional<FoundLens> lens = FindLens(data, record, kept, only);
  if (!lens) return;
  if (kept == Kept::kStand) {
    if (only != 0) Set(data, STAND_LENS, lens->id);
    // Has to run before the swap below, so that a stand without a lens remembers the one that was
    // mounted until now.
    if (Get(data, STAND_LENS) == 0) Set(data, STAND_LENS, record->IdLens);
  }
  if (!Get(data, PROJECTOR_LENS_LOCKED) && SetIfChanged(data, PROJECTOR_LENS, lens->id)) {
    // Called for its effect on the cache, whose record was looked up for the previous lens.
    ProjectorRecordForObject(cache, data);
  }
  MoveLensForward(placement, lens->forward);
  // Offsets up to kShortestAim become exactly 0, so that rounding does not count as being off the
  // stand.
  Set(data, PROJECTOR_OFF_STAND, std::abs(lens->off_stand) > kShortestAim ? lens->off_stand : 0);
}

void MountBestLensOnNewStand(const Placement& placement, RecordCache& cache) {
  MountBestLens(placement, cache, Kept::kLens);
  TakeStand(placement.data);
}

void UpdateOpticsAndLens(const Placement& placement, RecordCache& cache, Kept kept) {
  // Looks the record up on each call, so the second solve sees a lens that was mounted in between.
  const auto solve = [&] {
    return UpdateOpticsOfObject(placement.object, ProjectorRecordForObject(cache, placement.data),
                                placement.hold.mode == HoldMode::kTarget);
  };
  if (solve() != LensFit::kNeedsAnotherLens) return;
  if (!IsRightForBody(placement.data, cache.Current())) {
    MountBestLens(placement, cache, kept);
  }
  if (solve() != LensFit::kNeedsAnotherLens) return;
  BuildOpticsSummaryForMountedLens(placement.object, cache.Current());
}

void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record) {
  host::BaseContainer& data = placement.data;
  if (CalcModeIndexOf(data) == kModeDistance) return;
  const double distance = AimedDistance(placement.hold, placement.object);
  // A lens that sits on its target gives no distance to solve for, so the optics stay as they are.
  if (distance >= kShortestAim) ResyncOpticsToTarget(data, record, distance);
}

}  // namespace kavel
