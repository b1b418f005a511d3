// What a projector keeps between redraws and during a drag. It is neither saved nor copied. Main
// thread.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/display/gauge_layout.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/view/bitmaps.h"
#include "plugin/projector/view/drag.h"

namespace kavel {

// A projector's place among those that have a panel in the dock.
struct DockSeat {
  std::int32_t index = 0;
  std::int32_t count = 1;
};

struct Grab {
  Handle handle = kBodyHandle;
  Point2 pointer;  // at the press
  RigRequest rig;  // from before the drag began, which may mount another lens
  std::unique_ptr<Drag> drag;
};

struct ViewState {
  TrGaugeCache gauge;                          // as it was drawn last
  const host::BaseDraw* gauge_view = nullptr;  // where; only compared
  DockSeat seat;
  bool seat_is_fresh = false;                 // assigned during this redraw and not drawn yet
  const host::BaseDraw* dock_view = nullptr;  // where the panel was drawn last; only compared
  double shift_pixels_per_unit = 1;
  TextBand name_band;

  std::optional<Grab> grab;
  std::optional<Point2> shift_drag_start;  // during a drag that BeginLensShiftDrag started
  std::optional<double> bank_click_time;   // of a first click, in the host's milliseconds

  bool IsDragging(Handle handle) const { return grab && grab->handle == handle; }
};

class ProjectorViewData : public ProjectorData {
 public:
  ViewState& View() { return view_; }

 private:
  ViewState view_;
};

// What drawing and handles work on.
struct ViewedProjector : Placement {
  RecordCache& cache;
  ViewState& state;
};

// Nullopt for anything but a projector with its instance and its container.
std::optional<ViewedProjector> ViewedProjectorOf(host::BaseObject* object);

}  // namespace kavel
