// The strip below the list: buttons on the left, a notice on the right. Main thread.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "plugin/interface/list_area.h"
#include "plugin/manager/actions.h"

namespace kavel {

struct ManagerButton {
  std::string label;
  ManagerAction action = {};
  bool enabled = false;

  friend bool operator==(const ManagerButton&, const ManagerButton&) = default;
};

class ManagerButtonBar final : public ListUserArea {
 public:
  bool Init() override;
  host::Size GetMinSize() override { return {260, 24}; }
  void Timer() override;

  void SetButtons(const std::vector<ManagerButton>& buttons);
  void SetStatus(const std::string& text);

 private:
  void Draw() override;
  void DrawButton(int index, const host::Rect& rect, int margin);

  std::vector<ManagerButton> buttons_;
  std::string status_;
  std::optional<int> hovered_;
};

}  // namespace kavel
