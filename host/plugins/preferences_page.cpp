/*
 * Hands a new page's own container to its plug-in class to fill, and makes page nodes through
 * NodeKeeper.
 */
#include "host/plugins/preferences_page.h"

#include "host/scene/node_keeper.h"

namespace host {

bool PrefsDialogObject::Init(BaseList2D& node) {
  BaseContainer* initial = node.GetDataInstance();
  return initial != nullptr && InitValues(*initial);
}

Owned<PreferencesPage> PreferencesPage::Alloc(std::int32_t id) {
  return NodeKeeper::Make<PreferencesPage>(id);
}

}  // namespace host
