// Menus that open at the pointer and block until the user has chosen. Main thread.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "host/values/string.h"

namespace host {

// An item with children is a submenu. One with neither an id nor a text is a separator.
struct MenuItem {
  std::int32_t id = 0;
  String text;
  bool ticked = false;
  std::vector<MenuItem> children;

  friend bool operator==(const MenuItem&, const MenuItem&) = default;
};
using Menu = std::vector<MenuItem>;

// Returns the chosen id, or 0 when the menu was dismissed.
std::int32_t ShowPopupMenu(const Menu& menu);
// The same for menus in which 0 is a choice.
std::optional<std::int32_t> ChooseFromMenu(const Menu& menu);

}  // namespace host
