// The hidden generator objects that projectors are built from: a frame of bars, the open box of a
// beam and a lens. Their parameters are named in plugin/base/part_objects.h. Main thread.
#pragma once

namespace kavel {

// Each returns false if the host refuses the class.
bool RegisterOpenBox();
bool RegisterLensGenerator();
bool RegisterFrameObject();

}  // namespace kavel
