#include "tests/plugin/projector/view/typed_figure.h"

#include <algorithm>
#include <limits>
#include <sstream>

#include "plugin/base/preferences.h"
#include "plugin/projector/optics/optics_readers.h"

namespace kavel {
namespace {

const ProjectorSettings* RecordOf(const host::BaseObject& projector) {
  return RecordsOf(&projector)->cache.Current();
}

// A picture in the quantity that was typed.
double FigureOf(const TypedFigure& typed, const host::BaseObject& projector, double distance,
                double width, double lux) {
  if (!typed.mode) return distance / width;
  if (typed.mode == CalcMode::kLux) return lux;
  if (typed.mode == CalcMode::kWidth) return width;
  const host::BaseContainer& data = projector.Data();
  const double pixel = 10 * width / MatrixSizeOf(data, RecordOf(projector)).width;
  return pixel / ProjectorPixelScale(data, RecordOf(projector));
}

// The same of the picture that a lens gives.
double FigureAt(const TypedFigure& typed, const host::BaseObject& projector, double distance,
                double ratio, const LensLossFigures& loss) {
  const double width = distance / ratio;
  const ProjectorSettings* record = RecordOf(projector);
  const MatrixSize matrix = MatrixSizeOf(projector.Data(), record);
  const double square_metres = width * width * matrix.height / matrix.width / 1e4;
  const double lumens = record != nullptr ? record->Lumens : Get(projector.Data(), CUSTOM_LUMENS);
  const double lost = PrefsLensLoss() ? LensLightLossPercent(loss, ratio).percent : 0;
  return FigureOf(typed, projector, distance, width,
                  SnapshotProjectorForReport(&projector)->units.size() *
                      LumensAfterLoss(lumens, lost) / square_metres);
}

// The typed figure if a lens gives it from that distance, or else the nearest one.
double NearestFigure(const TypedFigure& typed, const host::BaseObject& projector, double distance) {
  double nearest = std::numeric_limits<double>::infinity();
  for (const LensReach& lens : LensesAt(projector, distance)) {
    const auto [low, high] =
        std::minmax({FigureAt(typed, projector, distance, lens.ratios.low, lens.loss),
                     FigureAt(typed, projector, distance, lens.ratios.high, lens.loss)});
    const double figure = std::clamp(typed.value, low, high);
    if (std::abs(figure - typed.value) < std::abs(nearest - typed.value)) nearest = figure;
  }
  return nearest;
}

std::string PlaceFault(const Plan& before, const Plan& now) {
  std::ostringstream text;
  const host::Vector axis = Normalized(before.lens_place - before.target);
  const host::Vector move = now.lens_place - before.lens_place;
  const double along = Dot(move, axis);
  if (!(Length(move - axis * along) <= kSamePoint)) text << "lens left the axis; ";
  if (!(Dot(now.lens_place - before.target, axis) > 0)) text << "lens behind the target; ";
  if (std::abs(along) <= kSamePoint) return text.str();
  const double body = before.stand && now.stand ? Dot(*now.stand - *before.stand, axis) : along;
  if (!(std::abs(body) <= kSamePoint)) text << "lens moved " << along << ", body " << body << "; ";
  return text.str();
}

std::string FigureFault(const TypedFigure& typed, const host::BaseObject& projector,
                        const Plan& before, const Plan& now) {
  const double distance = Length(now.lens_place - now.target);
  const double shown = FigureOf(typed, projector, distance, now.width, now.lux);
  const auto is_shown = [shown](double figure) {
    return std::abs(shown - figure) <= kSolvedRatioSlack * figure;
  };
  if (is_shown(typed.value)) return {};

  const double nearest = NearestFigure(typed, projector, Length(before.lens_place - before.target));
  // A free projector has no target, so that its screen can move to where any figure is met.
  const bool can_miss = !typed.mode || !Get(projector.Data(), PROJECTOR_FREE_FROM_TARGET);
  if (can_miss && is_shown(nearest)) return {};
  // A new lens for a typed ratio moves, and the ends of its range with it.
  if (!typed.mode && is_shown(NearestFigure(typed, projector, distance))) return {};
  std::ostringstream text;
  text << "typed " << typed.value << ", got " << shown << " instead of " << nearest;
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
    return text.str() + PlaceFault(before, now) + FigureFault(typed, projector, before, now);
  }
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
