/*
 * Lets the camera-mapping preference suppress a projector's light and box unless it keeps them;
 * null counts as suppressed then.
 */
#include "plugin/projector/parameters/projection_box.h"

#include "plugin/base/preferences.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {

bool ProjectionBoxSuppressed(const host::BaseObject* object) {
  if (!PrefsCameraMapping()) return false;
  return object == nullptr || !Get(object->Data(), PROJECTOR_KEEPS_LIGHT);
}

}  // namespace kavel
