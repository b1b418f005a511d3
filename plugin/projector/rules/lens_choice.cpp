#include "plugin/projector/rules/lens_choice.h"

#include "plugin/projector/optics/missing_model.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/placement/build_change.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// A lens's light loss changes the width that gives an illuminance, so near the end of a range two
// lenses may each call for the other. An even limit then ends at the first of them.
constexpr int kMostSwitches = 4;

void MountLens(const Placement& placement, RecordCache& cache, std::int32_t lens,
               AxisKeeping keeping) {
  Set(placement.data, PROJECTOR_LENS, lens);
  placement.built.pending_lens_id = keeping == AxisKeeping::kNever ? 0 : lens;
  const ProjectorSettings* record = ReloadProjectorRecord(cache, placement.data);
  if (keeping == AxisKeeping::kNow && record != nullptr) HoldAxisOnBuildChange(placement, *record);
}

void SolveForNewLens(const Placement& placement, const RecordCache& cache,
                     const RigRequest& asked) {
  RestoreRigRequest(placement.data, asked);
  ApplyProjectorRecord(placement.data, cache.Current());
  BuildOpticsSummary(placement.object, cache.Current(), /*dragging=*/false);
}

}  // namespace

bool ReselectLensForThrowRatio(const Placement& placement, RecordCache& cache,
                               AxisKeeping keeping) {
  host::BaseContainer& data = placement.data;
  double ratio = Get(data, PROJECTOR_THROW_RATIO);
  if (IsCustom(data) || Get(data, PROJECTOR_LENS_LOCKED) || !(ratio > kOpticsFloor)) return false;
  const auto windows =
      SelectLensCandidates(data, MatrixSizeOf(data, cache.Current()), FlooredWidth(data));
  if (!windows) return false;
  if (CalcModeIndexOf(data) == kModeDistance && CountLensesCovering(*windows, ratio) == 0) {
    const auto nearest = FindNearestLens(data, cache.Current());
    if (nearest) ratio = nearest->throw_ratio;
    Set(data, PROJECTOR_THROW_RATIO, ratio);
  }

  const std::int32_t chosen = Get(data, PROJECTOR_LENS);
  // "(auto)" has mounted the default lens.
  const ProjectorSettings* record = cache.Current();
  const std::int32_t mounted = chosen > 0 || record == nullptr ? chosen : record->IdLens;
  const LensChoice choice = ChooseLensForThrowRatio(*windows, mounted, ratio);
  Set(data, PROJECTOR_LENS_COUNT, host::String::FromInt(choice.match_count));
  const std::int32_t lens = LensStillCovers(*windows, mounted, ratio) ? mounted : choice.lens_id;
  if (lens == chosen) return false;

  MountLens(placement, cache, lens, keeping);
  return true;
}

void ReselectLensForSolvedWidth(const Placement& placement, RecordCache& cache, AxisKeeping keeping,
                                const RigRequest& asked) {
  host::BaseContainer& data = placement.data;
  // In the distance mode the solver keeps the ratio within the mounted lens.
  if (CalcModeIndexOf(data) == kModeDistance) return;
  for (int switches = 0; switches < kMostSwitches; ++switches) {
    const std::optional<double> ratio =
        ThrowRatioToReselectLens(data, ProjectorRecordForObject(cache, data));
    if (!ratio) return;
    if (HasUnmetRequest(data)) break;
    const double before = Get(data, PROJECTOR_THROW_RATIO);
    Set(data, PROJECTOR_THROW_RATIO, *ratio);
    if (!ReselectLensForThrowRatio(placement, cache, keeping)) {
      Set(data, PROJECTOR_THROW_RATIO, before);
      return;
    }
    SolveForNewLens(placement, cache, asked);
  }

  // No lens gives what was asked for, or each calls for another.
  const auto nearest = FindNearestLens(data, cache.Current());
  if (!nearest || nearest->lens_id == Get(data, PROJECTOR_LENS)) return;
  MountLens(placement, cache, nearest->lens_id, keeping);
  SolveForNewLens(placement, cache, asked);
}

void SolveWithFittingLens(const Placement& placement, RecordCache& cache, AxisKeeping keeping) {
  const bool target_held = placement.hold.mode == HoldMode::kTarget;
  const ProjectorSettings* record = ProjectorRecordForObject(cache, placement.data);
  int switches = 0;
  while (UpdateOpticsOfObject(placement.object, record, target_held) ==
         LensFit::kNeedsAnotherLens) {
    if (++switches > kMostSwitches || !ReselectLensForThrowRatio(placement, cache, keeping)) {
      BuildOpticsSummaryForMountedLens(placement.object, record);
      return;
    }
    record = cache.Current();
  }
}

void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record) {
  host::BaseContainer& data = placement.data;
  if (CalcModeIndexOf(data) == kModeDistance) return;
  const double distance = AimedDistance(placement.hold, placement.object);
  if (distance >= kShortestAim) ResyncOpticsToTarget(data, record, distance);
}

}  // namespace kavel
