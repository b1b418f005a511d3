/*
 * Turns a projector's stored settings and its placement into the lengths and points that a view
 * draws. ReadBeamModel comes first: its frame, picture and distance are what RangeFrames and
 * StackFrusta work from, while ReadLensRange needs only the settings and the record. Widths and
 * ratios are floored on reading, and overflow or NaN that still gets into a frame or corners is
 * left to the IsFinite tests. Nothing is kept between calls.
 */
#include "plugin/projector/view/beam_model.h"

#include <algorithm>
#include <cmath>

#include "engine/optics/input_floors.h"
#include "plugin/projector/optics/optics_readers.h"

namespace kavel {
namespace {

constexpr RatioSpan kRangeWithoutRecord = {0.8, 1.5};
constexpr double kLeastCustomRatio = 0.01;
// In image widths.
constexpr double kNoResidual = 1e-9;

RatioSpan StatedRange(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (IsCustom(data)) {
    return {std::fmax(Get(data, CUSTOM_THROW_RATIO_MIN), kLeastCustomRatio),
            std::fmax(Get(data, CUSTOM_THROW_RATIO_MAX), kLeastCustomRatio)};
  }
  if (LoadedRecord(record) == nullptr) return kRangeWithoutRecord;
  return {record->ThrowRatioMin, record->ThrowRatioMax};
}

}  // namespace

BeamModel ReadBeamModel(const Placement& placement, const ProjectorSettings* record) {
  const auto& [object, data, hold, moves, built] = placement;
  const Point2 shift = ShiftWithLensCentre(data);
  BeamModel beam = {.frame = BeamInWorld(hold, built, object),
                    .picture = {.throw_ratio = FlooredThrowRatio(data),
                                .aspect = MatrixSizeOf(data, record).Aspect(),
                                .screen_width = FlooredWidth(data),
                                .shift_h = shift.x,
                                .shift_v = shift.y}};
  // The distance is worked out from the floored width and ratio already in the model, so that all
  // three agree. The fmax below also replaces a NaN by the floor, because fmax returns its other
  // argument then; an infinite distance passes.
  const double distance = ScreenDistance(AimedDistance(hold, object), beam.picture.screen_width,
                                         beam.picture.throw_ratio, kOpticsFloor);
  beam.distance = std::fmax(distance, kOpticsFloor);
  return beam;
}

// One NaN or infinite coordinate spoils the sum of squares, so a single test covers all three. It
// also rejects finite coordinates whose square overflows: 1e200 squared is beyond a double.
bool IsFinite(const host::Vector& point) {
  return std::isfinite(SquaredLength(point));
}

bool IsFinite(const host::Matrix& matrix) {
  return IsFinite(HostCorners{matrix.off, matrix.v1, matrix.v2, matrix.v3});
}

bool IsFinite(const HostCorners& corners) {
  return std::ranges::all_of(corners, [](const host::Vector& point) { return IsFinite(point); });
}

// Starts with the resolved or stated ratios and narrows them to the mounted lens where its window
// is known. The early return for a custom or locked projector leaves `covered` true and the
// candidates empty, so an empty list does not by itself mean that the ratio is out of reach.
LensRange ReadLensRange(const host::BaseContainer& data, const ProjectorSettings* record) {
  const double width = FlooredWidth(data);
  const ThrowRatioRange resolved = ResolveOpticsRange(data, record, width);
  LensRange range;
  range.ratios =
      resolved.trusted ? RatioSpan{resolved.tr_min, resolved.tr_max} : StatedRange(data, record);
  if (IsCustom(data) || Get(data, PROJECTOR_LENS_LOCKED)) return range;

  if (auto candidates = SelectLensCandidates(data, MatrixSizeOf(data, record), width)) {
    range.candidates = std::move(*candidates);
  }
  range.covered = LensesGiveRatio(range.candidates, FlooredThrowRatio(data));
  if (const LensThrowWindow* lens = FindLensWindow(range.candidates, Get(data, PROJECTOR_LENS))) {
    range.mounted = *lens;
    if (lens->tr_min > 0 && lens->tr_max > 0) {
      // A window with an end at zero or below keeps the wider range found above. If the upper end
      // is the smaller one, the range shrinks to a point: 1.2 and 0.9 give 1.2 to 1.2.
      range.ratios = {lens->tr_min, std::max(lens->tr_max, lens->tr_min)};
    }
  }
  return range;
}

std::array<HostCorners, 2> RangeFrames(const BeamModel& beam, RatioSpan ratios,
                                       bool hold_distance) {
  // The low ratio's picture comes first. With 300 cm held, ratios of 1 and 1.5 mean widths of 300
  // and 200 cm, since a throw ratio is distance over width.
  const auto [wide, tele] = LensChangeFrames(beam.picture, {.hold_distance = hold_distance,
                                                            .tr_min = ratios.low,
                                                            .tr_max = ratios.high,
                                                            .distance = beam.distance});
  return {HostRectCorners(wide), HostRectCorners(tele)};
}

std::vector<Frustum> StackFrusta(const host::BaseContainer& data, const ProjectorSettings* record,
                                 const BeamModel& beam) {
  // Taken from the unchanged beam, before any machine's own shift is applied: this is the one
  // picture that the whole stack is meant to fill.
  const HostCorners shared = beam.Picture();
  const Point2 lens_centre = {Get(data, COMPUTED_CENTER_LENS_X), Get(data, COMPUTED_CENTER_LENS_Y)};
  std::vector<Frustum> frusta;
  for (const StackFootprintUnit& unit :
       FitStackFootprint(data, record, ReadRigSettings(data, record), Get(data, STACK_FITS),
                         beam.picture.screen_width)) {
    // A fresh copy for each machine, so that shifts do not add up along the stack. A lens centre
    // of 0.1 and a unit shift of 0.2 give this machine 0.3.
    ProjectionParams picture = beam.picture;
    picture.shift_h = lens_centre.x + unit.shift.x;
    picture.shift_v = lens_centre.y + unit.shift.y;
    // The tolerance keeps rounding errors from counting as a miss: on a picture 500 cm wide it is
    // 0.0000005 cm. Either axis is enough to fall short.
    const bool falls_short =
        std::abs(unit.residual.x) > kNoResidual || std::abs(unit.residual.y) > kNoResidual;
    frusta.push_back(
        {unit.offset, StackUnitCone(unit.offset, shared, falls_short, picture, beam.distance)});
  }
  return frusta;
}

}  // namespace kavel
