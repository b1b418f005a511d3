/*
 * Applies a stream of drag values to one projector, each counted from the press and not from the
 * step before. Every step goes through BeginStep, which finds the projector by its link and puts
 * its rig back to the state at the press. A drag ends with Finish or Cancel, where `recorded_`
 * tells whether a step took place and `anchor_` whether the target was dragged.
 */
#include "plugin/manager/projector_drag.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "host/viewport/view.h"
#include "plugin/base/undo_step.h"

namespace kavel {

std::optional<ProjectorDrag> ProjectorDrag::OfTarget(const host::BaseDocument& document,
                                                     const host::BaseObject& projector) {
  const host::BaseDraw* view = document.GetActiveBaseDraw();
  const std::optional<host::Vector> centre = ScreenCentreOfGenerator(&projector);
  const bool free = Get(projector.Data(), PROJECTOR_FREE_FROM_TARGET);
  if (view == nullptr || !centre || free) return std::nullopt;
  ProjectorDrag drag(projector);
  drag.anchor_ = view->WorldToScreen(*centre);
  return drag;
}

Outcome ProjectorDrag::SetRowScreenWidth(host::BaseDocument& document, double centimetres) {
  // A width of 200.4 arrives as 200 when the pointer is back at its start; the difference is 0.4,
  // so 200.4 is written.
  const bool is_back = std::abs(centimetres - width_) <= 0.5;
  ApplyManagerEdit(BeginStep(document), is_back ? width_ : centimetres);
  return Outcome::kDragged;
}

Outcome ProjectorDrag::SetRowAngle(host::BaseDocument& document, const Param<double>& angle,
                                   double radians) {
  // The remainder goes to the nearest full turn, so 270 degrees become -90 and 190 become -170.
  SetProjectorFloatParameter(BeginStep(document), angle,
                             std::remainder(radians, 2 * std::numbers::pi));
  return Outcome::kDragged;
}

Outcome ProjectorDrag::MoveDragStep(host::BaseDocument& document, int dx, int dy) {
  const host::BaseDraw* view = document.GetActiveBaseDraw();
  // BeginStep is called last, so without a view or an anchor no undo step is recorded.
  host::BaseObject* projector = view != nullptr && anchor_ ? BeginStep(document) : nullptr;
  if (projector == nullptr) return Outcome::kNothing;
  // Added to the fixed anchor, with its depth unchanged: offsets of 3 and then 5 end 5 pixels from
  // the start, not 8.
  projector->SetAbsPos(view->ScreenToWorld(*anchor_ + host::Vector(dx, dy, 0)));
  projector->SetDirty(host::DIRTYFLAGS_DATA);
  return Outcome::kDragged;
}

Outcome ProjectorDrag::Finish(const host::BaseDocument& document) {
  host::BaseObject* projector = Projector(document);
  if (recorded_ && projector != nullptr) TellMovedPicture(*projector, rig_.shift);
  // After a recorded step BeginStep has already done this.
  if (anchor_ && !recorded_) HoldAxis(projector, HoldMode::kTarget);
  return Outcome::kSceneChanged;
}

Outcome ProjectorDrag::Cancel(host::BaseDocument& document) {
  // One undo is enough, since the whole drag is one step. Without a recorded step it would take
  // back an earlier, unrelated edit.
  if (recorded_) document.DoUndo();
  return Outcome::kSceneChanged;
}

host::BaseObject* ProjectorDrag::Projector(const host::BaseDocument& document) const {
  return static_cast<host::BaseObject*>(projector_.GetLink(&document));
}

host::BaseObject* ProjectorDrag::BeginStep(host::BaseDocument& document) {
  host::BaseObject* projector = Projector(document);
  if (projector == nullptr) return nullptr;
  if (!std::exchange(recorded_, true)) {
    // Recorded before the origin moves, so that undo brings the origin back too.
    UndoStep(document).Change(*projector);
    if (anchor_) HoldAxis(projector, HoldMode::kTarget);
  }
  RestoreRigRequest(*projector->GetDataInstance(), rig_);
  return projector;
}

}  // namespace kavel
