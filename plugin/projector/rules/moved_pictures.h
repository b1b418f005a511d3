// Tells the user when a projector's lens shift does not keep its picture in place. Projectors that
// are changed together share one message. Main thread.
#pragma once

#include "engine/math/vector3d.h"
#include "host/scene/object.h"

namespace kavel {

// After an edit or a drag that began when one machine had `shift`. Only the picture of a rig moves
// by itself then, or of the single machine that is left of one.
void TellMovedPicture(const host::BaseObject& projector, Point2 shift, bool was_rig = false);

// The middle of the picture, to the right of one machine's lens and above it.
struct PicturePlace {
  Point2 shift;  // in widths
  double width = 0;
};
PicturePlace PlaceOfPicture(const host::BaseContainer& data);
// After another model was chosen for a picture in that place. Where the pixel size or the
// illuminance is given, a new width alone does not count, even if no lens meets the figure.
void TellPictureOfOtherModel(const host::BaseObject& projector, const PicturePlace& before);

}  // namespace kavel
