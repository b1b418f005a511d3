// Tells the user when a projector's lens shift does not keep its picture in place. Projectors that
// are changed together share one message. Main thread.
#pragma once

#include "engine/math/vector3d.h"
#include "host/scene/object.h"

namespace kavel {

// After an edit or a drag that began when one machine had `shift`. Only a rig's picture moves by
// itself then.
void TellMovedPicture(const host::BaseObject& projector, Point2 shift);

// Where one machine shows the middle of the picture, to the right of its lens and above it.
Point2 MiddleOfPicture(const host::BaseContainer& data);
// After another model was chosen for a picture that had its middle there.
void TellPictureOfOtherModel(const host::BaseObject& projector, Point2 middle);

}  // namespace kavel
