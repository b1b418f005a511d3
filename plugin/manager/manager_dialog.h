// The manager's window. It keeps its three areas in step with the active document and turns their
// actions into edits. Main thread.
#pragma once

#include <optional>

#include "host/dialogs/dialog.h"
#include "plugin/manager/button_bar.h"
#include "plugin/manager/header_area.h"
#include "plugin/manager/listing.h"
#include "plugin/manager/projector_drag.h"
#include "plugin/manager/row_list.h"

namespace kavel {

class ProjectorManagerDialog final : public host::GeDialog {
 public:
  bool CreateLayout() override;
  bool InitValues() override;
  bool CoreMessage(std::int32_t id, const host::BaseContainer& message) override;
  bool Command(std::int32_t id, const host::BaseContainer& message) override;
  void Timer() override;

  // Reads the active document again. Only the areas whose content changed are redrawn.
  void Refresh();

 private:
  Outcome HandleAction(std::int32_t area, const AreaAction& action, host::BaseDocument& document);
  // Whether the row's projector has left the document, or its group belongs to another one.
  bool IsStale(const ManagerRow& row, const host::BaseDocument& document) const;
  void Follow(Outcome outcome);
  void ShowLockedNotice();

  ManagerHeaderArea header_;
  ManagerListArea list_;
  ManagerButtonBar buttons_;
  // The document that the rows show. Only compared, because it may have been closed.
  const host::BaseDocument* listed_document_ = nullptr;
  std::optional<ProjectorDrag> drag_;
  bool refresh_pending_ = false;
};

}  // namespace kavel
