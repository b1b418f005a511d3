// The optics of a camera object, read from its parameters.
#pragma once

namespace host {

class BaseObject;

struct CameraLens {
  double focus = 36;     // mm
  double aperture = 36;  // mm
  double offset_x = 0;   // image widths, to the right
  double offset_y = 0;   // image heights, down
};

// A focal length or aperture that is not positive and finite is replaced by the default.
CameraLens LensOf(const BaseObject& camera);

// The depth in cm below which the camera sees nothing; 0 without near clipping.
double NearClippingOf(const BaseObject& camera);

}  // namespace host
