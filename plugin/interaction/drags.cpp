/*
 * Runs the modal drags of the lens shift, the projector and the overlays. RunDrag turns the
 * window's relative movements into pointer positions and passes each to a step, which applies it
 * and redraws. Projector drags go through RunUndoable, which takes everything back unless the drag
 * was kept; overlay drags write their start placement back themselves. Lens shift and overlay
 * steps work from the values at the press and not from the previous step, so errors do not add up.
 */
#include "plugin/interaction/drags.h"

#include <algorithm>
#include <functional>
#include <optional>

#include "host/loop/events.h"
#include "host/viewport/redraw.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/undo_step.h"
#include "plugin/interaction/pointer_state.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// A commit that took no longer than this does not delay the next one.
constexpr double kQuickCommitMs = 100;
constexpr double kShortestPauseMs = 400;
constexpr double kPauseInCommits = 4;

struct DragOutcome {
  bool applied = false;  // at least one step
  bool cancelled = false;

  bool IsKept() const { return applied && !cancelled; }
};

// Calls `step` with the pointer whenever it has moved. `step` returns whether it changed anything.
DragOutcome RunDrag(const DragStart& start, const std::function<bool(Point2)>& step) {
  DragOutcome outcome;
  Point2 pointer = start.pointer;
  start.window.MouseDragStart(pointer.x, pointer.y);
  while (const std::optional<host::PointerMovement> movement = start.window.MouseDrag()) {
    // A report without movement is skipped, so that a plain click leaves `applied` false.
    if (movement->dx == 0 && movement->dy == 0) continue;
    pointer = {pointer.x + movement->dx, pointer.y + movement->dy};
    // Once true it stays true, even if later steps change nothing.
    outcome.applied |= step(pointer);
  }
  outcome.cancelled = !start.window.MouseDragEnd();
  return outcome;
}

// Runs a drag of the projector in an undo step, and undoes it if it was cancelled or did nothing.
// `drag` returns nullopt if it cannot start.
std::optional<DragOutcome> RunUndoable(host::BaseDocument& document, host::BaseObject& projector,
                                       const std::function<std::optional<DragOutcome>()>& drag) {
  std::optional<DragOutcome> outcome;
  {
    // The inner scope closes the undo step before DoUndo, which can then take it back as a whole.
    UndoStep step(document);
    step.Change(projector);
    outcome = drag();
  }
  // Covers a drag that could not start as well, so whatever it did before giving up is taken back.
  if (!outcome || !outcome->IsKept()) document.DoUndo();
  return outcome;
}

void Redraw() {
  host::DrawViews(host::kDrawActiveViewStill);
}

OverlayPlacement Moved(const OverlayPlacement& start, const LegendLayout& box, Point2 by) {
  // `by` is in pixels. It is added to the corner's position at the press, and the sum becomes a
  // fraction of the range again.
  return {.x = RangeFractionX(box.range, box.position.x + by.x),
          .y = RangeFractionY(box.range, box.position.y + by.y),
          .scale = start.scale};
}

double ResizedScale(const OverlayPlacement& start, const LegendLayout& box, Point2 by) {
  // The mean of the relative growth in width and height. A box of 200 by 100 dragged by (20, 10)
  // gives (0.1 + 0.1) * 0.5 + 1 = 1.1; dragged by (20, 0) it gives 1.05. Both sizes must be above
  // zero, which OverlayDrag checks.
  const double factor = (by.x / box.width + by.y / box.height) * 0.5 + 1;
  // The legend's scale has the same limits.
  return FindPrefsDefaultRow(PREFS_HUD_SCALE)->Clamp(factor * start.scale);
}

}  // namespace

bool CommitThrottle::Allows(double now) const {
  // The pause counts from the start of the last commit. After one of 150 ms the next is allowed
  // 600 ms after that start, so 450 ms after its end. Before the first commit the duration is 0,
  // so the first step always commits.
  return duration_ <= kQuickCommitMs ||
         now - start_ >= std::max(kPauseInCommits * duration_, kShortestPauseMs);
}

void CommitThrottle::NoteCommit(double start, double end) {
  start_ = start;
  duration_ = end - start;
}

