#include "plugin/projector/rules/lens_choice.h"

#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/placement/build_change.h"

namespace kavel {

bool ReselectLensForThrowRatio(const Placement& placement, RecordCache& cache,
                               AxisKeeping keeping) {
  host::BaseContainer& data = placement.data;
  const double ratio = Get(data, PROJECTOR_THROW_RATIO);
  if (IsCustom(data) || Get(data, PROJECTOR_LENS_LOCKED) || !(ratio > kOpticsFloor)) return false;
  const auto windows =
      SelectLensCandidates(data, MatrixSizeOf(data, cache.Current()), FlooredWidth(data));
  if (!windows) return false;

  const std::int32_t mounted = Get(data, PROJECTOR_LENS);
  const LensChoice choice = ChooseLensForThrowRatio(*windows, mounted, ratio);
  Set(data, PROJECTOR_LENS_COUNT, host::String::FromInt(choice.match_count));
  if (!choice.switched || choice.lens_id == mounted) return false;

  Set(data, PROJECTOR_LENS, choice.lens_id);
  placement.built.pending_lens_id = choice.lens_id;
  const ProjectorSettings* record = ReloadProjectorRecord(cache, data);
  if (keeping == AxisKeeping::kNow && record != nullptr) HoldAxisOnBuildChange(placement, *record);
  return true;
}

void ReselectLensForSolvedWidth(const Placement& placement, RecordCache& cache,
                                AxisKeeping keeping) {
  host::BaseContainer& data = placement.data;
  // In the distance mode the solver keeps the ratio within the mounted lens.
  if (CalcModeIndexOf(data) == kModeDistance) return;
  // A lens of another length changes the distance, and so the ratio. Near the end of a range two
  // lenses may each call for the other, hence the limit.
  constexpr int kMostSwitches = 3;
  for (int switches = 0; switches < kMostSwitches; ++switches) {
    const std::optional<double> ratio =
        ThrowRatioToReselectLens(data, ProjectorRecordForObject(cache, data));
    if (!ratio) return;
    const double before = Get(data, PROJECTOR_THROW_RATIO);
    Set(data, PROJECTOR_THROW_RATIO, *ratio);
    if (!ReselectLensForThrowRatio(placement, cache, keeping)) {
      Set(data, PROJECTOR_THROW_RATIO, before);
      return;
    }
    BuildOpticsSummary(placement.object, cache.Current(), /*dragging=*/false);
  }
}

void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record) {
  host::BaseContainer& data = placement.data;
  if (CalcModeIndexOf(data) == kModeDistance) return;
  const double distance = AimedDistance(placement.hold, placement.object);
  if (distance >= kShortestAim) ResyncOpticsToTarget(data, record, distance);
}

}  // namespace kavel
