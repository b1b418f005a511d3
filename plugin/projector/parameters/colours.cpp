/*
 * Gathers the parameters that decide a projector's colours and leaves the choice to the engine.
 * Beam and screen share the slide mode and the two candidate colours, the manager's and the
 * body's, but use different picking functions.
 */
#include "plugin/projector/parameters/colours.h"

#include "engine/display/beam_colours.h"
#include "plugin/base/host_colours.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

SlideMode SlideModeOf(const host::BaseContainer& data) {
  return Get(data, MANAGER_SLIDE) ? SlideMode::kSlide : SlideMode::kFlatColour;
}

}  // namespace

// Unlike the screen, the beam also depends on DISPLAY_SLIDE and on whether a slide image is set.
Rgb BeamColour(const host::BaseObject& object) {
  const host::BaseContainer& data = object.Data();
  return PickColourOrWhite(Get(data, DISPLAY_SLIDE), !Get(data, PROJECTOR_SLIDE_IMAGE).empty(),
                           SlideModeOf(data), ToRgb(Get(data, MANAGER_COLOUR)),
                           ToRgb(Get(data, PROJECTOR_BODY_COLOUR)));
}

Rgb ScreenColour(const host::BaseObject& object) {
  const host::BaseContainer& data = object.Data();
  return PickColourByMode(SlideModeOf(data), ToRgb(Get(data, MANAGER_COLOUR)),
                          ToRgb(Get(data, PROJECTOR_BODY_COLOUR)));
}

}  // namespace kavel
