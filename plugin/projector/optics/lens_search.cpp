#include "plugin/projector/optics/lens_search.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/optics/solver.h"
#include "engine/settings/catalogue_fill.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {
namespace {

struct Lens {
  RelationRow relation;
  double longer = 0;    // how much further ahead of the body its light leaves than it does now
  double forward = 0;   // how far ahead of there it leaves, unless the body leaves its stand
  double distance = 0;  // to the target, from there
};

enum class Match {
  kExact,
  kAtEnd,  // as near to the end of its range as the solver comes
  kClose,  // a fixed lens that counts as giving it
  kNone
};

// What a lens makes of the request from one place.
struct Offer {
  const Lens* lens = nullptr;
  double distance = 0;
  double width = 0;
  double missed_by = 0;
  Match match = Match::kNone;
};

double ReachOf(const ProjectorSettings& record) {
  const Vector3D base =
      record.HasMeshShift ? record.BasePivot + record.MeshShift : record.BasePivot;
  return -Dot(base, record.HasProjDir ? Vector3D::Normalized(record.ProjDir) : Vector3D{0, 0, -1});
}

// The screen of a free projector goes with it, so only its throw ratio matters.
OpticsInputs InputsFor(const host::BaseContainer& data) {
  OpticsInputs inputs = ReadOpticsInputs(data, false);
  if (Get(data, PROJECTOR_FREE_FROM_TARGET)) {
    inputs.mode = kModeDistance;
    inputs.scene_distance = inputs.distance;
  }
  return inputs;
}

class LensSearch {
 public:
  LensSearch(const host::BaseContainer& data, const ProjectorSettings& record, Kept kept,
             std::int32_t only)
      : inputs_(InputsFor(data)),
        state_(ReadOpticsState(data, &record, ReadRigSettings(data, &record).unit_count)),
        is_free_(Get(data, PROJECTOR_FREE_FROM_TARGET)),
        may_leave_stand_(kept == Kept::kStand && !is_free_),
        off_stand_(Get(data, PROJECTOR_OFF_STAND)),
        only_(state_.lens_locked ? record.IdLens : only) {
    ReadLenses(data, ReachOf(record), kept);
    const std::int32_t stand_lens = kept == Kept::kStand ? Get(data, STAND_LENS) : 0;
    PutFirst(stand_lens != 0 ? stand_lens : record.IdLens);
  }

  std::optional<FoundLens> Find() const {
    std::optional<Offer> best;
    for (const Lens& lens : lenses_) {
      if (!CanMount(lens) || !(lens.distance > kOpticsFloor)) continue;  // behind the target
      const Offer offer = OfferFrom(lens, lens.distance);
      if (offer.match <= Match::kAtEnd) return Found(offer);
      if (!best ||
          std::tie(offer.match, offer.missed_by) < std::tie(best->match, best->missed_by)) {
        best = offer;
      }
    }
    if (may_leave_stand_ && !(best && best->match == Match::kClose)) {
      const std::optional<Offer> offer = FindOffStand();
      if (offer && (!best || IsWorthLeavingStand(*offer, *best))) best = offer;
    }
    return best ? std::optional(Found(*best)) : std::nullopt;
  }

 private:
  void ReadLenses(const host::BaseContainer& data, double reach_now, Kept kept) {
    const std::vector<LensThrowWindow> windows = LensWindowsAt(state_, OpticsPointAt(data, 1));
    const std::vector<RelationRow> relations = std::exchange(state_.relations, {});
    const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
    ProjectorChoices choices = ReadProjectorChoices(data);
    for (const LensThrowWindow& window : windows) {
      Lens& lens = lenses_.emplace_back();
      lens.relation = *std::ranges::find(relations, window.lens_id, &RelationRow::IdLens);
      choices.lens = window.lens_id;
      const auto record = FillSettingsFromDatabase(database.get(), choices);
      if (record != nullptr) lens.longer = ReachOf(*record) - reach_now;
      if (kept != Kept::kLens) lens.forward = lens.longer;
      if (kept == Kept::kStand && !is_free_) lens.forward -= off_stand_;
      lens.distance = inputs_.scene_distance - (is_free_ ? 0 : lens.forward);
    }
  }