ShiftDragResult LensShiftDrag(const DragStart& start, host::BaseObject& projector) {
  const auto on_slide = [&](Point2 pointer) {
    const Pixel pixel = PixelUnder(pointer);
    return ViewPixelToSlide(&projector, start.view, pixel.x, pixel.y);
  };
  const std::optional<Point2> shift = ReadLensShift(&projector);
  if (!on_slide(start.pointer) || !shift) return ShiftDragResult::kDeclined;

  // Only a start value. The step reads the variable by reference, and the real gain is set before
  // the drag runs.
  double gain = 1;
  CommitThrottle throttle;
  const auto step = [&](Point2 pointer) {
    // The inset can be laid out anew during the drag, so the start is projected again as well.
    const std::optional<Point2> from = on_slide(start.pointer);
    const std::optional<Point2> to = on_slide(pointer);
    // The pointer has left what can be mapped to the slide. The step is skipped and the drag goes
    // on.
    if (!from || !to) return false;
    const double now = host::GeGetMilliSeconds();
    const bool commit = throttle.Allows(now);
    // With a shift of 0.1, a gain of 2 and a pointer that went from 0.4 to 0.5 on the slide, the
    // new shift is 0.1 + 0.1 * 2 = 0.3.
    ApplyLensShiftDrag(&projector, commit,
                       {shift->x + (to->x - from->x) * gain, shift->y + (to->y - from->y) * gain});
    Redraw();
    // The end is read after the redraw, so that its cost lengthens the pause too.
    if (commit) throttle.NoteCommit(now, host::GeGetMilliSeconds());
    return true;
  };
  // This callback always returns an outcome, so `outcome` can be dereferenced below.
  const std::optional<DragOutcome> outcome = RunUndoable(start.view.GetDocument(), projector, [&] {
    BeginLensShiftDrag(&projector);
    gain = ShiftDragGainOf(&projector, start.view);
    return RunDrag(start, step);
  });

  // The throttle may have held back the last step's rebuild.
  if (const std::optional<Point2> last = ReadLensShift(&projector); last && outcome->IsKept()) {
    ApplyLensShiftDrag(&projector, true, *last);
  }
  projector.Message(host::MSG_DRAG_ENDED);
  host::EventAdd();
  return outcome->IsKept() ? ShiftDragResult::kCommitted : ShiftDragResult::kUnchanged;
}

bool GeneratorHandleDrag(const DragStart& start, host::BaseObject& projector, bool ctrl) {
  host::BaseDocument& document = start.view.GetDocument();
  const auto step = [&](Point2 pointer) {
    // Shift is read anew at each step, so it can be pressed or released during the drag.
    MoveGeneratorHandle(&projector, start.view, HeldQualifier() & host::QSHIFT, pointer);
    Redraw();
    return true;
  };
  const std::optional<DragOutcome> outcome =
      RunUndoable(document, projector, [&]() -> std::optional<DragOutcome> {
        if (!BeginGeneratorHandleDrag(&projector, ctrl, start.view, start.pointer)) return {};
        return RunDrag(start, step);
      });
  if (!outcome) return false;

  projector.Message(host::MSG_DRAG_ENDED);
  // A click with Ctrl. RunUndoable has already undone the drag's own step, so the deselection
  // needs another one.
  if (ctrl && !outcome->applied && !outcome->cancelled) {
    UndoStep deselection(document);
    deselection.Select(projector);
    projector.DelBit(host::BIT_ACTIVE);
  }
  host::EventAdd();
  return true;
}

bool OverlayDrag(const DragStart& start, const PlacedOverlay& overlay, OverlayHit hit) {
  const OverlayPlacement before = overlay.read();
  const LegendLayout box = overlay.layout(start.view, before);
  // Written as a negation so that NaN sizes are refused too. ResizedScale divides by both.
  if (!box.valid || !(box.width > 0 && box.height > 0)) return false;

  const auto resized = [&](Point2 by) {
    OverlayPlacement placement = before;
    placement.scale = ResizedScale(before, box, by);
    // At its new size the box has another range, in which its old corner is another fraction.
    LegendLayout grown = overlay.layout(start.view, placement);
    // The layout put the grown box where the old fraction leads. Restoring the pixel position
    // keeps the top left corner in place, and Moved then finds the fraction that matches it.
    grown.position = box.position;
    return Moved(placement, grown, {});
  };
  const DragOutcome outcome = RunDrag(start, [&](Point2 pointer) {
    const Point2 by = {pointer.x - start.pointer.x, pointer.y - start.pointer.y};
    overlay.store(hit == OverlayHit::kGrip ? resized(by) : Moved(before, box, by));
    Redraw();
    return true;
  });

  if (outcome.cancelled) overlay.store(before);
  // Also sent after a cancelled drag, because its steps had already stored other placements.
  if (outcome.applied) SignalPrefsChanged();
  host::EventAdd();
  return true;
}

}  // namespace kavel
