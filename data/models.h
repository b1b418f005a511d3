// The 3D models of the sample catalogue, as documents of its file. Metres; the lens sits at the
// origin and shines towards +z, y is up.
#pragma once

#include <string>

#include "engine/presets/procedural_preset.h"

namespace kavel {

// What a body looks like, with the lens's place on its front.
struct BodyShape {
  double width = 0;
  double height = 0;
  double depth = 0;
  double mount_x = 0;  // from the middle of the face
  double mount_y = 0;
};

// A casing on four feet.
std::string BodyDocument(const BodyShape& body);
// A straight lens with the slots "LensOff" and "LensOn".
std::string LensDocument(const ProceduralLensGeometry& lens);
// The ring that closes the gap between a lens and the casing.
std::string RingDocument(double diameter);
// A frame of square tubes around a body, as high as the pitch at which such frames stand.
std::string FrameDocument(const BodyShape& body, double pitch);

}  // namespace kavel
