/*
 * Checks that the projection box is suppressed exactly while camera mapping is on, unless the
 * projector carries the mark that keeps its light, and that a null object follows the preference
 * alone.
 */
#include "plugin/projector/parameters/projection_box.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "plugin/base/preference_store.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

TEST(ProjectionBox, IsSuppressedUnlessTheProjectorKeepsIt) {
  host::Session session;
  const host::Owned<host::BaseObject> object = host::BaseObject::Alloc(host::Onull);
  for (const bool mapped : {true, false}) {
    EditPreferences([=](host::BaseContainer& data) { data.SetData(PREFS_CAMERA_MAPPING, mapped); });
    // The same object serves both rounds, so the mark of the first must go.
    Remove(*object->GetDataInstance(), PROJECTOR_KEEPS_LIGHT);
    EXPECT_EQ(ProjectionBoxSuppressed(nullptr), mapped);
    EXPECT_EQ(ProjectionBoxSuppressed(object.get()), mapped);
    Set(*object->GetDataInstance(), PROJECTOR_KEEPS_LIGHT, true);
    EXPECT_FALSE(ProjectionBoxSuppressed(object.get()));
  }
}

}  // namespace
}  // namespace kavel
