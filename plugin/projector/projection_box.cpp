/*
 * Lets a projector's own flag overrule the camera mapping preference; while that is on, null
 * counts as suppressed.
 */
#include "plugin/projector/projection_box.h"

#include "plugin/base/preferences.h"
#include "plugin/projector/parameters.h"

namespace kavel {

bool ProjectionBoxSuppressed(const host::BaseObject* object) {
  if (!PrefsCameraMapping()) return false;
  return object == nullptr || !object->Data().GetBool(PROJECTOR_KEEPS_LIGHT);
}

}  // namespace kavel
