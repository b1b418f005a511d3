/*
 * Turns pointer movement into a projector's width, bank, lens shift or throw ratio. Each drag
 * keeps the values of its start and adds the movement to those, not to the previous step's result,
 * so rounding does not build up. Width and ratio depend on each other through the distance, so
 * both drags end in ApplyThrowRatio, which stores the ratio, chooses a lens and refreshes the
 * optics in that order. Shift steps go through StoreReachableShift, while a bank step writes its
 * one parameter directly.
 */
#include "plugin/projector/view/picture_drags.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/display/gauge_picking.h"
#include "engine/math/finite.h"
#include "engine/optics/gauge.h"
#include "engine/optics/input_floors.h"
#include "plugin/projector/optics/missing_model.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/viewport_gauge.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/rules/lens_choice.h"
#include "plugin/projector/rules/naming.h"
#include "plugin/projector/rules/shift_drag.h"

namespace kavel {
namespace {

// Moving this far right adds one starting width; half as far to the left halves it.
constexpr double kPixelsToDoubleWidth = 400;
// Half a turn takes 300 pixels, so one pixel is 0.6 degrees.
constexpr double kBankPerPixel = std::numbers::pi / 300;
constexpr double kBankStep = std::numbers::pi / 4;

// Nearest multiple of a step that must not be zero: 1.26 with a step of 0.1 gives 1.3.
double RoundedTo(double value, double step) {
  return step * std::round(value / step);
}

void StoreWidth(host::BaseContainer& data, double width) {
  Set(data, COMPUTED_WIDTH_REQUEST, width);
  Set(data, PROJECTOR_WIDTH, width);
}

void ApplyThrowRatio(const Placement& placement, RecordCache& cache, double ratio,
                     std::int32_t only_lens = 0) {
  // Stored first, because MountBestLens is not handed the ratio and has only the data to find it
  // in.
  Set(placement.data, PROJECTOR_THROW_RATIO, ratio);
  MountBestLens(placement, cache, Kept::kStand, only_lens);
  RefreshOptics(placement, cache);
}

// Holds the distance. In the distance mode the optics update finds the width.
void ApplyDraggedThrowRatio(const Placement& placement, RecordCache& cache, double ratio,
                            std::int32_t only_lens = 0) {
  host::BaseContainer& data = placement.data;
  // A ratio turned down here changes neither the width nor the lens.
  if (!GaugeTrChangeApplies(data, ratio)) return;
  if (CalcModeIndexOf(data) != kModeDistance) {
    const double measured =
        Get(data, PROJECTOR_FREE_FROM_TARGET) ? 0 : Get(data, COMPUTED_SCENE_DISTANCE);
    // The old width and ratio give the distance, so this must run before either is overwritten. At
    // a distance of 600, going from ratio 1.5 to 2 takes the width from 400 to 300.
    const double width =
        ScreenDistance(measured, FlooredWidth(data), FlooredThrowRatio(data), kOpticsFloor) / ratio;
    if (width > kOpticsFloor && std::isfinite(width)) StoreWidth(data, width);
  }
  ApplyThrowRatio(placement, cache, ratio, only_lens);
}

// Keeps the present ratio if the bar's lens still covers it. Otherwise the ratio moves as in a
// drag, with this lens as the only candidate, so the distance is held.
void PickLensFromGaugeWindow(const Placement& placement, RecordCache& cache,
                             const TrGaugeSlot& bar) {
  host::BaseContainer& data = placement.data;
  if (bar.lens_id < 1) return;
  // Read before anything is mounted, since mounting may change the parameter.
  const bool was_chosen = Get(data, PROJECTOR_LENS) == bar.lens_id;
  const std::int32_t mounted = MountedLens(data, ProjectorRecordForObject(cache, data));
  const double ratio = Get(data, PROJECTOR_THROW_RATIO);
  const LensThrowWindow window = {
      .lens_id = bar.lens_id, .tr_min = bar.tr_min, .tr_max = bar.tr_max};
  if (!LensStillCovers({window}, mounted, ratio)) {
    const GaugeRetarget retarget = RetargetThrowRatioToLens(window, mounted, ratio);
    if (retarget.move_tr) ApplyDraggedThrowRatio(placement, cache, retarget.tr, bar.lens_id);
  }
  // The ratio may have been given already, by another lens or by this one as the automatic choice.
  if (Get(data, PROJECTOR_LENS) != bar.lens_id) {
    MountBestLens(placement, cache, Kept::kStand, bar.lens_id);
    RefreshOptics(placement, cache);
  }
  // A press on the bar of the lens that was already chosen leaves the name alone.
  if (!was_chosen) AutoRenameProjector(placement.object, Renaming::kAlways);
}

// Keeps the distance of the press and derives the ratio from it: with 450 held, a width of 225
// gives a ratio of 2.
class WidthDrag final : public Drag {
 public:
  explicit WidthDrag(const host::BaseContainer& data)
      : start_(FlooredWidth(data)), distance_(NominalDistance(data)) {}

