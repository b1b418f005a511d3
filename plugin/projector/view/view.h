// What other features may ask of projectors in a view, and the drags that they may run on them.
// Positions are view pixels, shifts image widths. Main thread.
//
// A drag that a Begin function starts lasts until the projector gets host::MSG_DRAG_ENDED. The
// caller records the undo step.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/display/screen_box.h"
#include "host/viewport/view.h"
#include "plugin/base/overlay_box.h"
#include "plugin/projector/view/drag.h"

namespace kavel {

// The point of the projector's lens-shift inset that a pixel shows, y up. Nullopt without an inset.
std::optional<Point2> ViewPixelToSlide(host::BaseObject* object, const host::BaseDraw& view,
                                       std::int32_t x, std::int32_t y);
// What movements in the inset are multiplied by: 1, or less for a lens with very little travel.
double ShiftDragGainOf(host::BaseObject* object, const host::BaseDraw& view);

void BeginLensShiftDrag(host::BaseObject* object);
// Stores the nearest shift that every machine can reach. Only `commit` has the projector rebuilt.
void ApplyLensShiftDrag(host::BaseObject* object, bool commit, Point2 shift);

// What projectors draw over the scene.
enum class ProjectorPart { kLensPoint, kIcon, kGauge, kDock, kDockGrip };
struct TouchedPart {
  host::BaseObject* projector = nullptr;
  ProjectorPart part = ProjectorPart::kIcon;
  std::optional<Handle> handle;  // nullopt where a press does nothing to the projector
};
// The topmost of these at the pixel, as the view was drawn last. Ctrl makes the gauge movable.
std::optional<TouchedPart> FindTouchedPart(const host::BaseDraw& view, Point2 point, bool control);
// Around the panels of the dock; nullopt while no projector has one.
std::optional<ScreenBox> HudDockBounds(const host::BaseDraw& view);
// The box of the dock's first panel, by which the dock is moved and resized.
LegendLayout HudBlockRectFor(const host::BaseDraw& view, const OverlayPlacement& placement);

// The only selected object, if it is a projector and the pixel is on its body or near its origin.
host::BaseObject* PickGeneratorAt(const host::BaseDocument& document, const host::BaseDraw& view,
                                  std::int32_t x, std::int32_t y);

// Starts to move a projector from the pixel of the press: along an axis if the pixel lies on one,
// else parallel to the view. With `leave_copy`, the first real movement leaves a copy behind.
[[nodiscard]] bool BeginGeneratorHandleDrag(host::BaseObject* object, bool leave_copy,
                                            const host::BaseDraw& view, Point2 pointer);
// One step of that drag. With host::QSHIFT in the qualifier the target moves along.
bool MoveGeneratorHandle(host::BaseObject* object, host::BaseDraw& view, std::int32_t qualifier,
                         Point2 pointer);

}  // namespace kavel
