/*
 * Judges whether the plan after a typed figure is the one that figure calls for, and words the
 * fault if not; an empty string means none. TypedFigureFault checks a typed distance directly,
 * while another figure is turned into a picture width and held against what the lenses can show.
 * LensesAt gives the throw range of each lens at a distance, and NearestPicture derives from it
 * the closest picture when the figure is out of reach.
 */
#include "tests/plugin/projector/view/typed_figure.h"

#include <algorithm>
#include <sstream>

#include "plugin/base/preferences.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/parameters/choices.h"

namespace kavel {
namespace {

// May be null, which FartherWith and WantedWidth allow for. LensesAt needs a record unless the
// projector is custom.
const ProjectorSettings* RecordOf(const host::BaseObject& projector) {
  return RecordsOf(&projector)->cache.Current();
}

// How much farther from the target than with the mounted lens the light leaves with another one.
double FartherWith(std::int32_t lens, const host::BaseObject& projector) {
  // The screen of a free projector goes with the lens.
  if (RecordOf(projector) == nullptr || Get(projector.Data(), PROJECTOR_FREE_FROM_TARGET)) return 0;
  ProjectorChoices choices = ReadProjectorChoices(projector.Data());
  choices.lens = lens;
  // The body stays put, so a lens with its base further ahead along the beam lets the light out
  // further back: 30 against 10 for the mounted one gives 20.
  const auto base_ahead = [](const ProjectorSettings& record) {
    return Dot(record.BasePivot + record.MeshShift, record.ProjDir);
  };
  return base_ahead(*FillSettingsFromDatabase(GetProjectorDatabase().get(), choices)) -
         base_ahead(*RecordOf(projector));
}

// The width that the figure asks for with a lens at a throw ratio.
double WantedWidth(const TypedFigure& typed, const host::BaseObject& projector, double distance,
                   const LensLossFigures& loss, double ratio) {
  const ProjectorSettings* record = RecordOf(projector);
  const MatrixSize matrix = MatrixSizeOf(projector.Data(), record);
  // Without a mode the figure is itself a throw ratio: 600 cm at 1.5 asks for 400 cm.
  if (!typed.mode) return distance / typed.value;
  if (typed.mode == CalcMode::kWidth) return typed.value;
  if (typed.mode == CalcMode::kPixel) {
    return typed.value / 10 * matrix.width * ProjectorPixelScale(projector.Data(), record);
  }
  const double lumens = record != nullptr ? record->Lumens : Get(projector.Data(), CUSTOM_LUMENS);
  const double lost = PrefsLensLoss() ? LensLightLossPercent(loss, ratio).percent : 0;
  const double all =
      SnapshotProjectorForReport(&projector)->units.size() * LumensAfterLoss(lumens, lost);
  // Lumens over lux is the area in square metres, and the root gives metres, hence the 100. With
  // 8000 lumens, 500 lux and an aspect of 0.5625 that is 16 m², so about 533 cm.
  return 100 * std::sqrt(all / typed.value / matrix.Aspect());
}

struct Picture {
  double width = 0;
  double missed_by = 0;
};

// What a lens makes of the figure from a distance.
Picture NearestPicture(const TypedFigure& typed, const host::BaseObject& projector,
                       const LensReach& lens, double distance) {
  // Light loss can vary with the ratio, so each end of the range is asked for its own width.
  const auto wanted = [&](double ratio) {
    return WantedWidth(typed, projector, distance, lens.loss, ratio);
  };
  // At 1000 cm, ratios 1 to 2 show 1000 down to 500 cm. A wanted 1200 gives a picture of 1000
  // missed by 200, a wanted 400 one of 500 missed by 100.
  const double widest = distance / lens.ratios.low, narrowest = distance / lens.ratios.high;
  if (wanted(lens.ratios.low) > widest) return {widest, wanted(lens.ratios.low) - widest};
  if (wanted(lens.ratios.high) < narrowest)
    return {narrowest, narrowest - wanted(lens.ratios.high)};
  // Within reach. The width stays zero because FigureFault relies on it only when the least miss
  // is above zero.
  return {};
}

std::string PlaceFault(const Plan& before, const Plan& now) {
  std::ostringstream text;
  const host::Vector axis = Normalized(before.target - before.lens_place);
  const host::Vector move = now.lens_place - before.lens_place;
  // The negated comparisons make a NaN count as a fault too.
  if (!(Length(move - axis * Dot(move, axis)) <= kSamePoint)) text << "lens left the axis; ";
  if (!(Dot(now.target - now.lens_place, axis) > 0)) text << "lens behind the target; ";
  if (!before.stand || !now.stand) return text.str();
  // Travel that off_stand accounts for is taken out: a body 30 further along with off_stand up
  // from 0 to 30 has a stand that did not move.
  const double moved = Dot(*now.stand - *before.stand, axis) - now.off_stand + before.off_stand;
  if (!(std::abs(moved) <= kSamePoint)) text << "the stand moved by " << moved << "; ";
  return text.str();
}

std::string FigureFault(const TypedFigure& typed, const host::BaseObject& projector,
                        const Plan& now) {
  const double distance = Length(now.lens_place - now.target);
  const auto is_shown = [&now](double width, double slack) {
    return std::abs(now.width - width) <= slack * width;
  };
  double wanted = 0, slack = 0;  // with the mounted lens
  std::vector<Picture> pictures;
  for (const LensReach& lens : LensesAt(projector, distance)) {
    if (lens.lens == now.lens) {
      wanted = WantedWidth(typed, projector, distance, lens.loss, distance / now.width);
      slack = std::max(lens.slack, kSolvedRatioSlack);
    }
    // The distance this lens would have with the body back where the user put it. Ranges depend on
    // distance, so they are read again there.
    const double on_stand = distance + now.off_stand + FartherWith(lens.lens, projector);
    if (!(on_stand > 0)) continue;
    const std::vector<LensReach> there = LensesAt(projector, on_stand);
    pictures.push_back(NearestPicture(
        typed, projector, *std::ranges::find(there, lens.lens, &LensReach::lens), on_stand));
  }

  // A least of zero means that some lens meets the figure from the stand.
  const auto [nearest, least] = std::ranges::min(pictures, {}, &Picture::missed_by);
  const bool is_nearest = std::ranges::any_of(pictures, [&, least](const Picture& picture) {
    return picture.missed_by <= 1.01 * least && is_shown(picture.width, 2 * kSolvedRatioSlack);
  });
  const bool is_met = is_shown(wanted, slack);
  // Leaving the stand without meeting the figure must cut the miss by about a tenth of the
  // picture: with 500 missed by 100, a remaining miss of 40 passes and one of 60 does not.
  const bool is_much_nearer = least - std::abs(now.width - wanted) > 0.099 * nearest;
  // On the stand, the nearest picture will do only if no lens meets the figure. Off it, that same
  // lack is required even when the figure is met.
  if (now.off_stand == 0 ? is_met || (least > 0 && is_nearest)
                         : least > 0 && (is_met || is_much_nearer)) {
    return {};
  }
  std::ostringstream text;
  text << "typed " << typed.value << ", got a width of " << now.width << " from " << distance
       << " instead of " << wanted << ", " << now.off_stand << " off the stand";
  return text.str();
}

}  // namespace

std::string TypedFigureFault(const TypedFigure& typed, const host::BaseObject& projector,
                             const Plan& before, const Plan& now) {
  std::ostringstream text;
  const double moved = Length(now.target - before.target);
  const bool free = Get(projector.Data(), PROJECTOR_FREE_FROM_TARGET);
  if (!free && !(moved <= kSamePoint)) text << "target moved by " << moved << "; ";
  if (typed.mode != CalcMode::kDistance) {
    return text.str() + PlaceFault(before, now) + FigureFault(typed, projector, now);
  }
  // Points from the target back to the old lens place, so the lens must keep its direction as well
  // as the typed distance.
  const host::Vector axis = Normalized(before.lens_place - before.target);
  const double missed = Length(now.target + axis * typed.value - now.lens_place);
  if (!(missed <= kSamePoint)) text << "distance missed by " << missed;
  return text.str();
}

std::vector<LensReach> LensesAt(const host::BaseObject& projector, double distance) {
  const host::BaseContainer& data = projector.Data();
  if (IsCustom(data)) {
    return {{.ratios = {Get(data, CUSTOM_THROW_RATIO_MIN), Get(data, CUSTOM_THROW_RATIO_MAX)}}};
  }
  const ProjectorSettings& record = *RecordOf(projector);
  const bool locked = Get(data, PROJECTOR_LENS_LOCKED);
  std::vector<LensReach> lenses;
  for (const RelationRow* row :
       GetProjectorDatabase()->RelationsOfProjector(Get(data, PROJECTOR_MODEL))) {
    if (locked && row->IdLens != record.IdLens) continue;
    LensReach lens = {.lens = row->IdLens,
                      .ratios = {row->CommercialRatioMin, row->CommercialRatioMax},
                      .loss = {row->LuminosityLossW, row->LuminosityLossT, row->CommercialRatioMin,
                               row->CommercialRatioMax}};
    // A locked lens keeps its commercial range unless PROJECTOR_FORMULA_RANGE is set; the others
    // get theirs for this distance, passed in metres. The loss keeps the commercial ends either
    // way.
    if (!locked || Get(data, PROJECTOR_FORMULA_RANGE)) {
      const LensThrowWindow window = EvaluateLensThrowWindow(*row, {.mode = kModeDistance,
                                                                    .matrix_h = record.MatrixH,
                                                                    .matrix_v = record.MatrixV,
                                                                    .l_m = distance / 100});
      lens.ratios = {window.tr_min, window.tr_max};
      lens.slack = IsPointWindow(window) ? kCoverTolerance : 0;
    }
    lenses.push_back(lens);
  }
  return lenses;
}

}  // namespace kavel
