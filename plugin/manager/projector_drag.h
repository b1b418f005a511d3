// The scene's side of a drag in the TG, SZ or BK column. The whole drag is one undo step, and a
// press without a movement makes none. Main thread.
#pragma once

#include <optional>

#include "plugin/manager/listing.h"

namespace kavel {

class ProjectorDrag {
 public:
  // For the picture's width or the banking.
  explicit ProjectorDrag(const host::BaseObject& projector)
      : projector_(&projector),
        width_(Get(projector.Data(), PROJECTOR_WIDTH)),
        rig_(ReadRigRequest(projector.Data())) {}
  // For the target. Nullopt without an active view, and for a projector that has no picture or is
  // free from its target.
  static std::optional<ProjectorDrag> OfTarget(const host::BaseDocument& document,
                                               const host::BaseObject& projector);

  // Rows send whole centimetres. The nearest to the width at the press brings that back exactly.
  Outcome SetRowScreenWidth(host::BaseDocument& document, double centimetres);
  // The angle is stored between half a turn either way.
  Outcome SetRowAngle(host::BaseDocument& document, const Param<double>& angle, double radians);
  // Moves the target parallel to the active view, by pixels since the press.
  Outcome MoveDragStep(host::BaseDocument& document, int dx, int dy);

  // A press on the target without a movement still puts the origin there.
  Outcome Finish(const host::BaseDocument& document);
  // Takes back every step.
  Outcome Cancel(host::BaseDocument& document);

 private:
  host::BaseObject* Projector(const host::BaseDocument& document) const;
  // The first call records the undo step, and then puts the origin on a dragged target. Null once
  // the projector has left the document.
  host::BaseObject* BeginStep(host::BaseDocument& document);

  host::BaseLink projector_;
  double width_;                        // at the press
  RigRequest rig_;                      // at the press
  std::optional<host::Vector> anchor_;  // the target in the view: x, y and depth
  bool recorded_ = false;
};

}  // namespace kavel