  void PutFirst(std::int32_t id) {
    std::ranges::stable_partition(lenses_,
                                  [id](const Lens& lens) { return lens.relation.IdLens == id; });
  }

  bool CanMount(const Lens& lens) const { return only_ == 0 || only_ == lens.relation.IdLens; }

  Offer OfferFrom(const Lens& lens, double distance) const {
    OpticsState state = state_;
    state.relations = {lens.relation};
    state.built_lens_id = state.selected_lens_id = lens.relation.IdLens;
    OpticsInputs inputs = inputs_;
    inputs.distance = inputs.scene_distance = distance;
    const OpticsSolution solved = SolveOptics(state, inputs);

    const bool by_distance = inputs.mode == kModeDistance && inputs.throw_ratio > 0;
    const double wanted = by_distance ? solved.distance / inputs.throw_ratio : solved.wanted_width;
    const bool fixed = !solved.windows.empty() && IsPointWindow(solved.windows.front());
    Offer offer{.lens = &lens,
                .distance = distance,
                .width = solved.width,
                .missed_by = std::abs(solved.width - wanted)};
    if (offer.missed_by <= kParamTolerance * wanted) {
      offer.match = Match::kExact;
    } else if (offer.missed_by <= kSolvedRatioSlack * wanted) {
      offer.match = Match::kAtEnd;
    } else if (fixed && offer.missed_by <= kCoverTolerance * wanted) {
      offer.match = Match::kClose;
    }
    return offer;
  }

  // With its front where the lens had it that was mounted on the stand. Of several lenses that give
  // the picture, the one that takes the body the shortest way.
  std::optional<Offer> FindOffStand() const {
    std::optional<Offer> nearest;
    const auto rank = [](const Offer& offer) {
      const double way = std::abs(offer.distance - offer.lens->distance);
      return std::tuple(offer.match, offer.match == Match::kNone ? offer.missed_by : 0, way);
    };
    for (const Lens& lens : lenses_) {
      if (!CanMount(lens)) continue;
      const Offer offer = OfferFrom(lens, lenses_.front().distance);
      if (!nearest || rank(offer) < rank(*nearest)) nearest = offer;
    }
    return nearest;
  }

  // Straight lenses differ by a few centimetres in length, which hardly changes a picture that none
  // of them gives.
  static bool IsWorthLeavingStand(const Offer& off_stand, const Offer& on_stand) {
    constexpr double kWorthwhile = 0.1;  // of the picture
    return off_stand.match != Match::kNone ||
           on_stand.missed_by - off_stand.missed_by > kWorthwhile * on_stand.width;
  }

  FoundLens Found(const Offer& offer) const {
    const Lens& lens = *offer.lens;
    const double forward = lens.forward + lens.distance - offer.distance;
    return {.id = lens.relation.IdLens,
            .width = offer.width,
            .forward = forward,
            .off_stand = off_stand_ + forward - lens.longer};
  }

  OpticsInputs inputs_;
  OpticsState state_;  // without lenses
  bool is_free_;
  bool may_leave_stand_;
  double off_stand_;
  std::int32_t only_;  // 0 for any lens
  std::vector<Lens> lenses_;
};

}  // namespace

std::optional<FoundLens> FindLens(const host::BaseContainer& data, const ProjectorSettings* record,
                                  Kept kept, std::int32_t only) {
  if (IsCustom(data) || LoadedRecord(record) == nullptr || !record->HasRelation) {
    return std::nullopt;
  }
  return LensSearch(data, *record, kept, only).Find();
}

}  // namespace kavel
