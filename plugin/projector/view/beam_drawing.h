// Draws what a projector throws into the scene. The view must be in beam space. Main thread.
#pragma once

#include "host/viewport/view.h"
#include "plugin/projector/view/beam_model.h"

namespace kavel {

struct BeamDrawing {
  host::BaseDraw& view;
  const host::BaseObject& object;
  const ProjectorSettings* record;
  const BeamModel& beam;
  bool glows = true;  // the screen and the beam are filled, not only outlined
};

void DrawAimLine(const BeamDrawing& drawing, const host::Vector& world_target);
void DrawScreen(const BeamDrawing& drawing);
// One frustum, or one for each machine of a stack.
void DrawBeam(const BeamDrawing& drawing, const LensRange& range);
// The dashed pictures at both ends of the lens's range.
void DrawRangeFrames(const BeamDrawing& drawing, const LensRange& range);

}  // namespace kavel