  void Move(const DragStep& step) override {
    host::BaseContainer& data = step.placement.data;
    const double grain = step.shift ? 0.1 : 1;
    // From a width of 200, 50 pixels to the right ask for 225. The least factor of 0.01 lets a
    // tiny width still grow.
    const double wanted = start_ + step.moved.x * std::max(start_, 0.01) / kPixelsToDoubleWidth;
    // A pull of 400 pixels or more to the left would reach zero or below, so one grain is the
    // least.
    double width = std::max(RoundedTo(wanted, grain), grain);
    // A NaN or infinity in either term shows in the sum, so one test covers both.
    if (!std::isfinite(width + distance_) || distance_ <= kOpticsFloor) return;
    const ProjectorSettings* record = ProjectorRecordForObject(step.cache, data);
    // The clamp follows the rounding, so a limit wins over whole grains.
    width = std::max(ClampWidthOfObject(data, record, width, distance_), grain);
    // Written as a negation so that a NaN ends the step too.
    if (!(std::abs(width - FlooredWidth(data)) > kParamTolerance)) return;
    StoreWidth(data, width);
    ApplyThrowRatio(step.placement, step.cache, distance_ / width);
  }

 private:
  double start_;
  double distance_;
};

class BankDrag final : public Drag {
 public:
  explicit BankDrag(double start) : start_(FiniteOrZero(start)) {}

  void Move(const DragStep& step) override {
    double bank = start_ + step.moved.x * kBankPerPixel;
    // Snaps the angle itself, not the movement: from 10 degrees, 40 pixels lead to 34, which
    // becomes 45.
    if (step.shift) bank = RoundedTo(bank, kBankStep);
    // Wraps to within half a turn either way, so 200 degrees is stored as -160.
    Set(step.placement.data, PROJECTOR_BANK, std::remainder(bank, 2 * std::numbers::pi));
  }

 private:
  double start_;
};

// Converts pixels to image widths: at 200 pixels per width, 50 pixels up add 0.25. The vertical
// sign flips because pixels count downwards and shifts upwards. A scale that is tiny or NaN
// becomes 1, which avoids dividing by zero.
class ShiftDrag final : public Drag {
 public:
  ShiftDrag(Point2 start, double pixels_per_width)
      : start_(start), scale_(pixels_per_width > 1e-6 ? pixels_per_width : 1) {}

  void Move(const DragStep& step) override {
    StoreReachableShift(step.placement.data, step.cache,
                        {start_.x + step.moved.x / scale_, start_.y - step.moved.y / scale_},
                        start_);
  }

 private:
  Point2 start_;
  double scale_;
};

// The marker moves as far as the pointer, so that it does not jump to it. It snaps to fixed lenses,
// but not where the drag began.
class RatioDrag final : public Drag {
 public:
  RatioDrag(const TrGaugeCache& gauge, double marker, double ratio)
      : gauge_(gauge), marker_(marker), start_(ratio) {}

  void Move(const DragStep& step) override {
    if (!gauge_.valid) return;
    // Movement across the gauge does not count. With none along it, the starting ratio returns
    // exactly, even one beyond the axis.
    const double way = InGaugeAxes(gauge_, step.moved).x;
    const double ratio =
        way == 0 ? start_ : SnapGaugeRatio(gauge_, GaugeRatioAt(gauge_, marker_ + way));
    ApplyDraggedThrowRatio(step.placement, step.cache, ratio);
  }

 private:
  const TrGaugeCache& gauge_;
  double marker_;
  double start_;
};

}  // namespace

std::unique_ptr<Drag> BeginWidthDrag(const host::BaseContainer& data) {
  return std::make_unique<WidthDrag>(data);
}

std::unique_ptr<Drag> BeginBankDrag(const host::BaseContainer& data) {
  return std::make_unique<BankDrag>(Get(data, PROJECTOR_BANK));
}

std::unique_ptr<Drag> BeginShiftDrag(const host::BaseContainer& data, double pixels_per_width) {
  return std::make_unique<ShiftDrag>(StoredShift(data), pixels_per_width);
}

std::unique_ptr<Drag> BeginRatioDrag(const Placement& placement, RecordCache& cache,
                                     const TrGaugeCache& gauge, Point2 pointer) {
  if (const TrGaugeSlot* bar = GaugeWindowAt(gauge, pointer)) {
    PickLensFromGaugeWindow(placement, cache, *bar);
  }
  // Read after the press on a bar, which may have changed the ratio.
  const double ratio = FlooredThrowRatio(placement.data);
  // Only the marker is held to the axis: on an axis from 0.5 to 3, a ratio of 4 is marked at 3 but
  // remains the start.
  const double shown = std::clamp(ratio, gauge.axis_min, gauge.axis_max);
  return std::make_unique<RatioDrag>(gauge, TrGaugeAxisPosition(gauge, shown), ratio);
}

void StoreReachableShift(host::BaseContainer& data, RecordCache& cache, Point2 wanted,
                         Point2 fallback) {
  if (!IsFinite(wanted)) return;
  const ProjectorSettings* record = ProjectorRecordForObject(cache, data);
  // HoldShiftNearest gets the cache and not the data, so the offsets must be brought up to date
  // first.
  RefreshStackTileOffsets(cache, data);
  StoreShift(data, HoldShiftNearest(cache, wanted, fallback));
  ApplyProjectorRecord(data, record);
}

}  // namespace kavel
