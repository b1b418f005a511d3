// The strip above the list: the title, the count of lit projectors and the master switch. Main
// thread.
#pragma once

#include "plugin/interface/list_area.h"
#include "plugin/manager/tallies.h"

namespace kavel {

class ManagerHeaderArea final : public ListUserArea {
 public:
  host::Size GetMinSize() override { return {260, 24}; }

  void SetCount(const LitCount& count);

 private:
  void Draw() override;

  LitCount count_;
};

}  // namespace kavel
