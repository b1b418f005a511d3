// A row of drawn buttons at the right, with room for an error text at the left. Main thread.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "plugin/search/search_area.h"

namespace kavel {

struct ButtonItem {
  std::string_view label;
  SearchAction action = SearchAction::kClose;
  bool primary = false;
  bool enabled = true;
};

class ButtonBarArea final : public SearchArea {
 public:
  ButtonBarArea(const SearchState& state, std::vector<ButtonItem> buttons)
      : SearchArea(state), buttons_(std::move(buttons)) {}

  // Neither redraws.
  void EnableButton(SearchAction action, bool enabled);
  void SetStatus(std::string status) { status_ = std::move(status); }

  bool Init() override;
  host::Size GetMinSize() override;
  // Follows the pointer, since the host sends no events without a button.
  void Timer() override;

 private:
  void Draw() override;
  int ButtonWidth(const ButtonItem& button) { return TextWidth(button.label) + Scaled(28); }
  PillStyle StyleOf(const ButtonItem& button) const;
  void DrawButton(const host::Rect& place, const ButtonItem& button);

  std::vector<ButtonItem> buttons_;
  std::string status_;
  std::optional<SearchAction> hovered_;
};

}  // namespace kavel
