// The camera that looks straight down on the installation. Main thread.
#pragma once

#include <string>

#include "host/scene/document.h"

namespace kavel {

// Sets the optics and the place of `camera`, which is in no document, so that a picture of that
// aspect (width / height) shows the projectors and their targets, or else the whole scene.
void FrameTopView(const host::BaseDocument& document, double aspect, host::BaseObject& camera);

// How the last top view was framed, for the self-test. Empty before the first.
std::string LastTopViewDiagnostic();

// The rotation of a camera or a light that points down.
host::Matrix LookingDown();

}  // namespace kavel
