// A module's page in the host's preferences. The host makes its node when the page is opened and
// edits it like any node; the class keeps the values wherever it likes. Main thread.
#pragma once

#include <functional>
#include <memory>

#include "host/plugins/node_data.h"
#include "host/system/live.h"

namespace host {

class PrefsDialogObject : public NodeData {
 public:
  // Calls InitValues with the node's container.
  bool Init(BaseList2D& node) override;
  // Offers the value that each setting starts with. Returning false keeps the page from opening.
  virtual bool InitValues(BaseContainer& initial) = 0;
};

struct PreferencesPageRegistration {
  std::int32_t id = 0;  // its description must be registered first
  String title;
  std::function<std::unique_ptr<PrefsDialogObject>()> allocate;
  String description;
};
// Returns false, with a console warning, if the host refuses.
[[nodiscard]] bool RegisterPreferencesPage(PreferencesPageRegistration registration);

class PreferencesPage : public BaseList2D {
 public:
  // Null when the page is unknown or refuses.
  static Owned<PreferencesPage> Alloc(std::int32_t id);
  ~PreferencesPage() override { LeaveLinks(); }

 private:
  friend class NodeKeeper;
  PreferencesPage(std::int32_t id, std::unique_ptr<NodeData> plugin)
      : BaseList2D(id, std::move(plugin)) {}
  Owned<BaseList2D> MakeAlike() const override { return Alloc(GetType()); }

  LiveCount live_{"PreferencesPage"};
};

}  // namespace host
