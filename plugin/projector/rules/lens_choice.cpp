#include "plugin/projector/rules/lens_choice.h"

#include <cmath>

#include "plugin/projector/optics/missing_model.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// Whether the mounted lens comes nearest to the picture while the body is on its stand. From where
// it has its front then, another one may come nearer.
bool IsRightOnStand(const host::BaseContainer& data, const ProjectorSettings* record) {
  const std::optional<FoundLens> lens = FindLens(data, record, Kept::kBody);
  return lens && lens->id == record->IdLens && std::abs(lens->forward) <= kShortestAim;
}

}  // namespace

void MountLensForPicture(const Placement& placement, RecordCache& cache, Kept kept, Request request,
                         std::int32_t only) {
  host::BaseContainer& data = placement.data;
  const ProjectorSettings* record = ProjectorRecordForObject(cache, data);
  const std::optional<FoundLens> lens = FindLens(data, record, kept, only);
  if (!lens || (request == Request::kStanding && !lens->gives_picture)) return;
  if (kept == Kept::kBody && Get(data, STAND_LENS) < 1) Set(data, STAND_LENS, record->IdLens);
  if (!Get(data, PROJECTOR_LENS_LOCKED) && SetIfChanged(data, PROJECTOR_LENS, lens->id)) {
    ProjectorRecordForObject(cache, data);
    if (kept == Kept::kLens) TakeStand(data);
  }
  if (kept == Kept::kLens) return;
  MoveLensForward(placement, lens->forward);
  Set(data, PROJECTOR_OFF_STAND, lens->off_stand);
}

void SolveWithFittingLens(const Placement& placement, RecordCache& cache, Kept kept) {
  const auto solve = [&] {
    return UpdateOpticsOfObject(placement.object, ProjectorRecordForObject(cache, placement.data),
                                placement.hold.mode == HoldMode::kTarget);
  };
  if (solve() != LensFit::kNeedsAnotherLens) return;
  if (!IsRightOnStand(placement.data, cache.Current())) {
    MountLensForPicture(placement, cache, kept, Request::kNew);
  }
  if (solve() != LensFit::kNeedsAnotherLens) return;
  BuildOpticsSummaryForMountedLens(placement.object, cache.Current());
}

void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record) {
  host::BaseContainer& data = placement.data;
  if (CalcModeIndexOf(data) == kModeDistance) return;
  const double distance = AimedDistance(placement.hold, placement.object);
  if (distance >= kShortestAim) ResyncOpticsToTarget(data, record, distance);
}

}  // namespace kavel
